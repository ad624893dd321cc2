/*
 * Lets several teams answer as one. Each question goes to the teams at the time of the call and
 * their answers are merged, while the constructor relays their hits and deaths into this object's
 * own subjects.
 */
#include "battle/stage/teams/MultiTeamManager.h"

#include <limits>

#include "battle/character/hero/GoCharacterHero.h"

MultiTeamManager::MultiTeamManager(std::vector<Handle<ITeamManager>> teams) : _teams(std::move(teams)) {
  for (auto& team : _teams) {
    if (!team) continue;
    // The lambdas hold a bare `this`, so the relays must not outlive this object.
    _relays.Add(team->OnDamage().Subscribe([this](const DamageInfo& hit) { _subjectDamage.Send(hit); }));
    _relays.Add(team->OnDieBefore().Subscribe([this](auto dying) { _subjectDieBefore.Send(dying); }));
  }
}

const ITeamManager::Members& MultiTeamManager::Characters() const {
  // The same list is refilled on each call, so a loop over the result breaks if its body calls
  // this again.
  _joined.Clear();
  for (auto& team : _teams) {
    if (!team) continue;
    for (auto& member : team->Characters().Items()) _joined.Add(member);
  }
  return _joined;
}

template <class Ask>
Handle<GoCharacterBase> MultiTeamManager::ClosestAnswer(Vec3 pos, Ask ask) const {
  Handle<GoCharacterBase> best;
  float least = std::numeric_limits<float>::max();
  for (auto& team : _teams) {
    auto answer = ask(*team);
    // A team may fall back on a member that is out of the fight; dropping it keeps it from beating
    // a living one elsewhere.
    if (!answer || !answer->IsInTheFight()) continue;
    float distance = Distance(answer->GetNode().Position(), pos);
    if (distance >= least) continue;
    best = answer;
    least = distance;
  }
  return best;
}

Handle<GoCharacterBase> MultiTeamManager::GetClosestCharacter(Vec3 pos, Handle<GoCharacterBase> exclusive) const {
  return ClosestAnswer(pos, [&](const ITeamManager& team) { return team.GetClosestCharacter(pos, exclusive); });
}

Handle<GoCharacterBase> MultiTeamManager::GetClosestCharacter(Handle<GoCharacterBase> self,
                                                              Handle<GoCharacterBase> exclusive) const {
  // Unlike `exclusive`, `self` must not be null: the answers are compared by their distance from
  // it.
  return ClosestAnswer(self->GetNode().Position(),
                       [&](const ITeamManager& team) { return team.GetClosestCharacter(self, exclusive); });
}

Handle<GoCharacterHero> MultiTeamManager::GetMainHero() const {
  for (auto& team : _teams) {
    if (auto hero = team ? team->GetMainHero() : nullptr) return hero;
  }
  return nullptr;
}
