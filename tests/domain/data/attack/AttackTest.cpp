/*
 * Checks how attack data is derived from its rows: knockback of missiles, merging of modifiers,
 * growth of timed effects, and the key that tells effects apart. The fixture adds one burn effect
 * with easy numbers and makes gear from rows outside the tables. Several tests change a row, a
 * switch or a link between two reads of the same object, so the order of their lines is part of
 * what they check.
 */
#include <gtest/gtest.h>

#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/attack/DataMissileScript.h"
#include "domain/data/attack/DataMissileSkill.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/attack/MissilePropertyMaster.h"
#include "master/attack/MissileScriptMaster.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/CharacterEnums.h"

namespace {
struct Attack : testing::Test {
  Player player;
  Ref<TimeEffectMaster> burn = AddRow<TimeEffectMaster>("TestBurn");

  Attack() {
    burn->id = 12;
    burn->SkillValue = 2500;
    burn->Time = 4;
    burn->AddSkillValueByLevel = 50;
    burn->AddTimeByLevel = 0.5f;
  }

  Ref<DataEquip> Piece(const char* type, int32_t level) {
    auto row = New<EquipMaster>();
    // This id comes back as the 34 at the end of the effect keys below.
    row->id = 34;
    row->EquipType = type;
    return New<DataEquip>(row, level, 1, 0, 0, 0);
  }
};

TEST_F(Attack, AScriptFiresWithTheKnockbackOfItsWeaponUnlessTheRowForcesOne) {
  auto arrow = AddRow<MissileMaster>("TestArrow");
  arrow->KnockbackRate = 500;
  for (auto missileId : {"TestArrow", "Nothing"}) {
    auto pattern = AddRow<MissileScriptMaster>();
    pattern->Key = "Volley";
    pattern->MissileId = missileId;
  }
  DataMissileScript script("Volley", 5);
  // The weapon's 5 at a rate of 500 thousandths is 2.5 and comes out as 2. The forced 300 takes
  // the place of the 5, and the rate still applies: 150. The script was built before that edit, so
  // it reads the row afresh.
  EXPECT_EQ(script.Scripts()[0]->DataMissile->Knockback(), 2);
  arrow->ForceKnockBack = 300;
  EXPECT_EQ(script.Scripts()[0]->DataMissile->Knockback(), 150);
  // A script line whose missile has no row keeps its place in the list, with no missile in it.
  EXPECT_FALSE(script.Scripts()[1]->DataMissile);
  EXPECT_FALSE(DataMissileScript("Unknown").IsValid());
}

TEST_F(Attack, ModifiersMergeByLevelByValueOrNotAtAll) {
  struct Row {
    const char* type;
    bool isMerged;
    int32_t level, value;
  };
  // The first two add up levels, 1 + 2 = 3, and keep the value; AddSpeed adds up values, 100 + 100
  // = 200, and keeps the level. The last two refuse and stay as they were.
  for (auto row : {Row{"MissileAddForward", true, 3, 100},
                   {"Penetrait", true, 3, 100},
                   {"AddSpeed", true, 1, 200},
                   {"MissileAddStrafe", false, 1, 100},
                   {"Explosion", false, 1, 100}}) {
    SCOPED_TRACE(row.type);
    auto property = New<MissilePropertyMaster>();
    property->SkillType = row.type;
    property->SkillValue = 100;
    auto source = New<DataMissileSkill>(property, 1, 0);
    auto skill = source->Copy();
    EXPECT_EQ(skill->Merge(New<DataMissileSkill>(property, 2, 0)), row.isMerged);
    EXPECT_EQ(std::pair(skill->Level(), skill->SkillValue()), std::pair(row.level, row.value));
    // Merging works on the copy; the source must not change with it.
    EXPECT_EQ(std::pair(source->Level(), source->SkillValue()), std::pair(1, 100));
  }
}

TEST_F(Attack, EffectsGrowFromTheSecondLevel) {
  struct Row {
    const char* param;
    int32_t level, value;
    float time;
  };
  // Level 4 adds three steps: 2500 + 3 * 50 = 2650 and 4 + 3 * 0.5 = 5.5 seconds. Level 0 counts
  // like level 1. ConvertSkillToTime reads the value as milliseconds, so 2500 lasts 2.5 seconds.
  for (auto row : {Row{"", 0, 2500, 4}, {"", 1, 2500, 4}, {"", 4, 2650, 5.5f}, {"ConvertSkillToTime", 1, 2500, 2.5f}}) {
    burn->SkillTypeParam = row.param;
    DataTimeEffect effect(burn, row.level, nullptr, 0);
    EXPECT_EQ(effect.SkillValue(), row.value);
    EXPECT_FLOAT_EQ(effect.Time(), row.time);
  }
}

TEST_F(Attack, TheEffectOfARuneIsItsValueTimesItsLevel) {
  SetConfig("RuneHeroSkillSystem", 1);
  auto row = New<HeroSkillMaster>();
  row->SkillId = "TestBurn";
  auto skillOf = [&](const char* type) { return New<DataHeroSkill>(row, Piece(type, 3), false, 0, 0); };
  // The rune's level 3 multiplies the 2500, while a ring of the same level leaves it alone.
  EXPECT_EQ(DataTimeEffect::TryCreate(skillOf("Rune"))->SkillValue(), 7500);
  EXPECT_EQ(DataTimeEffect::TryCreate(skillOf("Ring"))->SkillValue(), 2500);
  EXPECT_FALSE(DataTimeEffect::TryCreate(skillOf("Ring"), "Unknown"));
}

TEST_F(Attack, TheKeyOfAnEffectTellsItsSource) {
  DataTimeEffect effect(burn, 1, nullptr, 0);
  EXPECT_EQ(effect.GetKey(), "DataTimeEffect12");
  effect.SetMainSkillId(5);
  EXPECT_EQ(effect.GetKey(), "DataMainSkill5:12");

  auto abilityRow = New<EquipSkillMaster>();
  abilityRow->id = 417;
  auto pick = New<DataCharacterAbility>(abilityRow, 0, 1, 0, 0, 1);
  pick->SetRandomAbility(true);
  effect.SetLinkAbility(pick);
  // The last pick's id 417 is reduced to the first of its family, 400, so its levels share a key.
  EXPECT_EQ(effect.GetKey(), "DataHeroSkill400");

  effect.SetLinkEquip(Piece("Ring", 1));  // gone again at once
  // The over skill and its index are set before the switch is tried both ways. The key is put
  // together on each call, which is why the same effect gains "Over1" once the switch is on.
  effect.SetIsOverSkill(true);
  effect.SetSkillIndex(1);
  SetConfig("OverSkillBugfix", 0);
  EXPECT_EQ(effect.GetKey(), "DataTimeEffect12:34");
  SetConfig("OverSkillBugfix", 1);
  EXPECT_EQ(effect.GetKey(), "DataTimeEffect12:34Over1");
}

TEST_F(Attack, TheApplierLeavesACustomValueAlone) {
  DataTimeEffect effect(burn, 1, nullptr, 0);
  effect.SetParent(40, E_Team::Player);
  EXPECT_EQ(effect.CustomValueByExternal(), 40);
  // Until now the value came from SetParent. Once set by hand it stays at 7, while the team still
  // follows the new parent.
  effect.SetCustomValue(7);
  effect.SetParent(90, E_Team::Enemy);
  EXPECT_EQ(effect.CustomValueByExternal(), 7);
  EXPECT_EQ(effect.MyTeam(), E_Team::Enemy);
}
}  // namespace
