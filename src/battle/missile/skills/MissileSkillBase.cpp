/*
 * Binds a skill record to the missile that carries it and gives the default behaviour of two
 * hooks: an effect attached at shooting, and the record's timed effect, filled in from the
 * missile, put on the character at a confirmed hit.
 */
#include "battle/missile/skills/MissileSkillBase.h"

#include "battle/character/GoCharacterBase.h"
#include "battle/missile/GoMissileBase.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "domain/data/attack/DataTimeEffect.h"

void MissileSkillBase::Initialize(GoMissileBase& missile, Ref<DataMissileSkill> data) {
  _missile = &missile;
  _data = std::move(data);
}

// The limit is inclusive: with a limit of 1, inherit counts of 0 and 1 pass and 2 does not.
bool MissileSkillBase::IsSkillable() const { return _data->LimitInheritCount() >= _missile->InheritCount(); }

void MissileSkillBase::OnShootEvent(GoMissileBase& missile) {
  if (!Row().AttachEffect.empty()) missile.AttachEffectAsync(Row().AttachEffect).Forget();
}

void MissileSkillBase::OnHitConfirmEvent(GoCharacterBase& character, int64_t) { ApplyTimeEffect(character); }

void MissileSkillBase::ApplyTimeEffect(GoCharacterBase& character) const {
  const Ref<DataTimeEffect>& effect = _data->TimeEffect();
  if (!effect) return;
  effect->SetCustomValue(_missile->DamageParam()->Attack());
  effect->SetTeam(_missile->MyTeam());
  effect->SetShooter(_missile->MissileShooter());
  // The effect is the record's own object, filled in anew for each hit, so conditions from an
  // earlier hit must be emptied when this missile has none.
  if (auto& conditions = _missile->ConditionProperties()) {
    effect->SetConditionPropertyForCC(conditions.Where([](auto& condition) { return condition->IsCC(); }));
  } else if (!effect->ConditionPropertiesByExternal().empty()) {
    effect->SetConditionPropertyForCC({});
  }
  character.ApplyTimeEffect(effect);
}

Task<Handle<Node>> MissileSkillBase::CreateEffect(std::string assetname, Vec3 position) {
  return BattleManager::Instance()->Util()->CreateEffectAsync(std::move(assetname), position, 0);
}
