/*
 * Checks how a hero's model grows, wears equipment, pets and runes, and survives a save. Most
 * tests change the model from player.Hero(), hand it to UserCharacterUseCase::Update and read it
 * again after a reload or through GetCopy, which builds a hero from the stored record. Level
 * follows from experience, and DataCharacter holds the resulting stats, so both must agree however
 * the hero came to its state. Others start from incomplete or outdated records and check what
 * loading or ReplaceLostHero makes of them.
 */
#include "base/App.h"
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/growth/DataUnionLevelTable.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/data/Json.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_UnionTable.h"
#include "master/define/EquipEnums.h"
#include "master/define/SkillEnums.h"
#include "master/growth/AscendUpgradeMaster.h"
#include "master/hero/HeroMaster.h"

namespace {

// Gives the total experience at which a hero reaches the level. Sum takes the number of steps
// before it, so level 3 asks for Sum(2).
uint32_t ExpForHeroLevel(int32_t level) { return App::LevelTable()->Get(E_UnionTable::CharacterLevel)->Sum(level - 1); }

// Generates a level 1 piece from the last table row of the type and adds it to the store first, so
// that the returned model has a uid of its own.
Ref<UserEquipModel> NewPieceOf(E_EquipType type) {
  auto equips = New<UserEquipUseCase>();
  int32_t id = EquipMaster::By<&EquipMaster::EquipType>(ToText(type)).Last()->id;
  return equips->GetModel(equips->Add(EquipGenerateSystem::Generate(0, id, 1)));
}

Ref<UserCharacterRandomAbility> PickOf(int32_t skillId, E_RandomAbilityTableType group) {
  auto pick = New<UserCharacterRandomAbility>();
  pick->Ability = New<UserEquipSkill>();
  pick->Ability->SkillId = skillId;
  pick->Group = int32_t(group);
  return pick;
}

// The tuple holds copies of the values, so a later change to the hero does not alter a result
// already taken.
auto StatsOfHero(const Ref<UserCharacterModel>& model) {
  auto& hero = *model->DataCharacter();
  return std::tuple(hero.Hp(), hero.Atk(), hero.AtkSkill(), hero.Critical(), hero.Abilities().Count());
}

}  // namespace

TEST(HeroModel, ExperienceGetsItsBonusAndSendsEachLevel) {
  Player player;
  ReplaceRows<AscendUpgradeMaster>(&AscendUpgradeMaster::id, R"([
      {"id": 1, "Type": "CharacterExp", "Param1": 250, "MaxLevel": 1}])");
  auto ascend = New<UserAscendUpgradeUseCase>();
  auto upgrade = ascend->GetModel(1);
  upgrade->Upgrade(1);
  ascend->Update(upgrade);

  auto hero = player.Hero();
  ASSERT_EQ(hero->DataCharacter()->Exp(), 250);  // statuses that were never bought add nothing
  std::vector<int32_t> levels, gains;
  hero->OnLevelUp().Subscribe(hero.get(), [&](int32_t level) { levels.push_back(level); });
  hero->OnUpdateExp().Subscribe(hero.get(), [&](int32_t exp) { gains.push_back(exp); });
  // The bonus of 250 adds a quarter: 2 becomes 2.5. No level is reached, hence false.
  EXPECT_FALSE(hero->AddExp(2));
  EXPECT_EQ(hero->Exp(), 2u);  // 2.5, to the even

  // With the bonus, 4/5 of the sum comes back to the whole. The division can cut off up to 0.8,
  // which is 1 after the bonus, and rounding up to 0.5 more; the 2 points already held cover both.
  int32_t toThird = int32_t(ExpForHeroLevel(3)) * 4 / 5;
  EXPECT_TRUE(hero->AddExp(toThird));
  hero->SetExp(hero->Exp() - toThird);
  EXPECT_THAT(levels, testing::ElementsAre(2, 3));
  // OnUpdateExp tells the amount that was passed to AddExp, before the bonus. Setting the
  // experience lower sends a negative amount, but no event for the levels lost.
  EXPECT_THAT(gains, testing::ElementsAre(2, toThird, -toThird));
  EXPECT_EQ(hero->DataCharacter()->Level(), 1);
}

TEST(HeroModel, LevelsStopAtTheCap) {
  Player player;
  auto hero = player.Hero();
  hero->AddExp(int32_t(ExpForHeroLevel(hero->MaxLevel() + 2)));
  EXPECT_EQ(hero->Level(), hero->MaxLevel());
  uint32_t exp = hero->Exp();
  // At the cap further experience is refused, so the number stays as it was.
  EXPECT_FALSE(hero->AddExp(100));
  EXPECT_EQ(hero->Exp(), exp);

  SetConfig("MaxGrowLevel", 2);
  for (int i = 0; i < 3; ++i) hero->GrowLevelUp();
  EXPECT_EQ(hero->GrowLevel(), 2);
}

/// One late kill can bring the experience of many levels, all of which the record keeps.
TEST(HeroModel, ARestartLeavesTheHeroAtItsCap) {
  Player player;
  auto hero = player.Hero();
  const int32_t cap = hero->MaxLevel();
  hero->AddExp(int32_t(ExpForHeroLevel(cap + 7)));
  const int64_t hp = hero->DataCharacter()->Hp();
  New<UserCharacterUseCase>()->Update(hero);
  player.Reload();
  // The stored experience alone would mean cap + 7. Loading has to apply the cap again, both to
  // the model and to the stats, or the hit points would differ after a restart.
  EXPECT_EQ(player.Hero()->Level(), cap);
  EXPECT_EQ(player.Hero()->DataCharacter()->Level(), cap);
  EXPECT_EQ(player.Hero()->DataCharacter()->Hp(), hp);
}

/// What a kill brings beyond the cap stays, and each level that is bought on top lets one more add to it.
TEST(HeroModel, ExperienceStaysAtTheMostThatItsRecordHolds) {
  Player player;
  auto hero = player.Hero();
  hero->SetExp(std::numeric_limits<uint32_t>::max() - 10);
  auto ascend = New<UserAscendUpgradeUseCase>();
  auto moreLevels =
      ascend->GetModel(AscendUpgradeMaster::By<&AscendUpgradeMaster::Type>("MaxLevelCharacter").First()->id);
  moreLevels->Upgrade(1);
  ascend->Update(moreLevels);
  // The hero in hand learns of the bought upgrade only through this call, and without a higher cap
  // AddExp would add nothing.
  hero->UpdateUpgrades(ascend->GetAll(), {}, {});

  // Ten points are left below the largest uint32_t. A plain sum would wrap round to 989 and throw
  // the hero back to a low level, so the experience has to stop at the limit.
  EXPECT_TRUE(hero->AddExp(1000));
  EXPECT_EQ(hero->Level(), hero->MaxLevel());
  New<UserCharacterUseCase>()->Update(hero);
  player.Reload();
  EXPECT_EQ(player.Hero()->Level(), hero->MaxLevel());
}

TEST(HeroModel, ARecordIsCompletedWhenItIsLoaded) {
  Player player;
  auto helmet = NewPieceOf(E_EquipType::Helmet);
  auto heroes = New<UserCharacterUseCase>();
  auto entity = New<UserCharacterEntity>();
  entity->HeroId = HeroMaster::GetList().Last()->id;
  // Level and experience disagree on purpose: the experience decides, and the 40 is ignored.
  entity->Level = 40, entity->Exp = ExpForHeroLevel(3);
  // No piece or pet has uid 404, and the lists are too short. Loading brings them to six and three
  // places, clears what cannot be found and puts the stored helmet into its empty slot.
  entity->Equips = {0, 404, 0};
  entity->Pets = {404};

  auto hero = heroes->GetModel(heroes->AddCharacter(entity));
  EXPECT_EQ(hero->Uid(), 2u);
  EXPECT_EQ(hero->Level(), 3);
  EXPECT_EQ(hero->Equips().Count(), 6);
  EXPECT_EQ(hero->GetEquip(E_EquipSlot::Helmet)->Uid(), helmet->Uid());
  EXPECT_THAT(hero->PetIds().Items(), testing::ElementsAre(0, 0, 0));
  EXPECT_EQ(hero->Runes().Count(), 2);
  EXPECT_EQ(heroes->GetModelWithGroupKey(entity->HeroId / 10)->Uid(), 2u);
}

/// As older saves hold them.
TEST(HeroModel, CopiesOfOneHeroShareTheirGrowthWhicheverIsPlayed) {
  for (uint32_t played : {1u, 2u, 3u}) {
    Player player;
    auto copies = App::Repository()->Character()->GetAll();
    const int32_t id = player.Hero()->HeroId();
    for (int32_t growLevel : {25, 2}) {
      auto copy = New<UserCharacterEntity>(*copies[0]);
      // The list grows with each round, so the copies get uids 2 and 3. The highest GrowLevel, 25,
      // sits on uid 2, which is played in only one of the three runs.
      copy->Uid = copies.Last()->Uid + 1;
      copy->GrowLevel = growLevel;
      copies.Add(copy);
    }
    App::Repository()->Character()->Set(copies);
    auto user = player.User();
    user->ChangeCharacter(played);
    player.Store(user);
    player.Reload();

    auto heroes = New<UserCharacterUseCase>();
    EXPECT_EQ(player.Hero()->Uid(), played);
    EXPECT_EQ(player.Hero()->GrowLevel(), 25);
    // Growth goes on from the highest copy, 25. Each step must show both on the model found by
    // hero id and on the hero being played, which may be different records.
    for (int32_t level : {26, 27}) {
      auto hero = heroes->GetModelByHeroId(id);
      hero->GrowLevelUp();
      heroes->Update(hero);
      EXPECT_EQ(heroes->GetModelByHeroId(id)->GrowLevel(), level);
      EXPECT_EQ(player.Hero()->GrowLevel(), level);
    }
    player.Reload();
    const int32_t abilities = heroes->GetAllCharacterAbilities().Count();
    for (auto& copy : App::Repository()->Character()->GetAll()) {
      EXPECT_EQ(copy->GrowLevel, 27) << copy->Uid;
      if (copy->Uid != played) App::Repository()->Character()->Remove(copy);
    }
    EXPECT_EQ(abilities, 1);
    EXPECT_EQ(heroes->GetAllCharacterAbilities().Count(), abilities) << "they help the others once";
  }
}

TEST(HeroModel, AnotherTakesThePlaceOfOneThatTheTablesLack) {
  Player player;
  auto stores = App::Repository();
  auto heroes = New<UserCharacterUseCase>();
  const uint32_t played = player.User()->CurrentCharacterUid();
  auto other = New<UserCharacterEntity>();
  other->HeroId = HeroMaster::GetList().Last()->id;
  other->GrowLevel = 2;
  heroes->AddCharacter(other);
  heroes->ReplaceLostHero();
  EXPECT_EQ(player.User()->CurrentCharacterUid(), played);

  // The record stays but its hero id has no table row, so no model can be built. The substitute
  // takes over the experience, level 7, and keeps its own GrowLevel of 2.
  auto lost = stores->Character()->Get(played);
  lost->HeroId = 987654;
  lost->Exp = ExpForHeroLevel(7);
  stores->Character()->Set(lost);
  EXPECT_FALSE(player.Hero());
  heroes->ReplaceLostHero();
  ASSERT_TRUE(player.Hero());
  EXPECT_EQ(player.Hero()->HeroId(), other->HeroId);
  EXPECT_EQ(player.Hero()->Level(), 7);
  EXPECT_EQ(player.Hero()->GrowLevel(), 2);
  EXPECT_TRUE(player.Hero()->GetEquip(E_EquipSlot::Weapon));
}

TEST(HeroModel, ASaveWithoutAHeroGetsTheFirstOfANewPlayer) {
  Player player;
  auto heroes = New<UserCharacterUseCase>();
  const int32_t first = player.Hero()->HeroId(), pieces = App::Repository()->Equip()->GetAll().Count();
  // The first round leaves the equipment in the store, so no second weapon may be made and the
  // count stays. The second empties it, and exactly one new piece appears.
  for (bool hasWeapon : {true, false}) {
    for (auto& hero : heroes->GetAllEntity()) App::Repository()->Character()->Remove(hero->Uid);
    if (!hasWeapon) App::Repository()->Equip()->Set(List<Ref<UserEquipEntity>>());
    heroes->ReplaceLostHero();
    ASSERT_TRUE(player.Hero());
    EXPECT_EQ(player.Hero()->HeroId(), first);
    EXPECT_TRUE(player.Hero()->GetEquip(E_EquipSlot::Weapon));
    EXPECT_EQ(App::Repository()->Equip()->GetAll().Count(), hasWeapon ? pieces : 1);
  }
}

TEST(HeroModel, APieceGoesOnlyIntoItsOwnSlot) {
  Player player;
  auto hero = player.Hero();
  auto helmet = NewPieceOf(E_EquipType::Helmet);
  int64_t bare = hero->DataCharacter()->Hp();
  EXPECT_FALSE(hero->SetEquip(E_EquipSlot::Weapon, helmet));
  EXPECT_TRUE(hero->SetEquip(E_EquipSlot::Helmet, helmet));
  EXPECT_GT(hero->DataCharacter()->Hp(), bare);

  for (int i = 0; i < 5; ++i) helmet->LevelUp();
  // The mean is 3.5 and comes out as 4. Empty slots do not count: 7 spread over six slots would be
  // little more than 1.
  EXPECT_EQ(hero->GetEquipLevelAvg(), 4);  // of 1 and 6
}

TEST(HeroModel, ChangedStepByStepItEqualsTheHeroBuiltFromTheStore) {
  Player player{{.sample = E_SamplePlayer::Late}};
  auto heroes = New<UserCharacterUseCase>();
  auto hero = player.Hero();
  auto pets = hero->PetIds().Items();
  auto rune = hero->GetEquipRune(1);
  // The steps build on one another, as they all change the same hero. Comparing after each one
  // shows which of them leaves stale stats behind.
  auto steps = std::to_array<std::function<void()>>({
      [&] { hero->ChangeRune(0, rune); },
      [&] { hero->UnEquipRune(0); },
      [&] { hero->ChangePet(New<UserPetModel>(hero->Pets()[2]->ToEntity()), 0); },
      [&] { hero->UnEquipPet(0); },
      [&] { hero->SetEquip(E_EquipSlot::Ring, NewPieceOf(E_EquipType::Ring)); },
      [&] { hero->AddExp(int32_t(ExpForHeroLevel(hero->Level() + 1) - hero->Exp())); },
      [&] { hero->ChangeHero(App::Repository()->Character()->Get(2), nullptr); },
  });
  for (size_t i = 0; i < steps.size(); ++i) {
    steps[i]();
    heroes->Update(hero);
    EXPECT_EQ(StatsOfHero(hero), StatsOfHero(heroes->GetCopy(hero->Uid()))) << "after step " << i;
  }
  // Putting the third pet into the first place swapped the two, and taking it off then left a 0
  // there.
  EXPECT_THAT(hero->PetIds().Items(), testing::ElementsAre(0, pets[1], pets[0]));
  EXPECT_EQ(hero->HeroId(), App::Repository()->Character()->Get(2)->HeroId);
  EXPECT_EQ(hero->Level(), heroes->GetCopy(1)->Level());
}

TEST(HeroModel, PicksAreCountedByKindAndEndWithAnAscension) {
  Player player;
  auto hero = player.Hero();
  hero->GrowLevelUp();
  hero->AddSelectRandomAbility(PickOf(10000, E_RandomAbilityTableType::Default));
  // The tables have no such skill. It still counts among the picks of its kind, so
  // SelectAbilitySkillCount is 2, but it gives no ability: SelectAbilitySkills holds the other
  // default pick and the bonus one.
  hero->AddSelectRandomAbility(PickOf(987654, E_RandomAbilityTableType::Default));
  hero->AddSelectRandomAbility(PickOf(10100, E_RandomAbilityTableType::Bonus));
  hero->AddSelectRandomAbility(PickOf(13000, E_RandomAbilityTableType::Special));
  auto heroes = New<UserCharacterUseCase>();
  heroes->Update(hero);

  for (auto& same : {hero, heroes->GetCopy(hero->Uid())}) {
    EXPECT_EQ(same->SelectAbilitySkillCount(), 2);
    EXPECT_EQ(same->SelectAbilitySkillBonusCount(), 1);
    EXPECT_EQ(same->GetSelectAbilityCount(int32_t(E_RandomAbilityTableType::Special)), 0);
    EXPECT_EQ(same->SelectAbilitySkills().Count(), 2);
    EXPECT_EQ(same->SelectSpecialAbilitySkills().Count(), 1);
    EXPECT_EQ(StatsOfHero(same), StatsOfHero(hero));
  }

  hero->ResetForAscend();
  EXPECT_TRUE(hero->ToEntity()->SelectAbilitySkills.empty());
  EXPECT_EQ(hero->ToEntity()->GrowLevel, 1);
}

TEST(HeroModel, HitPointsComeBackAtALikeRateInEachPartOfTheRoad) {
  for (auto sample : {E_SamplePlayer::New, E_SamplePlayer::FirstWorld, E_SamplePlayer::Late}) {
    Player player{{.session = true, .sample = sample}};
    auto& hero = *player.Hero()->DataCharacter();
    // The share of all hit points that one recovery gives back must lie between 0.2% and 3%.
    const double share = double(hero.RecoveryHp()) / double(hero.Hp());
    EXPECT_GT(share, 0.002) << ToText(sample);
    EXPECT_LT(share, 0.03) << ToText(sample);
  }
}

TEST(HeroModel, TheHostOfARaidCanAskForGearLikeTheirOwnInEachPartOfTheRoad) {
  for (auto sample : {E_SamplePlayer::FirstWorld, E_SamplePlayer::Late}) {
    Player player{{.session = true, .sample = sample}};
    // The upper end of the level choice comes from the config table. If sample players get better
    // gear, it may have to rise too.
    EXPECT_GE(GlobalConfigMaster::GetInt(E_GlobalConfig::RaidEntryLevelEnd), player.Hero()->GetEquipLevelAvg())
        << ToText(sample);
  }
}
