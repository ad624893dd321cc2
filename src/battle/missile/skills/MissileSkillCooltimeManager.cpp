/*
 * Keeps one running clock for each pair of team and skill type, advanced every frame by that
 * team's own delta time. `Check` compares it with the cooltime and `Clear` sets it back to zero.
 */
#include "battle/missile/skills/MissileSkillCooltimeManager.h"

#include "battle/root/BattleTime.h"
#include "engine/core/FrameLoop.h"
#include "master/define/CharacterEnums.h"

void MissileSkillCooltimeManager::Initialize(Handle<Node> owner) {
  _ticking = EveryFrame().Subscribe(owner.get(), [this] {
    for (Waiting& waiting : _entities) waiting.Elapsed += BattleTime::GetDeltaTime(waiting.Team);
  });
}

bool MissileSkillCooltimeManager::Check(E_Team team, E_MissileSkillType type, int32_t cooltime) {
  return team == E_Team::Neutral || Elapsed(team, type) >= float(cooltime);
}

void MissileSkillCooltimeManager::Clear(E_Team team, E_MissileSkillType type) {
  if (team != E_Team::Neutral) Elapsed(team, type) = 0;
}

float& MissileSkillCooltimeManager::Elapsed(E_Team team, E_MissileSkillType type) {
  for (Waiting& waiting : _entities) {
    if (waiting.Team == team && waiting.Type == type) return waiting.Elapsed;
  }
  // A new pair starts at zero, so with a cooltime of 5 the first `Check` fails. The reference
  // holds only until the next insertion, which may move the elements.
  return _entities.emplace_back(Waiting{team, type}).Elapsed;
}
