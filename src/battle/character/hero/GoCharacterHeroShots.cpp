/*
 * Turns a hero's attacks into missiles: picks the target, measures the reach, gathers the stats
 * and hands the shot to a shooter. The Shoot methods differ in the Shot they fill in and in the
 * shooter, then meet in the last ShootMissile, which finds the direction, builds the damage
 * through GetDamageParam and fires. Weapon shots fall back on the hero's own shooter, those of
 * skills take one from the damage meter by key. Attack speed and injected missiles are passed on
 * to HeroAttack, damage totals to HeroDamageMeter.
 */
#include "base/device/OptionSaveData.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/hero/HeroAttack.h"
#include "battle/character/hero/HeroDamageMeter.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/missile/MissileShooter.h"
#include "battle/stage/GoTargeting.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/physics/Collider.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_TimeEffect.h"
#include "master/define/EquipEnums.h"
#include "master/define/SkillEnums.h"

namespace {

// 99 serves both as the distance to no target and as the range of a player's hero when auto move
// is off.
constexpr float OutOfAnyReach = 99, AimHeight = 0.5f;

/// The stats behind one type of attack.
struct StrikeStats {
  int64_t Attack;
  int32_t Critical;
  float CriticalDamageRate;
  int32_t SuperCritical;
};

// Skills have their own attack and critical values; the other attack types share the plain ones,
// and for them the category plays no part.
StrikeStats StatsFor(const GoCharacterHero& hero, E_HeroAttackType attackType, E_ActiveSkillCategory category) {
  auto& status = *hero.StatusHero();
  if (attackType != E_HeroAttackType::Skill) {
    return {status.Atk(), status.Critical(), status.CriticalDamageRate(), status.SuperCritical()};
  }
  // With a setting other than 0, skills take the super critical of plain attacks instead of their
  // own.
  bool isUnion = GlobalConfigMaster::GetInt(E_GlobalConfig::UnionSuperCritical) != 0;
  return {hero.GetResultAttackSkill(category), status.CriticalSkill(), status.CriticalSkillDamageRate(),
          isUnion ? status.SuperCritical() : status.SuperCriticalSkill()};
}

// Gives 1 unless the sound of shots is silenced; then the first such effect sets the volume, even
// where there are several.
float ShotVolume(const TimeEffectManager& effects) {
  if (!effects.IsSilenceShootSE()) return 1;
  return DataCharacterExtension::ConvertIntToRate(effects.First(E_TimeEffect::SilenceShootSE)->Data()->SkillValue());
}

}  // namespace

/// What a shot counts as.
struct GoCharacterHero::Shot {
  // A Shot left at its defaults is a plain attack at full damage that goes straight ahead and
  // isn't fired on the run.
  E_HeroAttackType AttackType = E_HeroAttackType::Normal;
  E_ActiveSkillCategory Category = E_ActiveSkillCategory::Other;
  float DamageRate = 1;
  /// An automatic one flies at the target, any other straight ahead; while the hero runs, only automatic ones and
  /// those of skills are fired.
  bool IsHeroSkill = false, IsWeaponAttack = false, IsAutoAttack = false;
};

void GoCharacterHero::SearchTarget() { _target = FindTarget(); }

const Handle<GoCharacterBase>& GoCharacterHero::LiveTarget() {
  // The reaper hardly ever falls: it would be struck for the rest of the fight, whoever else came.
  auto isReaper = [](auto& target) { return target.EnemyData() && target.EnemyData()->IsReaper(); };
  // A living target is kept without a search. The search may find nobody, so callers have to check
  // the result for null.
  if (!_target || _target->IsDie() || isReaper(*_target)) SearchTarget();
  return Target();
}

void GoCharacterHero::ShowTargetMark(Handle<GoCharacterBase> on) {
  if (!_targeting) return;
  // The mark is for heroes on the player's team; for others, and for null, it is hidden.
  if (on && _myTeam == E_Team::Player) {
    _targeting->Targeting(on);
  } else {
    _targeting->Hide();
  }
}

float GoCharacterHero::GetDistanceTarget(Handle<GoCharacterBase> target) const {
  if (!target) return OutOfAnyReach;
  // Measures from body to body: first the point of the hero's collider nearest to the target's
  // position, then the point of the target's collider nearest to that one. A broad foe thus comes
  // into range sooner than its middle does.
  Vec3 own = Collider()->ClosestPoint(target->GetNode().Position());
  return Distance(own, target->Collider()->ClosestPoint(own));
}

float GoCharacterHero::AttackRange() const {
  // With auto move off, a player's hero has a range of 99 whatever its weapon.
  // HeroControl::HasToStayAway, which takes 0.6 off, then compares with 98.4 and finds a foe 20
  // away well in range.
  if (_myTeam == E_Team::Player && OptionSaveData::Instance()->DisableAutoMove) return OutOfAnyReach;
  return DataCharacterExtension::ConvertIntToDistance(_dataHero->DataEquipWeapon()->WeaponMaster()->AttackDistance);
}

bool GoCharacterHero::IsAttackRange(Handle<GoCharacterBase> target, float addDistance) const {
  // addDistance widens the range, or narrows it when negative: at range 5, -0.6 leaves 4.4.
  return GetDistanceTarget(target) <= AttackRange() + addDistance;
}

void GoCharacterHero::StartAutoAttack() { _attack->StartAutoAttack(); }
void GoCharacterHero::SetInjectionMissile(Ref<DataMissileScript> dataMissileScript) {
  _attack->Inject(dataMissileScript);
}
void GoCharacterHero::ApplyAttackSpeed(int32_t speed) { _attack->ApplyAttackSpeed(speed); }
// Goes straight to HeroAttack, since the setter below doesn't lower the rate.
void GoCharacterHero::ResetAttackSpeedForChargeShot() { _attack->SetChargeShotRate(0); }

void GoCharacterHero::SetAttackSpeedForChargeShot(float rate) {
  // The highest rate counts: 0.3 followed by 0.2 stays 0.3.
  _attack->SetChargeShotRate(std::max(rate, _attack->ChargeShotRate()));
}

Task<> GoCharacterHero::AttackAsync(int32_t index, Handle<GoCharacterBase> target) {
  co_await GoCharacterBase::AttackAsync(index, target);
  // Once the attack itself is over, waits for the motion to come back to one of these states. A
  // handle is captured because the hero can be destroyed during the wait; the predicate is then
  // true, as it is for a dead or running hero.
  co_await Animation()->AwaitState({"Idle", "Run", "Locomotion"}, [self = Handle(this)] {
    return !self || self->IsDie() || self->Animation()->IsRun();
  });
}

// Counts from 1 and holds the index within the list: of three scripts, 0 gives the first and 5 the
// third. The empty list is dealt with first because std::clamp needs an upper bound that isn't
// below the lower one.
Ref<DataMissileScript> GoCharacterHero::GetSkill(int32_t index) const {
  auto scripts = _dataHero->WeaponBaseMissileScripts();
  return scripts.empty() ? nullptr : scripts[std::clamp(index, 1, scripts.Count()) - 1];
}

// Fires a default Shot, so the call does nothing while the hero runs.
void GoCharacterHero::ShootMissile(Ref<DataMissileScript> skill, Vec3 pos, Handle<Node> shootBone) {
  ShootMissile(MissileShooter(), skill, pos, shootBone, Shot());
}

// The type is written ::MissileShooter because the hero has a method of the same name, which hides
// the class in here.
void GoCharacterHero::ShootWeaponMissile(const Ref<DataMissileScript>& missile, Vec3 pos, Handle<Node> bone,
                                         const Ref<::MissileShooter>& shooter, float damageRate, bool isAutoAttack) {
  if (IsDestroyed()) return;
  // A null shooter means the hero's own, a null bone the hero's node.
  ShootMissile(shooter ? shooter : MissileShooter(), missile, pos, bone ? bone : Handle<Node>(&GetNode()),
               {.AttackType = _dataHero->DataEquipWeapon()->AttackType(),
                .DamageRate = damageRate,
                .IsWeaponAttack = true,
                .IsAutoAttack = isAutoAttack});
}

void GoCharacterHero::ShootSkillMissile(const Ref<DataHeroActiveSkill>& skill, const Ref<DataMissileScript>& data,
                                        Vec3 pos, Handle<Node> shootBone, float damageRate) {
  ShootSkillMissile(skill->Key(), skill->Category(), data, pos, shootBone, damageRate, skill->HeroAttackType());
}

void GoCharacterHero::ShootSkillMissile(int32_t key, E_ActiveSkillCategory category, const Ref<DataMissileScript>& data,
                                        Vec3 pos, Handle<Node> shootBone, float damageRate,
                                        E_HeroAttackType heroAttackType) {
  // Marked as automatic so that it flies at the target, and as a hero skill so that it gets no
  // splash even if its type is Normal.
  ShootMissile(GetActiveMissileShooter(key), data, pos, shootBone,
               {.AttackType = heroAttackType,
                .Category = category,
                .DamageRate = damageRate,
                .IsHeroSkill = true,
                .IsAutoAttack = true});
}

void GoCharacterHero::ShootMissile(const Ref<::MissileShooter>& shooter, const Ref<DataMissileScript>& missile,
                                   Vec3 pos, Handle<Node> shootBone, const Shot& shot) {
  if (!Target()) SearchTarget();
  auto target = Target();
  // Where a piece is missing the shot is dropped silently. GetSkill, for one, gives null for a
  // weapon without scripts.
  if (!shooter || !target || !missile) return;
  // While the hero is steered or walks, the timer of HeroAttack::StartAutoAttack fires automatic
  // shots, which pass this check.
  if (!shot.IsHeroSkill && !shot.IsAutoAttack && Animation()->IsRun()) return;

  shooter->SetShootSeVolume(ShotVolume(*TimeEffect()));
  Vec3 aim = target->GetNode().Position();
  Vec3 toTarget = Normalize(aim - GetNode().Position());
  // The height is left out, so the direction stays level even towards a foe that flies.
  _shootDirection = shot.IsAutoAttack ? Vec3(toTarget.x, 0, toTarget.z) : GetNode().Forward();
  auto damage = GetDamageParam(shot.AttackType, shot.Category, shot.DamageRate, shot.IsWeaponAttack);
  damage->MissileSkills = _attack->MissileSkillsFor(shot.AttackType);
  if (shot.IsWeaponAttack) damage->AddDamageType(E_DamageType::WeaponAttack);
  // Splash belongs to plain attacks: other attack types and hero skills go without it.
  if (shot.AttackType == E_HeroAttackType::Normal && !shot.IsHeroSkill) {
    damage->SetSplashSetting(target, DataCharacterExtension::ConvertIntToRate(_statusHero->Splash()));
  }
  // Nobody waits for the flight, so a motion can fire several missiles at once. The aim point lies
  // at a height of 0.5 wherever the target's node is.
  shooter
      ->ShootAsync(pos, _shootDirection, missile, damage, 0, Vec3(aim.x, AimHeight, aim.z), &target->GetNode(),
                   shootBone)
      .Forget();
}

int64_t GoCharacterHero::GetResultAttackSkill(E_ActiveSkillCategory category) const {
  // Dash skills have a base attack of their own. The bonus of the category is worked out from that
  // base and added once.
  int64_t attack = category == E_ActiveSkillCategory::DashSkill ? _statusHero->AtkDash() : _statusHero->AtkSkill();
  return attack + PerMille(_statusHero->GetSkillUp(category), attack);
}

Ref<DamageParameter> GoCharacterHero::GetDamageParam(float attackRate) {
  // Plain damage without the weapon bonus, for callers that have just a rate.
  return GetDamageParam(E_HeroAttackType::Normal, E_ActiveSkillCategory::Normal, attackRate, false);
}

Ref<DamageParameter> GoCharacterHero::GetDamageParam(E_HeroAttackType attackType, E_ActiveSkillCategory category,
                                                     float damageRate, bool isWeaponAttack) {
  auto stats = StatsFor(*this, attackType, category);
  // The bonus goes into the attack, while damageRate is passed on separately: an attack of 1000
  // with a bonus rate of 0.2 becomes 1200. Skills don't get it.
  if (isWeaponAttack && attackType != E_HeroAttackType::Skill) {
    stats.Attack += RoundEven64(_statusHero->AtkWeaponBonusRate() * float(stats.Attack));
  }
  auto& weapon = _dataHero->DataEquipWeapon();
  // The hero may have no weapon; the stop time is then 0 and the weapon type Default.
  auto damage = New<DamageParameter>(E_DamageType::Missile, stats.Attack, &GetNode(),
                                     weapon ? weapon->DamageStopTime() : 0, stats.Critical, stats.CriticalDamageRate,
                                     damageRate, DamageParameter::DamageCalculateType::Normal, stats.SuperCritical);
  damage->SetHeroAttackType(attackType, category, weapon ? weapon->WeaponType() : E_WeaponType::Default);
  // A copy, so that a later change to the hero's bonuses doesn't alter a missile already in
  // flight.
  damage->SetMonsterDamageBonus(_dataHero->DamageBonus().Copy());
  return damage;
}

void GoCharacterHero::UpdateDamageParam(const Ref<DamageParameter>& damageParameter, E_HeroAttackType attackType,
                                        E_ActiveSkillCategory category) const {
  // Brings an existing damage parameter up to the hero's present stats. The damage rate and the
  // missile skills it was built with aren't passed anew.
  auto stats = StatsFor(*this, attackType, category);
  damageParameter->UpdateStatus(stats.Attack, stats.Critical, stats.CriticalDamageRate, stats.SuperCritical);
  damageParameter->SetMonsterDamageBonus(_dataHero->DamageBonus().Copy());
}

void GoCharacterHero::SendKill(const Subject<Handle<GoCharacterBase>>& cause, Handle<GoCharacterBase> victim) {
  // Listeners to the particular cause hear of the kill before the general ones do.
  cause.Send(victim);
  _subjectKill.Send(victim);
}

Ref<MissileShooter> GoCharacterHero::GetActiveMissileShooter(int32_t key) { return _meter->ActiveShooter(key); }

Ref<MissileShooter> GoCharacterHero::GetShooterForHeroSkill(const Ref<DataHeroSkill>& skill) {
  return _meter->PassiveShooter(*skill);
}

Ref<MissileShooter> GoCharacterHero::GetShooterForRandomAbility(int32_t randomAbilityGroupId) const {
  return _meter->FindShooter(randomAbilityGroupId);
}

List<Ref<MissileShooter>> GoCharacterHero::ActiveSkillShooters() const { return _meter->ActiveShooters(); }

void GoCharacterHero::AddCustomDamageCollect(int32_t randomAbilityGroupId, int64_t damage) {
  _meter->AddCustom(randomAbilityGroupId, damage);
}

int64_t GoCharacterHero::GetCustomDamageCollect(int32_t randomAbilityGroupId) const {
  return _meter->Custom(randomAbilityGroupId);
}

std::vector<GoCharacterHero::DamageMeterRow> GoCharacterHero::GetDamageMeterList() const { return _meter->Rows(); }

List<int64_t> GoCharacterHero::GetDamageMeterForLog() const {
  // Flattens the rows into one list: (1, 500) and (7, 80) become 1, 500, 7, 80.
  List<int64_t> numbers;
  for (auto [key, damage] : _meter->Rows()) numbers.AddRange({key, damage});
  return numbers;
}

void GoCharacterHero::ClearDamageMeter() { _meter->Clear(); }
void GoCharacterHero::CheckDps(bool enable) { _meter->CheckDps(enable); }
