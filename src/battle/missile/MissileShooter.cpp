/*
 * Turns missile scripts into missiles in flight for one shooter, and reports hits and kills to its
 * subscribers. ShootAsync starts one FireAsync for each usable entry without waiting for it, so
 * the entries run side by side. Each of them goes through its shots, and within a shot aims and
 * fires one missile after another. Any wait may outlive the owner, so IsOver is asked again before
 * each missile. Missiles bound to the owner's life are remembered together with their flight id,
 * since their objects are reused.
 */
#include "battle/missile/MissileShooter.h"

#include "base/sound/SoundExtension.h"
#include "battle/character/GoCharacterBase.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileEffects.h"
#include "battle/missile/MissileFactory.h"
#include "battle/missile/MissileManager.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleSound.h"
#include "battle/root/BattleTime.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/ITeamManager.h"
#include "battle/view/BattleCamera.h"
#include "engine/core/Numbers.h"
#include "engine/core/Random.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_MissileLogicType.h"

namespace {
Vec3 TurnedAboutUp(Vec3 direction, float degrees) {
  return degrees == 0 ? direction : Rotate(AngleAxis(degrees, Up), direction);
}

/// Up to half the range to either side.
float RandomTurn(int32_t range) {
  return range > 0 ? Random::Shared().Range(float(range) * -0.5f, float(range) * 0.5f) : 0;
}

/// The offset of a script's or a missile's row, as seen when looking along the direction.
template <class Row>
Vec3 CustomOffset(const Row& row, Vec3 direction) {
  // The offset turns with the shot: its Z part points along the direction, its Y part upwards from
  // it.
  if (row.UseCustomPosition != 1) return Vec3(0);
  return Rotate(LookRotation(direction), Vec3(row.CustomPositionX, row.CustomPositionY, row.CustomPositionZ));
}

/// Whole degrees lie between neighbours. A full circle leaves a gap at its end, where the first one flies.
float FanAngle(const MissileScriptMaster& pattern, int32_t place) {
  // A range of 90 with 4 missiles has 3 gaps of 30 and gives -45, -15, 15 and 45. A range of 360
  // with 4 has 4 gaps of 90 and gives -180, -90, 0 and 90, so the last doesn't fall on the first.
  // The division drops fractions: a range of 100 with 4 steps by 33 and ends at 49, not 50.
  if (pattern.AngleRange < 1 || pattern.MissilePerShot < 2) return 0;
  int32_t gaps = pattern.AngleRange < 360 ? pattern.MissilePerShot - 1 : pattern.MissilePerShot;
  int32_t perAngle = pattern.AngleRange / gaps;
  return float(perAngle * place) - float(pattern.AngleRange) * 0.5f;
}
}  // namespace

MissileShooter::MissileShooter(Handle<MissileManager> manager, E_Team myTeam, Handle<Node> parent)
    : _manager(std::move(manager)),
      _myTeam(myTeam),
      _parent(std::move(parent)),
      _shootSeVolume(float(GlobalConfigMaster::GetInt(E_GlobalConfig::MissileShootVolume)) * 0.001f) {}

// ---- The owner

void MissileShooter::SetParentCharacter(Handle<GoCharacterBase> character) {
  _parentCharacter = std::move(character);
  _parentDying = _parentCharacter->OnDieBefore().Subscribe(this, [this](auto&&) {
    // Raising the counter stops every firing that began before this death, as soon as its present
    // wait is over.
    ++_breaks;
    EndLinkedMissiles(false);
  });
}

Ref<DataCharacter> MissileShooter::Owner() const { return _parentCharacter ? _parentCharacter->Data() : nullptr; }

void MissileShooter::BreakOff() {
  ++_breaks;
  // Only missiles that are still hidden are ended; those already showing fly on, unlike when the
  // owner dies.
  EndLinkedMissiles(true);
}

bool MissileShooter::LinkedMissile::IsOver() const {
  // Another flight id means that the object has been pooled and now flies for someone else, so it
  // mustn't be ended from here.
  return !Missile || !Missile->IsOnField() || Missile->FlightId() != FlightId;
}

void MissileShooter::EndLinkedMissiles(bool onlyWaiting) {
  // The list is taken out before anything is ended, so that the loop doesn't run over a list that
  // it changes. Those that fly on are put back.
  for (auto& linked : std::exchange(_linkDestroyMissiles, {})) {
    if (linked.IsOver()) continue;
    const bool waits = !linked.Missile->GetNode().IsActive();
    if (waits || !onlyWaiting) {
      linked.Missile->ForceDestroy(waits);
    } else {
      _linkDestroyMissiles.push_back(linked);
    }
  }
}

/// What a missile fires comes whatever has become of its owner: the ground may be marked for it.
bool MissileShooter::IsOver(const Firing& firing, int32_t breaksBefore) const {
  if (IsCancelled()) return true;
  if (_disableStopByDie || !_parentCharacter || firing.InheritCount > 0) return false;
  // The counter also catches an owner who died or broke off during a wait and is alive again by
  // now.
  return _breaks != breaksBefore || _parentCharacter->IsDie();
}

void MissileShooter::TellTouch(GoCharacterBase& character, GoMissileBase& missile) {
  _subjectHitCharacter.Send(&character, &missile);
}

void MissileShooter::TellKill(GoCharacterBase& character) { _subjectKill.Send(&character); }

void MissileShooter::CountHit(GoCharacterBase& character, int64_t damage) {
  _damageTotal += damage;
  _subjectHitConfirm.Send(&character, damage);
}

void MissileShooter::CountBlow(GoCharacterBase& victim, int64_t damage) {
  CountHit(victim, damage);
  // Asks whether this damage would kill, so it has to be called before the victim loses the
  // health. CountWound is its counterpart for afterwards.
  if (victim.WouldDieOf(damage)) TellKill(victim);
}

void MissileShooter::CountWound(GoCharacterBase& victim, int64_t damage) {
  CountHit(victim, damage);
  if (victim.IsDie()) TellKill(victim);
}

// ---- Scripts

Task<> MissileShooter::ShootAsync(Vec3 shootPos, Vec3 direction, Ref<DataMissileScript> script,
                                  Ref<DamageParameter> damageParameter, int32_t inheritCount,
                                  std::optional<Vec3> targetPos, Handle<Node> target, Handle<Node> shootBone) {
  if (!script || script->Scripts().empty()) co_return;
  _isStopped = false;
  _watchesParent = bool(_parent);
  for (auto& entry : script->Scripts()) {
    if (IsCancelled()) break;
    if (!entry->DataMissile) continue;
    Vec3 position = shootPos + CustomOffset(*entry->ScriptMaster, direction);
    // Each entry gets a Firing of its own, so the turns and targets of one don't reach the others.
    FireAsync({entry->ScriptMaster, entry->DataMissile, damageParameter, position, direction, targetPos, target,
               shootBone, inheritCount})
        .Forget();
  }
}

// The Firing is taken by value because it has to live through the waits, and because BeginVolley
// and Aim change it from shot to shot.
Task<> MissileShooter::FireAsync(Firing firing) {
  const MissileScriptMaster& pattern = *firing.Pattern;
  // Remembered before the first wait, so that a break during StartDelay counts as well.
  const int32_t breaks = _breaks;
  if (pattern.StartDelay > 0) co_await ProjectUtil::DelayByBattleTime(_myTeam, pattern.StartDelay);
  // Once for each entry, after its start delay, and not again for each shot.
  ShakeCamera(firing);

  for (int32_t shot = 0; shot < pattern.ShotCount; ++shot) {
    if (shot > 0 && pattern.ShotDelay > 0) co_await ProjectUtil::DelayByBattleTime(_myTeam, pattern.ShotDelay);
    if (IsOver(firing, breaks)) break;
    BeginVolley(firing);
    // Taken after the volley's turn and kept for all its missiles. When Aim picks a new direction
    // between them, the row that they start from doesn't swing round.
    const Vec3 side = Normalize(glm::cross(firing.Direction, Up));
    for (int32_t index = 0; index < pattern.MissilePerShot; ++index) {
      Launch launch = Aim(firing, side, index);
      // The wait after the previous missile may have seen the owner die. Leaving this loop is
      // enough, as the test for the next shot gives the same answer.
      if (IsOver(firing, breaks)) break;
      if (!_manager->Factory().IsLoaded(*firing.Missile))
        co_await _manager->Factory().LoadAsync(firing.Missile->Prefab());
      // Without a prefab the rest of the volley would fail too, so it is dropped; the later shots
      // still have their turn.
      if (!Fire(firing, launch)) break;
      if (pattern.MissilePerDelay > 0) co_await ProjectUtil::DelayByBattleTime(_myTeam, pattern.MissilePerDelay);
    }
  }
}

void MissileShooter::ShakeCamera(const Firing& firing) const {
  BattleCamera* camera = BattleManager::IsExist() ? BattleManager::Instance()->Camera().get() : nullptr;
  if (!camera) return;
  const MissileScriptMaster& pattern = *firing.Pattern;
  if (pattern.CameraShakeTime > 0) {
    // A power of 0 means full strength, and 500 means half of it.
    camera->Shake(pattern.CameraShakeTime,
                  pattern.CameraShakePower == 0 ? 1 : float(pattern.CameraShakePower) * 0.001f);
  }
  // A hero's melee blow shakes the camera by the global settings too, on top of what the script
  // asks for.
  if (!firing.Damage->IsHeroWeaponMelee()) return;
  int32_t time = GlobalConfigMaster::GetInt(E_GlobalConfig::MeleeCameraShakeTime);
  int32_t power = GlobalConfigMaster::GetInt(E_GlobalConfig::MeleeCameraShake);
  if (time > 0) camera->Shake(float(time) * 0.001f, float(power) * 0.001f);
}

void MissileShooter::BeginVolley(Firing& firing) const {
  const MissileScriptMaster& pattern = *firing.Pattern;
  if (!pattern.CreateSE.empty()) SoundExtension::PlayBattleSe(pattern.CreateSE, _shootSeVolume);
  // Shown before the turns below, so the effect faces the way the shot was aimed, not the way the
  // volley is turned.
  _manager->Effects().Show(pattern.CreateEffect, firing.Position, firing.Direction, 2);
  firing.Direction = TurnedAboutUp(firing.Direction, RandomTurn(pattern.RandomAngle));
  // The turn stays in the Firing and adds up over the shots: with a CustomAngle of 10 and no other
  // turns, three shots go at 10, 20 and 30 degrees.
  firing.Direction = TurnedAboutUp(firing.Direction, float(pattern.CustomAngle));
}

MissileShooter::Launch MissileShooter::Aim(Firing& firing, Vec3 side, int32_t index) const {
  const MissileScriptMaster& pattern = *firing.Pattern;
  Vec3 position = firing.Position;
  // With UpdatePosition, a missile starts from where the bone is now, or the parent if there is no
  // bone. Otherwise it keeps the place given at the start.
  if (const auto& from = firing.Bone ? firing.Bone : _parent; pattern.UpdatePosition == 1 && from) {
    position = from->Position();
  }
  switch (firing.Missile->SpawnPositionType()) {
    case E_MissileSpawnPosition::Bottom: position.y = 0; break;
    case E_MissileSpawnPosition::Top: position.y = 1; break;
    // Only the place on the ground follows the bone or the parent; the height remains that of the
    // original shot.
    default: position.y = firing.Position.y;
  }

  // A fixed angle counts from Forward and goes before any aiming at a target. Either result is
  // written to the Firing, so it also holds for the next missiles.
  if (pattern.UseAbsAngle == 1) {
    firing.Direction = TurnedAboutUp(Forward, float(pattern.AbsAngle));
  } else if (pattern.UpdateShootDirection > 0) {
    AimAnew(firing, position);
  }

  const int32_t last = pattern.MissilePerShot - 1;
  const bool isInverse = pattern.MissilePerShotInverseOrder == 1;
  const float width = float(pattern.MissilePerWidth) * 0.01f;
  // Spreads the missiles evenly about the middle: a MissilePerWidth of 50 with three of them gives
  // -0.5, 0 and 0.5 units.
  position += side * (width * float(index) - width * float(last) / 2);
  // The inverse order runs the fan from its other end, but the sideways places above keep their
  // order.
  float angle = RandomTurn(pattern.MissilePerRandomAngle) + FanAngle(pattern, isInverse ? last - index : index);
  // The place in the volley runs from 0 to 1: five missiles get 0, 0.25, 0.5, 0.75 and 1, or the
  // reverse in inverse order. A single one gets 1 either way, which also avoids a division by
  // zero.
  float share = last < 1 ? 1 : float(index) / float(last);
  return {position, TurnedAboutUp(firing.Direction, angle), isInverse && last >= 1 ? 1 - share : share};
}

void MissileShooter::AimAnew(Firing& firing, Vec3 position) const {
  // If nobody can be picked, the earlier target stays and is aimed at anew.
  if (auto picked = PickTarget(firing.Pattern->UpdateShootDirection, position)) firing.Target = &picked->GetNode();
  if (!firing.Target) return;
  const Vec3 aim = firing.Target->Position();
  // Flattened, so that a difference in height doesn't tilt the shot.
  firing.Direction = (aim - position) * Vec3(1, 0, 1);
  E_MissileLogicType type = firing.Missile->MissileType();
  // These two kinds get the target's present place as well. For the others, TargetPosition stays
  // as the caller gave it.
  if (type == E_MissileLogicType::Parabola || type == E_MissileLogicType::DirectTarget) firing.TargetPosition = aim;
}

/// 1 is the owner's target, 2 the nearest foe, more a random one within so many units.
Handle<GoCharacterBase> MissileShooter::PickTarget(int32_t manner, Vec3 position) const {
  if (manner == 1) return _parentCharacter ? _parentCharacter->Target() : nullptr;

  // One list serves all calls and is emptied by the next, so nothing may hold on to it.
  static std::vector<GoCharacterBase*> candidates;
  candidates.clear();
  int32_t nearest = INT32_MAX;
  for (auto& foe : BattleManager::Instance()->Util()->GetTargetTeamManager(_myTeam)->Characters().Items()) {
    if (!foe || !foe->IsInTheFight()) continue;
    float distance = Distance(position, foe->Position());
    // For the nearest foe, only one closer than all before is added, so the last in the list is
    // the answer: distances of 5, 3 and 4 leave 5 and 3. Distances are compared in thousandths,
    // and the earlier foe wins a tie. For the other manners the number is a radius, and everyone
    // within it is listed.
    if (manner == 2 ? ToInt32(distance * 1000) >= nearest : distance >= float(manner)) continue;
    nearest = ToInt32(distance * 1000);
    candidates.push_back(foe.get());
  }
  if (candidates.empty()) return {};
  return manner == 2 ? candidates.back() : candidates[Random::Shared().Range(0, int32_t(candidates.size()))];
}

bool MissileShooter::Fire(const Firing& firing, Launch launch) {
  const MissileScriptMaster& pattern = *firing.Pattern;
  // Each missile gets its own copy of the damage, because a flight changes it, for instance by the
  // loss at each target.
  GoMissileBase* missile =
      _manager->Get(pattern.IsTeamNeutral == 1 ? E_Team::Neutral : _myTeam, firing.Missile,
                    firing.Damage->Copy(firing.Missile->SkillRate()), firing.TargetPosition, firing.InheritCount);
  if (!missile) return false;

  if (pattern.CheckCharacterDie == 1) {
    // Finished flights are cleared out before each addition, or the list would grow with every
    // shot.
    std::erase_if(_linkDestroyMissiles, [](auto& linked) { return linked.IsOver(); });
    _linkDestroyMissiles.push_back({missile, missile->FlightId()});
  }
  // All that the flight starts from has to be set before Shoot: target, bone, shooter, place and
  // direction.
  missile->SetTarget(firing.Target);
  missile->SetShootBone(firing.Bone);
  missile->SetMissileShooter(Ref(this));
  missile->SetShotIndexProgress(launch.VolleyPlace);
  Place(*missile, launch.Position + CustomOffset(*firing.Missile->Master(), launch.Direction),
        launch.Direction * Vec3(1, 0, 1));
  // Subscribers meet the missile when it is in place but not yet flying, so what they change still
  // counts for its start.
  _subjectCreate.Send(missile);
  missile->SetShootSeVolume(_shootSeVolume);
  missile->Shoot();
  return true;
}

/// Without a direction it looks ahead, not where it looked in its last flight.
void MissileShooter::Place(GoMissileBase& missile, Vec3 position, Vec3 direction) {
  missile.GetNode().SetPosition(position);
  missile.GetNode().SetRotation(LookRotation(direction));
}

Task<Handle<GoMissileBase>> MissileShooter::ShootOneAsync(Vec3 shootPos, Vec3 direction, Ref<DataMissile> data,
                                                          Ref<DamageParameter> damageParameter, int32_t inheritCount,
                                                          Handle<Node> target) {
  // Taken before the wait: if the target moves while the prefab loads, the missile still gets the
  // earlier place. Without a target it is the place of the shot itself.
  Vec3 targetPos = target ? target->Position() : shootPos;
  // The damage is passed on as it is, not copied as in Fire. This way also knows no script: it has
  // no volley, no link to the owner's death and no message to those who follow created missiles.
  auto missile = co_await _manager->GetAsync(_myTeam, data, damageParameter, targetPos, inheritCount);
  if (!missile) co_return nullptr;
  Place(*missile, shootPos, direction);
  missile->SetTarget(target);
  missile->SetMissileShooter(Ref(this));
  missile->SetShootSeVolume(_shootSeVolume);
  missile->Shoot();
  co_return missile;
}
