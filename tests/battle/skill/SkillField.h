/*
 * Sets up a battle in which tests can give one hero passive skills, hurt it and read what the
 * skills did to it. Skills come in either by ability id through the hero's data or as made-up rows
 * through the skill manager. StatsOf turns a status into a map of named numbers, which tests
 * compare between runs. ExpectNothingStays closes a trial: it takes the skills off and holds the
 * hero's status against one newly built from the same data.
 */
#pragma once
#include <map>

#include "battle/character/GoCharacterBase.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/character/status/DamageParameter.h"
#include "battle/skill/HeroSkillApplyHandler.h"
#include "battle/skill/HeroSkillManager.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/StillField.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/character/DataMonsterDamageBonus.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/data/skill/SkillPropertyId.h"
#include "master/define/AttackEnums.h"
#include "master/hero/HeroSkillMaster.h"

/// A still hero who can be hurt and has no passive skill but those that the test gives it.
class SkillField : public StillField {
public:
  using Stats = std::map<std::string, double>;

  explicit SkillField(Options options = {.waves = false}) : StillField(std::move(options)) {
    Hero()->SetInvincibilityMode(false);
    Skills().Reset();
  }

  HeroSkillManager& Skills() const { return *Hero()->HeroSkillManager(); }
  CharacterStatusHero& Status() const { return *Hero()->StatusHero(); }

  void Pick(int32_t ability) { Hero()->DataHero()->AddSelectRandomAbility(DataCharacterAbility::Create(ability)); }
  /// A skill of a row that the tables don't have.
  Ref<DataHeroSkill> Give(const std::string& type, const std::function<void(HeroSkillMaster&)>& fill) {
    auto row = New<HeroSkillMaster>();
    // The counter rises before use, so the rows are Own1, Own2 and so on, and two skills given in
    // one battle never share an id.
    row->HeroSkillId = "Own" + std::to_string(++_given);
    row->SkillType = type;
    // Runs before the skill is built on the row, and after the id and type are set, so a test may
    // replace these too.
    fill(*row);
    auto skill = New<DataHeroSkill>(row, 1, 0);
    Skills().AddSkillByEquip(skill);
    return skill;
  }

  /// One that stands this far from the hero and bears any number of hits.
  Handle<GoCharacterEnemy> Post(Vec3 offset, int32_t level = 1) {
    auto dummy =
        Dummy(Battle().DataWorld()->DataStageBattle()->GetMonster("Goblin", level), Hero()->Position() + offset);
    dummy->Reinforce(1, 100000);
    return dummy;
  }
  void Hurt(int64_t damage) { Hero()->DamageByManual(New<DamageParameter>(E_DamageType::Missile, damage, nullptr)); }

  /// All that passive skills change of a status.
  Stats StatsOf(const CharacterStatusHero& status) const {
    // Read from the status passed in, so the same list serves the hero's own status and a fresh
    // one.
    Stats stats{{"attack", status.Atk()},
                {"skill attack", status.AtkSkill()},
                {"dash attack", status.AtkDash()},
                {"weapon attack", status.AtkWeaponBonusRate()},
                {"attack speed", status.AtkSpeed()},
                {"critical", status.Critical()},
                {"skill critical", status.CriticalSkill()},
                {"super critical", status.SuperCritical()},
                {"critical damage", status.CriticalDamageRate()},
                {"skill critical damage", status.CriticalSkillDamageRate()},
                {"recovery", status.RecoveryHp()},
                {"mana recovery", status.RecoveryMana()},
                {"most mana", status.MaxMana()},
                {"reduction", status.DamageReduceRate()},
                {"evasion", status.Evasion()},
                {"speed", status.MoveSpeed()},
                {"dash time", status.DashCoomTime()},
                {"family power", status.GetRandomSkillPowerUp(10600)}};
    // Sums over four properties: one that rises by 50 lifts the sum by 50, whichever it is.
    for (auto name : {"Fire", "Ice", "AutoCast", "Trigger"}) {
      stats["power"] += status.GetSkillPropertyUp(SkillPropertyId(name));
      stats["same power"] += status.GetSamePropertyUp(SkillPropertyId(name));
      stats["haste"] += status.GetSkillPropertyCooltimeReduce(SkillPropertyId(name));
    }
    // A hero without active skills gets neither of these two entries.
    for (auto& skill : Hero()->DataHero()->ActiveSkills()) {
      stats["mana cost"] += status.GetMana(skill);
      stats["cool-down"] += status.GetCooltime(skill);
    }
    return stats;
  }

  /// Takes all skills away, and compares the hero with one who never had any.
  void ExpectNothingStays() {
    // Auto skills and control stop first, so that no new cast begins while the last one ends.
    Battle().ActiveSkills()->StopAutoSkill();
    Hero()->ControlOff();
    Play(0.5);  // for a cast to end
    Skills().Reset();
    Hero()->TimeEffect()->Clear();
    for (auto& skill : Hero()->DataHero()->ActiveSkills()) Status().ClearBlessSkill(skill);
    // Built on the same hero data, so a change left in that data could show in both statuses and
    // cancel out. The damage bonuses are therefore looked at on their own below.
    auto fresh = New<CharacterStatusHero>();
    fresh->Init(Hero()->DataHero(), Hero());
    fresh->Dispose();
    Stats expected = StatsOf(*fresh);
    for (auto& [name, value] : StatsOf(Status())) EXPECT_NEAR(value, expected[name], 0.001) << name;
    for (auto& bonus : Hero()->DataHero()->DamageBonus()) EXPECT_EQ(bonus->Key(), "") << "of a skill that has gone";
    EXPECT_EQ(Hero()->GetDamageReduce({E_DamageType::Boss}), 0);
  }

private:
  int32_t _given = 0;
};
