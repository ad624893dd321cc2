/*
 * Raises one stat of the hero by a number of stacks, with an icon to match. The skill's id names
 * the stat; kinds add, set or remove stacks, and each way goes through SetStacks, which swaps the
 * old raise for the new. Clear drops the raise and the icon.
 */
#include "battle/skill/HeroSkillApplyStatusUpBase.h"

#include "master/define/CharacterEnums.h"
#include "master/define/SkillEnums.h"

void HeroSkillApplyStatusUpBase::Initialize(Handle<GoCharacterHero> hero, Ref<DataHeroSkill> skill,
                                            Ref<DataCharacterHero> dataHero) {
  HeroSkillApplyHandler::Initialize(hero, skill, dataHero);
  // An id that names no status falls back to Attack.
  _status = ParseEnum(skill->SkillId(), E_CharacterStatus::Attack);
}

void HeroSkillApplyStatusUpBase::ActiveSkill() {
  if (_currentCount >= _maxCount) return;
  SetStacks(_currentCount + 1);
  TheBattle().TimeEffectView()->Add(_hero, Data());
  AddActiveCount();
}

void HeroSkillApplyStatusUpBase::ActiveSkill(int32_t count) {
  if (count == 0) return;
  // The count is a new total, not an addition: going from 2 stacks with a count of 4 gives 4.
  SetStacks(_currentCount < _maxCount ? count : _maxCount);
  TheBattle().TimeEffectView()->Set(_hero, Data(), _currentCount);
  _currentActiveCount = _currentCount;
}

void HeroSkillApplyStatusUpBase::DeActiveSkill() {
  if (_currentCount < 1) return;
  SetStacks(_currentCount - 1);
  TheBattle().TimeEffectView()->Remove(_hero, Data());
  // Gives the firing back, so a limit counts the stacks held now.
  --_currentActiveCount;
}

void HeroSkillApplyStatusUpBase::Clear() {
  if (_hero) SetStacks(0);
  // A league opponent's skill has the same key as the player's own.
  if (!_hero || _hero->MyTeam() == E_Team::Player) TheBattle().TimeEffectView()->RemoveAll(Data());
}

void HeroSkillApplyStatusUpBase::SetStacks(int32_t count) {
  // Takes back the remembered amount, not a recomputed one, since the base stat may have changed.
  // With base attack 1000 and a value of 50, going from 2 to 3 stacks removes 100 and adds 150.
  Raise(-_currentStatus);
  _currentCount = count;
  _currentStatus = RaiseFor(count);
  Raise(_currentStatus);
}

float HeroSkillApplyStatusUpBase::RaiseFor(int32_t count) const {
  auto share = [&](auto base) { return ValueRate() * float(base) * float(count); };
  switch (_status) {
    using enum E_CharacterStatus;
    case Attack: return share(Status().BaseAtk());
    case AttackSpeed: return share(Status().BaseAtkSpeed());
    // There is no base to take a share of, so a value of 200 adds 0.2 a stack.
    case CriticalDamage: return share(1);
    case MoveSpeed: return share(Status().BaseMoveSpeed());
    case SkillDamage: return share(Status().BaseAtkSkill());
    case Mana: return share(Status().BaseMana());
    case RecoveryMana: return share(1);  // whole points would be a fifth of it at once
    // Other stats take the value as plain points: 30 at two stacks is 60.
    default: return float(Value() * count);
  }
}

void HeroSkillApplyStatusUpBase::Raise(float amount) {
  if (amount == 0) return;
  // Rounded once for the whole raise, not per stack. Stats that take fractions get the unrounded
  // amount.
  const int64_t points = RoundEven64(amount);
  const int32_t whole = ToInt32(double(points));
  switch (_status) {
    using enum E_CharacterStatus;
    case Attack: return Status().ApplyAttackUp(E_HeroAttackType::Normal, points);
    case AttackSpeed: return Status().ApplyAttackSpeedUp(whole);
    case Critical: return Status().ApplyCriticalUp(whole);
    case CriticalDamage: return Status().ApplyCriticalDamageUp(amount);
    case MoveSpeed: return Status().ApplyMoveSpeedUp(amount);
    case SkillDamage: return Status().ApplyAttackUp(E_HeroAttackType::Skill, points);
    case Mana: return Status().ApplyMana(whole);
    case RecoveryMana: return Status().ApplyFinalRecoveryMana(amount);
    case AttackWeaponBonus: return Status().ApplyAttackWeaponUp(whole);
    default: return;
  }
}
