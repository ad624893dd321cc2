#pragma once
#include <map>

#include "domain/userdata/log/GoodsMoves.h"
#include "engine/core/Trace.h"
#include "tools/playtest/Holdings.h"

class PlaySession;
struct RepositoryStoreLocal;

/// Counts whatever any part of the running game gives to the player or takes, and compares that with the stores and
/// with the save: at each change of battle, and after each restart. What doesn't agree is an error of the run, which
/// names the good and who has moved it last.
///
///   Ledger ledger;
///   Driver game({.Start = …, .EachFrame = [&] { ledger.Look(); }});
class Ledger {
public:
  /// After each frame.
  void Look();
  /// Compares the stores with what was counted.
  void CompareStores(const std::string& when);
  /// The same, and the save on the device, which has to hold all of it.
  void CompareSave(const std::string& when);

  /// The app was closed as players do, on the idle stage with all that they have, elsewhere without the fight.
  void ExpectAfterClosing();
  /// Only what is saved may be expected back.
  void ExpectTheSave();
  /// The player is about to go on from this one, perhaps on another device.
  void Expect(const RepositoryStoreLocal& save);
  /// Or from this one, as they choose.
  void OrExpect(const RepositoryStoreLocal& save) { _other = Holdings(save); }
  /// It has to hold what was counted.
  void Compare(const std::string& when, const RepositoryStoreLocal& save);

private:
  void Note(const GoodsMove& move);
  void Report(const std::string& when, const Holdings& held);
  std::string LastMover(const std::string& name) const;

  Holdings _counted;  ///< Empty until somebody plays.
  Holdings _other;
  std::string _player;
  std::map<std::string, Trace> _moves;
  Handle<PlaySession> _battle;
  Subscription _heard = GoodsMoves().Subscribe([this](const GoodsMove& move) { Note(move); });
};
