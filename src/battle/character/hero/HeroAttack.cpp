/*
 * Fires a hero's shots in two ways and sets the pace of its motions. Animation events go through
 * OnMotionEvent to dash or normal shots, while StartAutoAttack runs a timer of its own, which
 * GoCharacterHero::Enter stops at a change of mode. Both end in the hero's Shoot methods, which
 * come back here for the missile skills. ApplyAttackSpeed scales the motions so that their average
 * length fits the attack speed.
 */
#include "battle/character/hero/HeroAttack.h"

#include "battle/character/CharacterAnimation.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/hero/HeroDamageMeter.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleTime.h"
#include "battle/skill/HeroSkillManager.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/attack/DataMissileSkill.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/equip/DataEquipWeapon.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "master/attack/MissilePropertyMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/SkillEnums.h"

namespace {
constexpr int32_t MostAttackMotions = 10, SlowestAttackSpeed = 10;
}

HeroAttack::HeroAttack(Handle<GoCharacterHero> hero) : _hero(std::move(hero)) {}
// Defaulted here, where the missile classes held by the lists are complete; the header only
// declares them.
HeroAttack::~HeroAttack() = default;

void HeroAttack::StartAutoAttack() {
  // A second start replaces the first, so two timers don't fire side by side.
  StopAutoAttack();
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::AutoAttackSystem) == 0) return;
  float factor =
      DataCharacterExtension::ConvertIntToRate(GlobalConfigMaster::GetInt(E_GlobalConfig::AutoAttackSystemFactor));
  _disposeAutoAttack = EveryFrame().Subscribe(_hero.get(), [this, factor, timer = 0.0f]() mutable {
    timer += BattleTime::GetDeltaTime(_hero->MyTeam());
    // The interval in seconds is 100 / (factor * speed): at factor 1 and speed 150 it is about
    // 0.67. The speed is read each frame, so a change counts at once; at speed 0 the interval is
    // infinite and nothing fires.
    if (timer <= 100 / (factor * float(_hero->StatusHero()->AtkSpeed()))) return;
    // Set back before the target is checked, so a hero without one waits a whole interval before
    // it searches again.
    timer = 0;
    if (!_hero->LiveTarget()) return;
    Vec3 position = _hero->GetNode().Position() + BattleManager::DefalutShootPosUp;
    _hero->ShootWeaponMissile(_hero->GetSkill(1), position, nullptr, nullptr, 1, true);
  });
}

void HeroAttack::RegistAnimationEvent() {
  _disposeShoot = _hero->Animation()->OnEvent().Subscribe(
      _hero.get(), [this](const AnimationEvent& event, Handle<Node> bone) { OnMotionEvent(event, bone); });
}

void HeroAttack::OnMotionEvent(const AnimationEvent& event, Handle<Node> bone) {
  using Kind = GoCharacterHero::AnimationEventAttackType;
  auto battle = BattleManager::Instance();
  if (!battle || battle->Phase() >= BattlePhase::Moving || _hero->IsStun()) return;
  Vec3 position = bone ? bone->Position() : _hero->GetNode().Position() + BattleManager::DefalutShootPosUp;
  // The ones digit holds the motion, the rest the kind: 23 is kind 2, motion 3.
  auto kind = Kind(event.Int / 10);
  if (kind == Kind::DashAttack) {
    // A dash shot counts as a skill: it takes the critical values of skills and the attack of the
    // dash category, and uses the shooter kept under DashKey.
    _hero->ShootSkillMissile(HeroDamageMeter::DashKey, E_ActiveSkillCategory::DashSkill,
                             _hero->_dataHero->WeaponDashMissileScript(), position, bone, 1, E_HeroAttackType::Skill);
    _hero->_subjectShootDash.Send();
  } else if (kind == Kind::NormalAttack && !_hero->IsDash()) {
    FireNormalAttack(event.Int % 10, position, bone);
  }
}

void HeroAttack::FireNormalAttack(int32_t index, Vec3 position, Handle<Node> bone) {
  // Sent before the shots, so a missile that a listener injects now still goes with this attack.
  // The enemy is null where there is no target or it isn't a GoCharacterEnemy.
  _hero->_subjectNormalAttackStart.Send(dynamic_cast<GoCharacterEnemy*>(_hero->Target().get()), position, index);
  for (auto& injected : _injectionMissilies) _hero->ShootWeaponMissile(injected, position, bone, nullptr, 1, false);
  _hero->ShootWeaponMissile(_hero->GetSkill(index), position, bone, nullptr, 1, false);
  _hero->_subjectNormalAttackEnd.Send();
  // Injected missiles are good for one attack and are used up even if the shots were dropped
  // because the hero ran.
  _injectionMissilies.Clear();
}

void HeroAttack::Inject(Ref<DataMissileScript> script) { _injectionMissilies.Add(std::move(script)); }

const List<Ref<DataMissileSkill>>& HeroAttack::MissileSkillsFor(E_HeroAttackType attackType) {
  auto& all = _hero->HeroSkillManager()->GetMissileSkills();
  if (attackType != E_HeroAttackType::Skill || all.empty()) return all;
  // The filter runs again only where the hero's list differs from the one it was last made from,
  // not for every shot.
  if (_filteredFrom != all) {
    _filteredFrom = all;
    _forActiveSkills = all.Where([](auto& skill) { return skill->Master()->IsApplyActiveSkill == 1; });
  }
  return _forActiveSkills;
}

void HeroAttack::KeepPace() {
  if (const int32_t speed = _hero->StatusHero()->AtkSpeed(); speed != _attackSpeed) ApplyAttackSpeed(speed);
}

void HeroAttack::ApplyAttackSpeed(int32_t speed) {
  _attackSpeed = speed;
  auto animation = _hero->Animation();
  if (!animation || !animation->GetAnimator() || !animation->GetAnimator()->Controller()) return;
  ApplySkillMotionSpeeds();

  int32_t motions = 0;
  float totalLength = 0;
  // Counts Attack1, Attack2 and so on up to the first gap, ten at most.
  while (motions < MostAttackMotions) {
    auto clip = animation->GetAnimation(Format("Attack{0}", motions + 1), true);
    if (!clip) break;
    totalLength += clip->Length();
    ++motions;
  }
  if (motions == 0) return;
  // Clips of 0.8 and 1.2 seconds average 1; at speed 200 the period is 0.5, so they play at rate
  // 2. Speed 0 is taken as 10, a period of 10 seconds, which avoids a division by zero.
  float period = 100 / float(speed == 0 ? SlowestAttackSpeed : speed);
  float rate = totalLength / float(motions) / period;
  // The charge shot speeds up the first motion alone: with 0.5, a rate of 2 becomes 3 there.
  animation->SetAttackSpeed(rate * (1 + _attackSpeedForChargeShot), 1);
  for (int32_t motion = 2; motion <= motions; ++motion) animation->SetAttackSpeed(rate, motion);
}

void HeroAttack::ApplySkillMotionSpeeds() {
  using enum CharacterAnimation::E_AnimationName;
  auto animation = _hero->Animation();
  // Fits a clip into its configured time: 1.5 seconds that have to pass in 1 play at 1.5.
  auto speedOf = [&](CharacterAnimation::E_AnimationName clip, E_GlobalConfig seconds) {
    return animation->GetAnimationLength(clip) / GlobalConfigMaster::GetFloat(seconds);
  };
  animation->SetFloat("BuffSpeed", speedOf(Buff, E_GlobalConfig::BuffAnimationTime));
  animation->SetFloat("SpellSpeed", speedOf(Spell, E_GlobalConfig::SpellAnimationTime));
  animation->SetFloat("SkillSpeed1", speedOf(DefaultAttack01, E_GlobalConfig::SkillAnimationTime));
  animation->SetFloat("SkillSpeed2", speedOf(DefaultAttack02, E_GlobalConfig::SkillAnimationTime));
  animation->SetFloat("SkillSpeed3", speedOf(DefaultAttack03, E_GlobalConfig::SkillAnimationTime));
  animation->SetFloat("SkillSpeed4", speedOf(DefaultAttack04, E_GlobalConfig::SkillAnimationTime));
  animation->SetDashAttackSpeed(speedOf(DashAttack, E_GlobalConfig::DashSkillAnimationTime));
}

void HeroAttack::SetChargeShotRate(float rate) {
  _attackSpeedForChargeShot = rate;
  // Applied directly, because KeepPace would see an unchanged speed and leave the new rate out.
  ApplyAttackSpeed(_hero->StatusHero()->AtkSpeed());
}
