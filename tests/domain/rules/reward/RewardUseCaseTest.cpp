/*
 * Grants rewards to a fresh player and checks what arrives in the live models and in the save:
 * equipment, runes, heroes, skill cards and experience. Granter binds a new use case to the user
 * and hero of the moment, and Apply returns the uid of what it made or found. Tests that look into
 * the saved file have it written first, by UpdateWithSave or ApplyAndSave.
 */
#include <gtest/gtest.h>

#include "base/App.h"
#include "domain/Player.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataLevelReward.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/save/AllStores.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/data/Json.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/item/RewardMaster.h"

namespace {
// Asks for the current user and hero at the call. One that was made before a reload would have
// been given the old models.
Ref<RewardUseCase> Granter() { return New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero()); }
}  // namespace

TEST(Reward, NewPiecesTakeTheLevelOfTheirTypeAndTheBestFillsAnEmptySlot) {
  Player player;
  auto& stores = App::Repository();
  auto hero = PlaySession::CurrentHero();
  auto weapon = stores->Equip()->Get(hero->GetEquip(E_EquipSlot::Weapon)->Uid());
  weapon->Level = 7;
  stores->Equip()->Set(weapon);
  // Leaves six empty slots. The weapon of level 7 is still in the store, and that is where new
  // weapons find the level to take.
  hero->ResetForPreset(List(std::vector<Ref<UserEquipModel>>(6)), hero->Pets(), hero->Runes());

  List<Ref<DataRewardItem>> rewards;
  // The best weapon stands between two others, so it can't win by being first or last. The fourth
  // item is a rune: it comes as Equip too, but lands among the runes of the save.
  for (int32_t id : {11101, 11301, 11201, 17101}) rewards.Add(New<DataRewardItem>(E_ItemType::Equip, id, 1));
  New<RewardUseCase>(PlaySession::CurrentUser(), hero)->Apply(rewards);

  New<RepositoryStoreLocal>()->UpdateWithSave();
  auto saved = RepositoryStoreLocal::Load();
  // Apply notes on each reward item the uid of the piece that it made.
  EXPECT_EQ(saved->Character[0]->Equips[size_t(E_EquipSlot::Weapon)], rewards[1]->UidForRewarded());
  EXPECT_EQ(stores->Equip()->Get(rewards[1]->UidForRewarded())->Level, 7);
  EXPECT_TRUE(App::NewFlag()->IsEquipNew(rewards[1]->UidForRewarded()));
  EXPECT_EQ(saved->Rune.Last()->Uid, rewards[3]->UidForRewarded());
  EXPECT_TRUE(App::NewFlag()->IsRuneNew(rewards[3]->UidForRewarded()));

  Granter()->Apply(E_ItemType::Equip, 11401, 1);
  EXPECT_EQ(hero->GetEquip(E_EquipSlot::Weapon)->Uid(), rewards[1]->UidForRewarded()) << "a later find is the player's";
}

/// Levels 0 and 1 are equally strong: who paid for the first one got nothing for it.
TEST(Reward, TheFirstPieceOfItsTypeHasTheLevelFromWhichEachFurtherOneHelps) {
  Player player;
  for (int32_t id : {12101, 13101, 14101, 15101, 16101}) {
    const uint32_t uid = Granter()->Apply(E_ItemType::Equip, id, 1);
    EXPECT_EQ(App::Repository()->Equip()->Get(uid)->Level, 1) << id;
  }
}

TEST(Reward, ANewHeroBeginsWhereThePresentOneStands) {
  Player player{{.session = true}};
  auto hero = PlaySession::CurrentHero();
  hero->AddExp(5000);
  auto granter = Granter();
  EXPECT_EQ(granter->Apply(E_ItemType::Character, 21, 1), 2u);
  EXPECT_EQ(granter->Apply(E_ItemType::Character, 31, 1), 3u);

  auto added = App::Repository()->Character()->Get(3);
  EXPECT_EQ(std::tuple(added->HeroId, added->Level, added->Exp), std::tuple(31, hero->Level(), hero->Exp()));
  // These lists hold uids, so the new hero wears the very same pieces and not copies.
  EXPECT_EQ(added->Equips.Items(), hero->ToEntity()->Equips.Items());
}

/// As an operator's gift may hold one.
TEST(Reward, AHeroWhomThePlayerHasComesNoSecondTimeAndKeepsTheirGrowth) {
  Player player{{.session = true}};
  const uint32_t uid = Granter()->Apply(E_ItemType::Character, 21, 1);
  auto heroes = New<UserCharacterUseCase>();
  EXPECT_EQ(Granter()->Apply(E_ItemType::Character, 21, 1), uid);
  for (int32_t level : {1, 2, 3}) {
    // The model is fetched anew in each round. Growth that Update failed to store, or stored in a
    // second record of this hero, would show as a level that stands still.
    auto hero = heroes->GetModelByHeroId(21);
    hero->GrowLevelUp();
    heroes->Update(hero);
    EXPECT_EQ(heroes->GetModelByHeroId(21)->GrowLevel(), level);
  }
}

TEST(Reward, TheFirstCardOfASkillHasItsPassiveEffectAtOnce) {
  Player player{{.session = true}};
  constexpr int32_t thickSkin = 201;
  const int64_t before = player.Hero()->DataCharacter()->Hp();
  Granter()->Apply(E_ItemType::Skill, thickSkin, 1);
  const int64_t after = player.Hero()->DataCharacter()->Hp();
  EXPECT_GT(after, before);
  // After the reload the effect has to come from the save, neither lost nor counted twice.
  player.Reload();
  EXPECT_EQ(player.Hero()->DataCharacter()->Hp(), after);
}

TEST(Reward, ExperienceBringsTheRewardsOfAllLevelsThatItReaches) {
  Player player;
  const auto user = player.User();
  Granter()->Apply(E_ItemType::UserExp, 0, 2000);
  // One grant must pass several levels, or the sum below wouldn't show that those in between are
  // paid too.
  ASSERT_GT(user->Level(), 3);
  int32_t gems = 0;
  // The player starts at level 1, so the rewards begin with level 2.
  for (int32_t level = 2; level <= user->Level(); ++level) {
    for (auto& reward : New<DataLevelReward>(1)->Get(level)) {
      if (reward->ItemType() == E_ItemType::Gem) gems += int32_t(reward->ItemValue());
    }
  }
  EXPECT_EQ(player.Gems(), gems);
}

TEST(Reward, EveryRowOfTheTableChangesTheSave) {
  Player player{{.session = true}};
  auto savedState = [] {
    auto save = RepositoryStoreLocal::Load();
    // These times move on with each save and would let a reward that changes nothing pass.
    save->SaveTs = save->UserData->FootPrintTs = 0;
    return Json::Write(*save);
  };
  // A first grant and save come before the comparison, so that what they change in a new save
  // isn't credited to the first row.
  Granter()->ApplyAndSave(New<DataRewardItem>(E_ItemType::Coin, 1));
  std::string before = savedState();
  for (auto& row : RewardMaster::GetList()) {
    Granter()->ApplyAndSave(New<DataRewardItem>(row));
    std::string after = savedState();
    // EXPECT_NE would print both saves in full on a failure.
    EXPECT_TRUE(after != before) << "reward " << row->GroupKey << ", " << row->ItemType;
    // The rewards pile up: each row is compared with the save that the row before it left.
    before = after;
  }
}
