/*
 * Checks values around a hero: how stats are written, what companions take from their owner, which
 * hits a reduction covers, and how bonuses against monsters grow and are removed. Rows are built
 * in place with round numbers, mostly in thousandths, so the expected results can be worked out by
 * hand. The caps and rates come from the config and have to be set before the values are read.
 */
#include <gmock/gmock.h>

#include "domain/HeroRows.h"
#include "domain/data/character/CharacterStatusEntity.h"
#include "domain/data/character/DataDamageReduce.h"
#include "domain/data/character/DataMonsterDamageBonus.h"
#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "master/attack/DamageReduceMaster.h"
#include "master/attack/MonsterDamageBonusMaster.h"
#include "master/define/AttackEnums.h"
#include "master/define/CharacterEnums.h"

namespace {
struct CharacterValues : testing::Test, Player, HeroRows {};
}  // namespace

TEST_F(CharacterValues, StatsAtTheirLimitShowItInOrange) {
  SetConfig("LimitCritical", 800);
  // This cap is a fraction while the stat counts thousandths, so it takes hold at 700.
  SetConfig("LimitDamageReduce", 0.7f);
  SetConfig("LimitAttackSpeed", 1200);
  SetText("AttackSpeedPerSec", "{0}/s");
  using enum E_CharacterStatus;
  // A stat turns orange when it reaches its cap, not only beyond it, and shows the cap instead of
  // the surplus: 950 reads 70.0%. Attack speed is in hundredths, so 125 is 1.25. Critical damage
  // adds the normal 100% to its 50%.
  for (auto [type, value, text] : {std::tuple{Critical, 799, "79.9%"},
                                   {Critical, 800, "<color=orange>80.0%</color>"},
                                   {DamageReduce, 699, "69.9%"},
                                   {DamageReduce, 700, "<color=orange>70.0%</color>"},
                                   {DamageReduce, 950, "<color=orange>70.0%</color>"},
                                   {AttackSpeed, 125, "1.25/s"},
                                   {AttackSpeed, 1300, "<color=orange>12/s</color>"},
                                   {CriticalDamage, 500, "150.0%"},
                                   {PropertyFire, 25, "2.5%"},
                                   {RecoveryMana, 1234, "1,234"}}) {
    EXPECT_EQ(CharacterStatusEntity(type, value).GetString(), text);
  }
  // A 64-bit value is written as a plain grouped number, even for a stat that otherwise shows
  // percent and has a cap.
  EXPECT_EQ(CharacterStatusEntity(Critical, int64_t(5'000'000'000)).GetString(), "5,000,000,000");

  auto withoutMana = HeroRows::Hero();
  auto recovery = CharacterStatusEntityExtension::GetStatusEntity(withoutMana, RecoveryMana);
  // Once a hero is set, mana recovery is told in percent instead of as the plain 1,234 above.
  recovery->SetHero(withoutMana);
  EXPECT_EQ(recovery->GetString(), "0.0%");
}

TEST_F(CharacterValues, CompanionsTakeSharesOfTheirOwnerUntilTheyAreUnlinked) {
  SetConfig("PetMaxForLevelDesign", 10);
  SetConfig("RecoveryHpRateSupporter", 5);
  auto pet = New<DataCharacterPet>(
      Json::Read<Ref<PetMaster>>(
          R"({"AttackMin": 300, "AttackMax": 1200, "AttackSpeedMin": 500, "AttackSpeedMax": 500})"),
      4);
  // Level 4 of 10 is a third of the way: 300 + 900 * 3 / 9 = 600.
  EXPECT_EQ(pet->Atk(), 600);
  pet->SetAttackFactor(1.5f);
  pet->SetMaster(10'000, 150);
  // Linked, the 600 is a share in thousandths of the owner's 10,000 and gives 6000; the speed is
  // 500 thousandths of 150, which is 75. The factor of 1.5 does not enter here.
  EXPECT_EQ(std::pair(pet->Atk(), pet->AtkSpeed()), std::pair(int64_t(6000), 75));
  pet->ApplyLevel(14);
  // Growth goes on past the design level of 10: 300 + 900 * 13 / 9 = 1600, again as a share of
  // 10,000.
  EXPECT_EQ(pet->Atk(), 16'000);
  // A fixed attack ends the link, so the speed falls back to the pet's own 500.
  pet->SetAttack(42);
  EXPECT_EQ(std::pair(pet->Atk(), pet->AtkSpeed()), std::pair(int64_t(42), 500));

  auto supporter = New<DataCharacterSupporter>(
      Json::Read<Ref<SupporterMaster>>(R"({"AttackMin": 400, "HpMin": 500, "RecoveryHpMin": 3})"), 1);
  supporter->SetAttackFactor(1.5f);
  supporter->SetMaster(1000, 20'000);
  // Here the factor does count: 400 thousandths of 1000 times 1.5 is 600. Recovery adds 5
  // thousandths of the 10,000 hit points to its own 3, giving 53.
  EXPECT_EQ(std::tuple(supporter->Atk(), supporter->Hp(), supporter->RecoveryHp()), std::tuple(600, 10'000, 53));
}

TEST_F(CharacterValues, AReductionCoversItsKindsOfHits) {
  using enum E_DamageType;
  // Some kinds reach further than their names: Missile covers plain DotDamage but not poison, and
  // WeaponAxe covers a bow. Move looks at the movement and not at the hit, and an unknown kind
  // covers the hit too.
  for (auto [kind, hit, isMoving, covers] : {std::tuple{"Missile", DotDamage, false, true},
                                             {"Missile", DotDamage_Poison, false, false},
                                             {"Missile", SkillSpecial, false, true},
                                             {"DotDamageAll", DotDamage_Lightning, false, true},
                                             {"DotDamageAll", BodyAttack, false, false},
                                             {"WeaponAxe", WeaponBow, false, true},
                                             {"Move", Missile, false, false},
                                             {"Move", Trap, true, true},
                                             {"Misspelt", Boss, false, true}}) {
    auto row = New<DamageReduceMaster>();
    row->SkillType = kind;
    DataDamageReduce reduction(row, 0, 1, 1);
    EXPECT_EQ(reduction.IsActive(std::array{hit}, isMoving), covers) << kind << " " << ToText(hit);
    // Without a damage type there is nothing to cover, not even for an unknown kind or for Move
    // while moving.
    EXPECT_FALSE(reduction.IsActive(std::span<const E_DamageType>(), isMoving));
  }
}

TEST_F(CharacterValues, BonusesAgainstMonstersFitTheirTargetsAndGoByKey) {
  auto row = Json::Read<Ref<MonsterDamageBonusMaster>>(R"({"MonsterGrade": "Boss", "SkillValue": 50,
    "AddSkillByLevel": 5, "AddSkillByAwaken": 100, "MonsterType2": "Undead", "MonsterType3": "Misspelt"})");
  auto keyed = New<DataMonsterDamageBonus>(row, 4, 0, 2, "skill"),
       keyless = New<DataMonsterDamageBonus>(row, 0, 0, 0, "");
  // Growth starts at the second level and the second awakening: 50 + 3 * 5 + 1 * 100 = 165. Zeros
  // for both take nothing away and leave 50.
  EXPECT_EQ(std::pair(keyed->SkillValue(), keyless->SkillValue()), std::pair(165, 50));
  EXPECT_TRUE(keyed->IsMonsterGrade(E_EnemyGrade::Boss));
  EXPECT_FALSE(keyed->IsMonsterGrade(E_EnemyGrade::Normal) || keyed->IsMonsterGrade(E_EnemyGrade::All));
  // A type that cannot be read is left out of the list and does not spoil the one beside it.
  EXPECT_THAT(keyed->MonsterTypes().Items(), testing::ElementsAre(E_MonsterType::Undead));

  auto hero = HeroRows::Hero();
  // The keyed bonus is applied twice, yet one removal leaves none of it. Removal goes by key, so
  // the bonus with an empty key cannot be taken off and is what remains.
  for (const auto& bonus : {keyed, keyless, keyed}) hero->ApplyMonsterDamageBonus(bonus);
  hero->RemoveMonsterDamageBonus(keyless);
  hero->RemoveMonsterDamageBonus(keyed);
  EXPECT_THAT(hero->DamageBonus().Items(), testing::ElementsAre(keyless));
}
