/*
 * Picks the foe to attack by ranking all living, active foes and then testing sight with line
 * casts. The ranking comes first because the casts are then needed only until one foe is seen. The
 * list of candidates is shared between calls, so a search must not start inside another or on a
 * second thread.
 */
#include <algorithm>

#include "battle/character/GoCharacterBase.h"
#include "battle/character/status/IDamageTarget.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/ITeamManager.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "master/define/CharacterEnums.h"

namespace {
struct Candidate {
  bool IsReaper;       // no blow at it brings a victory nearer
  // The place breaks ties: foes at 3.0001 and 3.0004 both have the key 3000, and the earlier one
  // in the team wins.
  int32_t Key, Place;  // thousandths of distance, and the place in its team
  GoCharacterBase* Character;
  bool operator<(const Candidate& other) const {
    return std::tie(IsReaper, Key, Place) < std::tie(other.IsReaper, other.Key, other.Place);
  }
};
}  // namespace

Handle<GoCharacterBase> BattleUtil::FindTarget(E_Team myTeam, Vec3 position, std::optional<float> bossLead) {
  static std::vector<Candidate> candidates;
  candidates.clear();
  auto& util = *BattleManager::Instance()->Util();
  for (auto& foe : util.GetTargetTeamManager(myTeam)->Characters().Items()) {
    if (!foe || foe->IsDie() || !foe->IsActive()) continue;
    float distance = Distance(position, foe->Position());
    auto* monster = foe->EnemyData();
    // With a lead of 5, a boss at 12 gets 0 and one at 3 gets -2, while other foes keep their
    // distance of 0 or more.
    if (bossLead && monster && monster->Grade() == E_EnemyGrade::Boss) distance = std::min(0.0f, distance - *bossLead);
    const bool isReaper = monster && monster->IsReaper();
    candidates.push_back({isReaper, RoundEven(distance * 1000), int32_t(candidates.size()), foe.get()});
  }
  if (candidates.empty()) return nullptr;

  // A foe is in sight only if its own collider is the first thing hit, so another foe in between
  // hides it too.
  auto isInSight = [position, layers = util.GetCollisionLayerByTargetTeam(myTeam)](const Candidate& foe) {
    constexpr Vec3 eyes = BattleManager::DefalutShootPosUp;
    auto hit = Physics::Linecast(position + eyes, foe.Character->Position() + eyes, layers);
    return hit && hit->Collider == foe.Character->Collider();
  };
  Candidate nearest = *std::min_element(candidates.begin(), candidates.end());
  // A lone foe is taken unseen, and the full sort is needed only when the nearest is hidden.
  if (candidates.size() == 1 || isInSight(nearest)) return nearest.Character;
  std::sort(candidates.begin(), candidates.end());
  // The reaper may be all that is in sight, as it stands before the others.
  auto seen = std::find_if(candidates.begin() + 1, candidates.end(),
                           [&](const Candidate& foe) { return !foe.IsReaper && isInSight(foe); });
  return seen == candidates.end() ? nearest.Character : seen->Character;
}
