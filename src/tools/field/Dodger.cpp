/*
 * Each frame, Look asks whether a warning mark covers the hero, waits out the reaction time, then
 * picks a clear point nearby and taps the pixel it projects to. It acts through Pointer alone and
 * moves no character itself. What it remembers between frames is a handful of times compared with
 * Time::Now, and perhaps a second tap still to be sent. Dodging and fetching share one resting
 * time, so a new tap of either kind waits until the last one has had time to work.
 */
#include "tools/field/Dodger.h"

#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/root/IBattleScreen.h"
#include "battle/stage/drops/GoDropItemIcon.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/BattleCamera.h"
#include "battle/view/WarningAttackGuideManager.h"
#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/input/Pointer.h"
#include "master/define/Const.h"

namespace {
constexpr float RoomForABody = 0.8f;

bool IsClear(BattleManager& battle, Vec3 point) {
  // A point that GetNearestPosition would shift by more than 0.3 is refused.
  if (Distance(point, battle.Util()->GetNearestPosition(point)) > 0.3f) return false;
  // The margin of 0.8 is stricter than the alarm, which tests the hero's point with 0, so a chosen
  // spot isn't right at the edge of a mark.
  if (!battle.WaringGuide()->Covering(point, RoomForABody).empty()) return false;
  // A finger there would pick a foe.
  const auto ray = battle.Camera()->Camera()->ScreenRay(Vec2(battle.Util()->WorldToUIPosition(point)));
  const uint32_t foes = Layers::Mask({Const::LAYER_Enemy, Const::LAYER_EnemyNoShadow, Const::LAYER_EnemyFixed});
  if (Physics::Raycast(ray.Origin, ray.Direction, 999, foes)) return false;
  return std::ranges::none_of(battle.EnemyManager()->FieldEemies(),
                              [&](auto& enemy) { return DistanceXZ(enemy->Position(), point) < 1.4f; });
}

// Searches in rings of 0.5, 1.0 and so on up to 5.5, with 24 directions in each, so at most 264
// points are tested. The first clear one wins: it is the nearest to within a ring's step, and
// within a ring the smallest turn from Forward comes first.
std::optional<Vec3> NearestClearGround(BattleManager& battle, Vec3 from) {
  constexpr float step = 0.5f, farthest = 6, degrees = 15;
  for (float way = step; way < farthest; way += step) {
    for (float turn = 0; turn < 360; turn += degrees) {
      const Vec3 point = from + Rotate(AngleAxis(turn, Up), Forward * way);
      if (IsClear(battle, point)) return point;
    }
  }
  return std::nullopt;
}
}  // namespace

void Dodger::Look() {
  auto& battle = BattleManager::Instance();
  if (!battle || battle->Phase() != BattlePhase::Fighting || !battle->PlayerManager()) return;
  const double now = Time::Now();
  // This stands before the checks of the hero and the covering UI, so a dash once begun gets its
  // second tap even if those would now stop a new one. The exchange empties the slot, so it is
  // sent once.
  if (_secondTap && now >= _secondTapAt) Pointer::Tap(*std::exchange(_secondTap, std::nullopt));

  auto hero = battle->PlayerManager()->ControlHero();
  if (!hero || hero->IsDie() || battle->UI()->IsCovered()) return;
  const bool isInDanger = IsInDanger(*battle, hero->Position(), now);
  if (!isInDanger) _inDangerSince = -1;
  // Only the first frame of a danger sets the time; -1 stands for none. This runs before the rest
  // is checked, so the reaction time also passes while resting.
  if (isInDanger && _inDangerSince < 0) _inDangerSince = now;
  if (now < _restsUntil) return;
  if (!isInDanger && _mindsAll) Fetch(*battle, hero->Position());
  if (!isInDanger || now - _inDangerSince < _secondsToReact) return;

  auto ground = NearestClearGround(*battle, hero->Position());
  if (!ground) return;
  // If the hero is still in danger after the rest, the next tap comes without a new reaction time:
  // danger at 10.0 with 0.5 to react gives taps at about 10.5 and 11.1.
  _restsUntil = now + 0.6;
  const Vec2 pixel(battle->Util()->WorldToUIPosition(*ground));
  Pointer::Tap(pixel);
  if (_way == Way::Walk) return;
  _secondTap = pixel;
  // As 0.1 is shorter than the rest of 0.6, this tap has gone out before another dodge could
  // replace it.
  _secondTapAt = now + 0.1;
}

bool Dodger::IsInDanger(BattleManager& battle, Vec3 point, double now) {
  auto& guides = *battle.WaringGuide();
  if (_mindsAll) return !guides.Covering(point, 0).empty();
  GoCharacterEnemy* boss = nullptr;
  for (auto& member : battle.EnemyManager()->FieldEemies()) {
    auto enemy = dynamic_cast<GoCharacterEnemy*>(member.get());
    if (enemy && enemy->IsBoss()) boss = enemy;
  }
  if (!boss) return false;

  // The trails of those who only charge are everywhere, and nobody runs from each of them.
  constexpr double secondsOfAnAttack = 3;
  // The sign opens a window of three seconds in which marks of every kind count. Outside it only
  // those of type WarningAttackGuideGround do. The initial -9 keeps the window shut at time 0,
  // since 0 + 9 exceeds 3.
  if (guides.IsAnnouncing(boss->GetNode())) _signAt = now;
  return std::ranges::any_of(guides.Covering(point, 0), [&](auto& guide) {
    return dynamic_cast<WarningAttackGuideGround*>(guide.get()) || now - _signAt < secondsOfAnAttack;
  });
}

/// The nearest of the battle's pick-ups that lies near enough to be worth the way.
void Dodger::Fetch(BattleManager& battle, Vec3 from) {
  constexpr float farthest = 8, lying = 0.7f;
  constexpr double secondsForTheWay = 1;
  const GoDropItemIcon* nearest = nullptr;
  for (auto& node : Scenes::Active()->Top().Children()) {
    const auto drop = node->Get<GoDropItemIcon>();
    // Drops higher than 0.7 are passed over, so one still in the air is left until it has come
    // down.
    if (!drop || !drop->IsPickUp() || drop->GetNode().Position().y > lying) continue;
    if (!nearest || DistanceXZ(drop->GetNode().Position(), from) < DistanceXZ(nearest->GetNode().Position(), from))
      nearest = drop.get();
  }
  if (!nearest || DistanceXZ(nearest->GetNode().Position(), from) > farthest) return;
  // This rest holds back dodges too: a mark that appears just after the tap is answered when the
  // second is over.
  _restsUntil = Time::Now() + secondsForTheWay;
  Pointer::Tap(Vec2(battle.Util()->WorldToUIPosition(nearest->GetNode().Position())));
}
