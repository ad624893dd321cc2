/*
 * Decides what a touch does to a missile and to whatever it met, and counts the hits of one flight
 * against two limits. Begin resets the counts and reads the limits from the row, Touch sorts each
 * contact into a strike on a target or a meeting with an obstacle, and End gives back the rented
 * box. Strikes and events can end the flight, so its id is taken beforehand and asked about before
 * the missile is used further.
 */
#include "battle/missile/MissileHits.h"

#include "base/sound/SoundExtension.h"
#include "battle/character/CollisionEventHandler.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileManager.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleSound.h"
#include "battle/root/BattleUtil.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Layers.h"
#include "master/attack/MissileMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/Const.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_MissileLogicType.h"

namespace {
/// From this `Penetration` on it tells the damage lost at each target, not their number.
constexpr int32_t PenetrationAsLoss = 100;

void PlayHitSound(const std::string& name, float volume) {
  if (!name.empty()) SoundExtension::PlayBattleSe(name, volume);
}
}  // namespace

void MissileHits::Begin() {
  const MissileMaster& row = _missile.Row();
  _attackCount = _obstacleCollisionCount = _maxObstacleCount = 0;
  // A Penetration of 3 lets the missile hit three targets and ends it at the fourth, without loss
  // of damage. One of 250 sets the limit to 99 and takes 250 thousandths off for each earlier hit.
  bool weakens = row.Penetration >= PenetrationAsLoss;
  _maxPenetraitCount = weakens ? PenetrationAsLoss - 1 : row.Penetration;
  _penetraitReduceDamage = weakens ? row.Penetration : 0;

  // Missiles pass each other unseen, but for the few that are there to end others.
  static const int32_t plain = Layers::Index(Const::LAYER_Missile), remover = Layers::Index("MissileRemover");
  Node& node = _missile.GetNode();
  // The node comes from a pool and may still be on the remover layer from its last flight, so a
  // plain missile has to be set back.
  if (row.IsRemoveMissile == 1) {
    node.SetLayer(remover);
  } else if (node.Layer() == remover) {
    node.SetLayer(plain);
  }
  if (row.ObstacleForwardOnly == 1 && row.IgnoreObstacle == 0) RentForwardBox();
}

void MissileHits::RentForwardBox() {
  _forwardBox = _missile._manager->ForwardOnlyBoxPool()->Rent();
  _forwardBox->SetParent(&_missile.GetNode(), false);
  _forwardBox->SetLocalPosition(_missile._collisionEventHandler->GetCollider()->Center());
  // The box reports obstacles by itself, which is why Touch leaves them out when
  // ObstacleForwardOnly is 1.
  _forwardBoxTouches = _forwardBox->Ensure<CollisionEventHandler>()->OnEnterTrigger().Subscribe(
      &_missile, [this](Collider& collider) { ObstacleCollisionProcess(collider); });
  _forwardBox->SetActive(true);  // it shows with the missile
}

void MissileHits::End() {
  _attackCount = _obstacleCollisionCount = 0;
  if (!_forwardBox) return;
  _forwardBoxTouches.Dispose();
  // The field is emptied first, so a second End finds no box to return.
  Handle<Node> box = std::exchange(_forwardBox, {});
  _missile._manager->ForwardOnlyBoxPool()->Return(box);
  box->SetParent(nullptr, false);
}

void MissileHits::Touch(Collider& collider) {
  const MissileMaster& row = _missile.Row();
  const int32_t flight = _missile.FlightId();
  if (PassesFeetOf(collider)) return;
  if (_missile.IsTargetTag(collider.GetNode().Tag())) {
    Strike(collider);
  } else {
    if (row.ObstacleForwardOnly != 1) ObstacleCollisionProcess(collider);
    if (row.IsRemoveMissile == 1) RemoveHostileMissile(collider);
  }
  // The strike or an event may have ended this flight, and the counts would then no longer belong
  // to it.
  if (!_missile.IsStill(flight)) return;
  // Both limits tell how many are survived: with 0, the first one is too many. The obstacle limit
  // starts at 0 in each flight and grows only through AddMaxObstacleCount.
  bool isSpent = _obstacleCollisionCount > _maxObstacleCount || _attackCount > _maxPenetraitCount;
  if (isSpent && _missile.IsCheckDestroyCondition()) _missile.DestroyProcess(false);
}

/// Whoever stands outside the mark of an enemy's blow is safe, though the body leans half a unit over its line.
bool MissileHits::PassesFeetOf(const Collider& collider) const {
  using enum E_MissileLogicType;
  const MissileMaster& row = _missile.Row();
  const bool strikesAPlace = _missile.FliesAs(DirectSelf) || _missile.FliesAs(DirectTarget);
  // Only an enemy's DirectSelf and DirectTarget missiles are held to their mark, and not the melee
  // ones.
  if (_missile.MyTeam() != E_Team::Enemy || !strikesAPlace || row.IsMeleeMissile == 1) return false;
  auto character = collider.Get<GoCharacterBase>();
  // A missile with a starting speed moves over the ground, so its mark is no fixed place and any
  // touch counts.
  if (!character || character->MyTeam() == E_Team::Enemy || _missile._data->SpeedStart() > 0) return false;
  const Collider& area = *_missile._collisionEventHandler->GetCollider();
  // The feet are lifted to the height of the collider's centre, so that only the distance along
  // the ground decides. A gap of 0.3 lets the character off; one of 0.01 or less doesn't.
  const Vec3 feet = character->Position() * Vec3(1, 0, 1) + Up * area.WorldBounds().Center().y;
  return Distance(area.ClosestPoint(feet), feet) > 0.01f;
}

void MissileHits::ObstacleCollisionProcess(Collider& collider) {
  const MissileMaster& row = _missile.Row();
  if (row.IgnoreObstacle != 0 || !BattleManager::Instance()->Util()->IsObstacle(collider)) return;
  PlayHitSound(row.HitObstacleSE, 1);
  _missile.ShowEffect(row.ObstacleCollisionEffect, &collider);
  // Counted before the event goes out, so that whoever hears it and asks ObstacleCollisionCount
  // finds this one included.
  ++_obstacleCollisionCount;
  _missile.SendObstacleEvent(collider);
}

void MissileHits::RemoveHostileMissile(Collider& collider) const {
  if (!collider.GetNode().HasTag(Const::TAG_Missile)) return;
  auto other = collider.Get<GoMissileBase>();
  // Missiles of the same team are left alone, even by a remover.
  if (other && other->MyTeam() != _missile.MyTeam()) other->ForceDestroy(true);
}

void MissileHits::Strike(Collider& collider) {
  const int32_t flight = _missile.FlightId();
  auto victim = collider.Get<CollisionEventHandler>();
  auto character = collider.Get<GoCharacterBase>();
  if (character) ShowStrike(collider, *character);
  // The count still holds the earlier hits only, so the first target takes the full damage. With a
  // loss of 250, the second hit is reduced by 0.25 and the third by 0.5.
  if (_penetraitReduceDamage > 0 && _attackCount > 0) {
    _missile._damageParamenter->SetReduceAttack(float(_penetraitReduceDamage) * 0.001f * float(_attackCount));
  }
  ++_attackCount;
  _missile.SendAttackEvent(&collider, character.get());
  // The attack event may end the flight; the victim then receives nothing from it.
  if (victim && _missile.IsStill(flight)) victim->Receive(_missile, *_missile._collisionEventHandler->GetCollider());
}

void MissileHits::ShowStrike(const Collider& collider, const GoCharacterBase& character) const {
  const MissileMaster& row = _missile.Row();
  // An invincible character answers like an obstacle, with that effect and sound, at full volume.
  if (character.IsInvincibility()) {
    _missile.ShowEffect(row.ObstacleCollisionEffect, &collider);
    return PlayHitSound(row.HitObstacleSE, 1);
  }
  _missile.ShowEffect(row.HitEffect, &collider);
  float volume = GlobalConfigMaster::GetFloat(E_GlobalConfig::SeHitVolume);
  if (!row.HitDamageSE.empty()) {
    PlayHitSound(row.HitDamageSE, volume);
  } else if (row.CheckOverlapDamageBySameMissile != 1 && _missile.MyTeam() != E_Team::Enemy) {
    PlayHitSound(GlobalConfigMaster::GetString(E_GlobalConfig::CommonHitSoundEnemy), volume);
  }
}
