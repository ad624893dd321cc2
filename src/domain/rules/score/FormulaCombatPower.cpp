/*
 * Works out combat power from a hero's stats, cards and active skills. The stats, the attack cards
 * and the active skills each give a whole number; their sum is raised by a bonus for card grades
 * and awakenings and then scaled once more. The weights come from the global config, and the power
 * of a passive skill from the `ISkillPower` port. Parts are rounded before they are added, so
 * merging two roundings or reordering float factors can shift the result.
 */
#include <algorithm>

#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/ports/ISkillPower.h"
#include "domain/rules/score/Formula.h"
#include "engine/core/Errors.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/SkillEnums.h"

namespace {
// Multiplies in single precision from left to right, damage by power and then by chance. Another
// grouping may round differently.
int64_t CriticalPower(int64_t power, int32_t chance, int32_t damage) {
  return RoundEven64(DataCharacterExtension::ConvertIntToRate(damage) * float(power) *
                     DataCharacterExtension::ConvertIntToRate(chance));
}

int64_t PowerOfStats(const DataCharacterHero& hero) {
  using Key = E_GlobalConfig;
  // Speed is in hundredths: speed 150 and attack 200 give 1.5 * 200 = 300. The cast comes before
  // the division, since whole numbers would cut 1.5 down to 1.
  float attackPerSecond = float(hero.AtkSpeed()) / 100 * float(hero.Atk());
  int64_t attack = RoundEven64(GlobalConfigMaster::GetFloat(Key::BattleRateStatusAtk) * attackPerSecond);
  int64_t skill = RoundEven64(GlobalConfigMaster::GetFloat(Key::BattleRateStatusAtkSkill) * float(hero.AtkSkill()));
  int64_t hp = RoundEven64(GlobalConfigMaster::GetFloat(Key::BattleRateStatusHp) * float(hero.Hp()));
  int64_t recovery =
      RoundEven64(GlobalConfigMaster::GetFloat(Key::BattleRateStatusRecoverHp) * float(hero.RecoveryHp()));
  // With a recovery of 20 and 100 mana this is (20 * 5 + 100) / 200 = 1, and the mana then counts
  // as half of attack and skill power, times its weight.
  float manaSupply = (hero.RecoveryMana() * 5 + float(hero.Mana())) / 200;
  int64_t mana = RoundEven64(GlobalConfigMaster::GetFloat(Key::BattleRateStatusMana) *
                             (float(attack + skill) * 0.5f * manaSupply));

  // Critical hits, damage reduction and evasion build on the weighted, rounded parts above, not on
  // the raw stats.
  return attack + skill + hp + recovery + mana + CriticalPower(attack, hero.Critical(), hero.CriticalDamage()) +
         CriticalPower(skill, hero.CriticalSkill(), hero.CriticalDamageSkill()) + PerMille(hero.DamageReduce(), hp) +
         PerMille(hero.Evasion(), hp);
}

int64_t PowerOfPassiveSkills(const Ref<DataCharacterHero>& hero) {
  int64_t power = 0;
  for (const auto& card : hero->DataMainSkills()) {
    const auto& ability = card->Ability();
    // Active skills are counted in `PowerOfActiveSkills`, so only attack cards with an ability add
    // here.
    if (card->SlotType() != E_MainSkillSlot::Attack || !ability) continue;
    const auto skill = DataHeroSkill::Of(ability, ability->DataEquip());
    if (skill) Guard([&] { power += ISkillPower::Current().GetBattleRate(skill, hero); });
  }
  return power;
}

/// Each counts by the share of a minute's casts that the hero has the mana for, also beyond all of them.
int64_t PowerOfActiveSkills(const Ref<DataCharacterHero>& hero) {
  // The mana for a minute of all skills must be known before any is weighted. One cast every 10
  // seconds for 30 mana needs 6 * 30 = 180; a recovery of 5 and 60 mana supply 360, so the share
  // is 2.
  int32_t demand = 0;
  for (const auto& skill : hero->ActiveSkills()) demand += RoundEven(60 / skill->SecondsBetweenCasts()) * skill->Mana();
  // Without demand the share is 0, which avoids a division by zero and leaves the active skills
  // worth nothing.
  float share = demand < 1 ? 0 : (hero->RecoveryMana() * 60 + float(hero->Mana())) / float(demand);

  int64_t power = 0;
  for (const auto& skill : hero->ActiveSkills()) {
    skill->SetLinkHero(hero);
    power += RoundEven64(share * float(skill->GetBattleRate()));
  }
  return power;
}

float BonusRateOfCards(const DataCharacterHero& hero) {
  float perGrade = GlobalConfigMaster::GetFloat(E_GlobalConfig::BattleRateSkillGrade);
  float perAwakening = GlobalConfigMaster::GetFloat(E_GlobalConfig::BattleRateSkillAwake);
  float ofGrades = 0, ofAwakenings = 0;
  for (const auto& card : hero.DataMainSkills()) {
    // Grade 1 is the start and earns nothing, grade 4 earns three steps; the `max` keeps a grade
    // of 0 from costing power. Awakenings count from the first level.
    ofGrades += perGrade * float(std::max(0, card->Grade() - 1));
    ofAwakenings += perAwakening * float(card->AwakenLevel());
  }
  return ofGrades + ofAwakenings;
}
}  // namespace

int64_t Formula::GetBattleRate(const Ref<DataCharacterHero>& hero) const {
  int64_t total = PowerOfStats(*hero) + PowerOfPassiveSkills(hero) + PowerOfActiveSkills(hero);
  int64_t bonus = RoundEven64(BonusRateOfCards(*hero) * GlobalConfigMaster::GetFloat(E_GlobalConfig::BattleRateSkill) *
                              float(total));
  return RoundEven64(GlobalConfigMaster::GetFloat(E_GlobalConfig::BattleRateStatusResult) * float(total + bonus));
}

int64_t Formula::GetBattleRate(const List<Ref<DataCharacterHero>>& heroes) const {
  int64_t sum = 0;
  for (const auto& hero : heroes) sum += GetBattleRate(hero);
  // Whole division drops the fraction: 100 and 101 average to 100.
  return heroes.empty() ? 0 : sum / heroes.Count();
}

// Neither the card bonus, the mana share nor the final scale is applied, so this is not the amount
// by which the hero's total would grow.
int64_t Formula::GetBattleRate(const Ref<DataMainSkill>& mainSkill, const Ref<DataCharacterHero>& hero) const {
  auto row = mainSkill->Ability() ? HeroSkillMaster::Get(mainSkill->Ability()->SkillId()) : nullptr;
  if (!row) return 0;
  if (mainSkill->SlotType() == E_MainSkillSlot::Attack) {
    return ISkillPower::Current().GetBattleRate(New<DataHeroSkill>(row, mainSkill->Level(), 0), hero);
  }
  if (mainSkill->SlotType() != E_MainSkillSlot::ActiveSkill) return 0;
  auto skill = DataHeroActiveSkill::CreateGrantedBy(*row, mainSkill->Level());
  if (!skill) return 0;
  skill->SetLinkHero(hero);
  return skill->GetBattleRate();
}
