#include "tools/playtest/Ledger.h"

#include <sstream>

#include "base/App.h"
#include "battle/root/BattleManager.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"

namespace {
std::string NameOf(const GoodsMove& move) {
  return move.Id == 0 ? move.Good : std::string(move.Good) + " " + std::to_string(move.Id);
}
}  // namespace

void Ledger::Look() {
  const Handle<PlaySession>& battle = App::Session();
  if (battle == _battle && !_battle.IsDestroyed()) return;
  if (_battle) CompareSave("when a battle was left");
  _battle = battle;
  if (!battle) return;
  const std::string before = std::exchange(_player, PlaySession::CurrentUser()->OpenId());
  if (before != _player) _counted = {};
  const Holdings now = Holdings::Now();
  // What was asked for last, such as an ascension, may have come to its end behind the battle.
  for (Holdings* expected : {&_counted, &_other}) {
    if (!expected->IsEmpty()) expected->RaiseMarks(now);
  }
  if (const Holdings other = std::exchange(_other, {}); !other.IsEmpty() && other.Differences(now).empty())
    _counted = other;
  Report("when a battle began", now);
}

void Ledger::CompareStores(const std::string& when) {
  const Holdings now = Holdings::Now();
  if (_counted.IsEmpty() || now.IsEmpty()) return;
  _counted.TakeMarks(now);
  Report(when, now);
}

void Ledger::CompareSave(const std::string& when) {
  CompareStores(when);
  if (!_counted.IsEmpty()) Report(when + ", in the save", Holdings::Saved());
}

void Ledger::ExpectAfterClosing() {
  const auto battle = BattleManager::Instance();
  if (battle && battle->DataWorld() && battle->DataWorld()->IsParkingStage()) CompareSave("when the app was closed");
  ExpectTheSave();
}

void Ledger::ExpectTheSave() {
  const bool isPlaying = App::Session() || _battle.IsDestroyed();  // or was until now: closing may lead to the title
  if (isPlaying && !_counted.IsEmpty()) _counted = Holdings::Saved();
}

void Ledger::Expect(const RepositoryStoreLocal& save) { _counted = Holdings(save); }

void Ledger::Compare(const std::string& when, const RepositoryStoreLocal& save) {
  const Holdings held(save);
  constexpr const char* numbers = "gear uids";  // no move tells them, and the last may have come as the battle was left
  if (!_counted.IsEmpty()) _counted.Add(numbers, held.Count(numbers) - _counted.Count(numbers));
  Report(when, held);
}

void Ledger::Note(const GoodsMove& move) {
  if (_counted.IsEmpty()) return;
  const std::string name = NameOf(move);
  _counted.Add(name, move.Count);
  if (!_other.IsEmpty()) _other.Add(name, move.Count);  // such as a purchase that the chosen save is owed
  _moves.insert_or_assign(name, Trace::Here());
}

/// Once for each difference: from then on it counts what is held.
void Ledger::Report(const std::string& when, const Holdings& held) {
  if (!_counted.IsEmpty()) {
    for (auto& [name, both] : held.Differences(_counted)) {
      LogError(Format("{0} the player has {1}: {2} instead of {3}{4}", when, name, both.first, both.second,
                      LastMover(name)));
    }
  }
  _counted = held;
}

std::string Ledger::LastMover(const std::string& name) const {
  const auto move = _moves.find(name);
  if (move == _moves.end()) return "";
  std::istringstream lines(move->second.Lines());
  std::string line, mover;
  while (std::getline(lines, line)) {
    if (line.contains("Ledger::") || line.contains("src/engine/")) continue;  // how it came to be told
    mover = line;
    if (!line.contains("src/domain/")) break;
  }
  return ", which was moved last by " + mover;
}
