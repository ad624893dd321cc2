/*
 * Chooses targets near a point and fires a passive skill's missiles at them. `NearbyEnemies`
 * gathers the foes in reach once, when it is made, and its methods pick from that list without
 * changing it. The volley's ways of firing differ in direction, starting place and timing, and all
 * end in `Fire`, which doesn't wait for the missile.
 */
#include "battle/skill/SkillVolley.h"

#include <algorithm>

#include "battle/character/GoCharacterBase.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/ITeamManager.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "engine/core/Waits.h"

namespace {

// Cuts to the count but never fills up: 5 wanted of 3 gives 3, and a negative count gives none.
SkillTargets FirstTargets(SkillTargets targets, int32_t count) {
  targets.resize(std::min(targets.size(), size_t(std::max(count, 0))));
  return targets;
}

/// Those who have left the field by their turn are passed over.
Task<> FireInTurnAsync(SkillVolley volley, SkillTargets targets, Vec3 origin, int32_t pauseMs) {
  // Noted before the first pause: a target whose number differs by its turn is living another life
  // and isn't shot at.
  std::vector<int32_t> lives;
  for (auto& target : targets) lives.push_back(target->LifeNumber());
  // The hero is checked before each shot, as it may go during a pause and `Muzzle` reads its
  // position.
  for (size_t i = 0; i < targets.size() && volley.Hero; ++i) {
    auto& target = targets[i];
    if (!target || target->LifeNumber() != lives[i] || !target->GetNode().IsActive()) continue;
    volley.Fire(volley.Muzzle(), Normalize(target->Position() - origin), target->GetNode());
    if (pauseMs != 0) co_await DelayMs(pauseMs);
  }
}

}  // namespace

NearbyEnemies::NearbyEnemies(E_Team team, Vec3 origin, Edge edge) {
  for (auto& enemy : BattleManager::Instance()->Util()->GetTargetTeamManager(team)->Characters()) {
    if (enemy && enemy->IsInTheFight() && IsNear(Distance(origin, enemy->Position()), edge)) _enemies.push_back(enemy);
  }
}

// At 9.7 an enemy is near by `Exact`, but rounds to 10 and is out by `Rounded`.
bool NearbyEnemies::IsNear(float distance, Edge edge) {
  return edge == Edge::Exact ? distance < 10 : RoundEven(distance) < 10;
}

SkillTargets NearbyEnemies::Distinct(int32_t count) const {
  SkillTargets targets = _enemies;
  // Shuffles a copy, so `_enemies` stays in the order that `BossFirst` relies on.
  Random::Shared().Shuffle(targets);
  return FirstTargets(std::move(targets), count);
}

SkillTargets NearbyEnemies::Drawn(int32_t count) const {
  SkillTargets targets;
  // With nobody in reach the loop ends at once, since there is nothing to draw from.
  for (int32_t i = 0; i < count && !_enemies.empty(); ++i) {
    targets.push_back(_enemies[size_t(Random::Shared().Range(0, int32_t(_enemies.size())))]);
  }
  return targets;
}

SkillTargets NearbyEnemies::BossFirst(int32_t count) const {
  SkillTargets targets = _enemies;
  // A reaper doesn't count as the boss here, even if it is marked as one.
  auto boss = std::ranges::find_if(targets, [](auto& enemy) {
    auto* monster = dynamic_cast<GoCharacterEnemy*>(enemy.get());
    return monster && monster->IsBoss() && !monster->DataEnemy()->IsReaper();
  });
  if (boss == targets.end() && count == 1) return Distinct(1);
  // Moves the boss to the front and keeps the others in order: a, b, boss, c becomes boss, a, b,
  // c.
  if (boss != targets.end()) std::rotate(targets.begin(), boss, boss + 1);
  return FirstTargets(std::move(targets), count);
}

Vec3 SkillVolley::Muzzle() const { return Hero->Position() + BattleManager::DefalutShootPosUp; }

void SkillVolley::Fire(Vec3 from, Vec3 direction, Node& target) const {
  Shooter->ShootAsync(from, direction, Script, Damage, 0, target.Position(), &target).Forget();
}

// The direction is measured from the hero even if the shot starts elsewhere, so shots from
// different places fly parallel.
void SkillVolley::FireAt(const GoCharacterBase& target, Vec3 from) const {
  Fire(from, Normalize(target.Position() - Hero->Position()), target.GetNode());
}

void SkillVolley::FireAtEach(const SkillTargets& targets) const {
  for (auto& target : targets) FireAt(*target);
}

// `Ahead` and `Back` ignore where the target stands, yet there is still one shot for each target.
// Height is removed before normalizing, so the direction stays level at full length.
void SkillVolley::FireLevel(const SkillTargets& targets, Heading heading, Vec3 from) const {
  for (auto& target : targets) {
    Vec3 way = target->Position() - Hero->Position();
    if (heading == Heading::Ahead) way = Hero->GetNode().Forward();
    if (heading == Heading::Back) way = -Hero->GetNode().Forward();
    Fire(from, Normalize(Vec3(way.x, 0, way.z)), target->GetNode());
  }
}

// False only tells that the hero has no target; with a count and nobody in reach it is still true.
bool SkillVolley::FireAround(Vec3 origin, int32_t count, int32_t pauseMs) const {
  if (count == 0) {
    if (!Hero->Target()) return false;
    FireAt(*Hero->Target(), origin + BattleManager::DefalutShootPosUp);
    return true;
  }
  NearbyEnemies enemies(Hero->MyTeam(), origin, NearbyEnemies::Edge::Exact);
  // Passes a copy of the volley, because the shots may go on long after this call. Without a pause
  // the targets are distinct; with one, the same enemy may be drawn again.
  FireInTurnAsync(*this, pauseMs < 1 ? enemies.Distinct(count) : enemies.Drawn(count), origin, pauseMs).Forget();
  return true;
}
