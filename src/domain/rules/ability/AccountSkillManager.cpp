/*
 * Folds account skills into sums, one flag and a list of abilities, which the getters then read.
 * Initialize resets before it adds, so loading the same subscriptions again through Renew doesn't
 * count them twice.
 */
#include "domain/rules/ability/AccountSkillManager.h"

#include "domain/data/shop/DataAccountSkill.h"
#include "domain/userdata/buff/UserMonthlyFeeUseCase.h"
#include "master/define/GrowthEnums.h"

void AccountSkillManager::Initialize(const List<Ref<DataAccountSkill>>& skills) {
  Reset();
  for (const auto& skill : skills) {
    if (skill) ApplySkill(*skill);
  }
}

void AccountSkillManager::Renew() { Initialize(New<UserMonthlyFeeUseCase>()->GetAccountSkills()); }

void AccountSkillManager::Reset() {
  _totals = {};
  _abilities = {};
}

void AccountSkillManager::ApplySkill(const DataAccountSkill& skill) {
  switch (skill.SkillType()) {
    case E_AccountSkill::Exp: _totals.Exp += skill.SkillValue(); break;
    case E_AccountSkill::Coin: _totals.Coin += skill.SkillValue(); break;
    case E_AccountSkill::Energy: _totals.Energy += skill.SkillValue(); break;
    case E_AccountSkill::AscendPoint: _totals.AscendPoint += skill.SkillValue(); break;
    case E_AccountSkill::PatrolFast: _totals.PatrolFast += skill.SkillValue(); break;
    case E_AccountSkill::PatrolBonus: _totals.PatrolBonus += skill.SkillValue(); break;
    // A flag, so one such skill is enough; its value isn't read.
    case E_AccountSkill::RemoveAds: _totals.RemoveAds = true; break;
    case E_AccountSkill::EquipSkill:
      // Abilities are collected, not summed, and a skill without one adds nothing, which keeps
      // nulls out of the list.
      if (skill.Ability()) _abilities.Add(skill.Ability());
      break;
  }
}
