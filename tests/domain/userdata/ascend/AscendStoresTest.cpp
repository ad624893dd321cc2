/*
 * Checks what ascending costs, pays back and remembers. The upgrade tests take a model from the
 * use case, raise it and mostly hand it back through Update before they ask for refunds or hero
 * stats, comparing refunds with prices added up independently. The hero tests store snapshots of a
 * levelled hero, or send one through JSON and rebuild it as another player would.
 */
#include "base/App.h"
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/growth/DataAscendStatus.h"
#include "domain/data/growth/DataAscendUpgrade.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataPay.h"
#include "domain/data/skill/DataMainSkill.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/ascend/UserAscendCharacterEntityExtension.h"
#include "domain/userdata/ascend/UserAscendCharacterModel.h"
#include "domain/userdata/ascend/UserAscendCharacterRepository.h"
#include "domain/userdata/ascend/UserAscendCharacterUseCase.h"
#include "domain/userdata/ascend/UserAscendStatusModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeEntity.h"
#include "domain/userdata/ascend/UserAscendUpgradeModel.h"
#include "domain/userdata/ascend/UserAscendUpgradeUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/data/Json.h"
#include "master/define/ItemEnums.h"

TEST(AscendUpgrades, AResetPaysBackWhatWasPaid) {
  Player player;
  auto ascend = New<UserAscendUpgradeUseCase>();
  int64_t paidForUpgrade = 0, paidForStatus = 0;
  for (int i = 0; i < 3; ++i) {
    auto upgrade = ascend->GetModel(1);
    // The price is read before Upgrade, since it belongs to the next level and changes with the
    // current one.
    paidForUpgrade += upgrade->Data()->PayInfo()->PayItems().First()->Count();
    upgrade->Upgrade(1);
    ascend->Update(upgrade);

    // The ids run 1, 2, 1, so the first status gets two levels and the second gets one. The refund
    // below must still cover both.
    auto status = ascend->GetModelStatus(1 + i % 2);
    paidForStatus += status->Data()->Price();
    status->Upgrade(1, 0);
    ascend->Update(status);
  }

  auto refund = ascend->GetModel(1)->GetUsedItems();
  ASSERT_EQ(refund.Count(), 1);
  EXPECT_EQ(refund.First()->ItemType(), E_ItemType::AscendPoint);
  EXPECT_EQ(refund.First()->ItemValue(), paidForUpgrade);
  EXPECT_EQ(ascend->GetReturnStatusPoint(), paidForStatus);
  EXPECT_EQ(ascend->GetStatusModels().Count(), 1);  // the second status is at level 1 only
}

TEST(AscendUpgrades, AResetOfThemAllPaysBackWhatWasPaid) {
  Player player;
  int64_t paid = 0;
  for (auto& upgrade : New<UserAscendUpgradeUseCase>()->GetAll()) {
    // Each upgrade goes to its highest level in memory only; GetUsedItems works from the model's
    // own level, so no Update is needed.
    upgrade->Upgrade(upgrade->Data()->MaxLevel() - upgrade->Level());
    for (auto& item : upgrade->GetUsedItems()) paid += item->ItemValue();
  }
  auto user = player.User();
  // The balance has a cap and starts at zero. If the full refund did not fit under the cap, the
  // player would lose points here.
  user->AddAscendPoint(paid);
  EXPECT_EQ(user->AscendPoint(), paid);
}

TEST(AscendUpgrades, EachStatusMakesAHeroBetterWhoHasUpgrades) {
  Player player;
  auto ascend = New<UserAscendUpgradeUseCase>();
  // The upgrades are raised first, since the statuses are tested on a hero who already has some.
  for (auto& upgrade : ascend->GetAll()) {
    upgrade->Upgrade(10);
    ascend->Update(upgrade);
  }
  // The hero only sees stored levels after they are passed to UpdateAscendUpgrade, so this is done
  // before each reading. The arrays compare element by element, and the first stat that differs
  // decides.
  const auto stats = [&] {
    player.Hero()->UpdateAscendUpgrade(ascend->GetAll(), ascend->GetAllStatus());
    const auto& hero = *player.Hero()->DataCharacter();
    return std::array<double, 5>{double(hero.Atk()), double(hero.AtkSkill()), double(hero.Hp()), double(hero.Coin()),
                                 double(hero.Exp())};
  };
  for (auto& status : ascend->GetAllStatus()) {
    // Taken anew for each status, because those raised earlier in the loop already count in the
    // stats.
    const auto before = stats();
    status->Upgrade(100, 0);
    ascend->Update(status);
    EXPECT_GT(stats(), before) << status->Id();
  }
}

TEST(AscendUpgrades, AResetPaysBackWhatLevelsCostWhenTheyWereBought) {
  Player player;
  auto ascend = New<UserAscendUpgradeUseCase>();
  // The record of an older version: its 200 levels cost 357,080 points, and 153,340 today.
  ascend->Set(Json::Read<Ref<UserAscendStatusEntity>>(R"({"Level":200,"Id":1,"Used":0})"));
  EXPECT_GE(ascend->GetReturnStatusPoint(), 357080);

  const auto buy = [&](int32_t levels) {
    auto status = ascend->GetModelStatus(1);
    int64_t paid = 0;
    // Going from level L to L + 1 costs GetPrice(L + 1). The sum is made before Upgrade moves
    // Level, which would shift the whole range.
    for (int32_t level = 1; level <= levels; ++level) paid += status->Data()->GetPrice(status->Level() + level);
    status->Upgrade(levels, 0);
    ascend->Update(status);
    return paid;
  };
  const int64_t before = ascend->GetReturnStatusPoint();
  const int64_t more = buy(10);
  // New levels add exactly today's prices on top of the larger old sum, so buying more neither
  // loses nor repeats the old difference.
  EXPECT_EQ(ascend->GetReturnStatusPoint(), before + more);

  auto status = ascend->GetModelStatus(1);
  status->Reset(1);
  ascend->Update(status);
  EXPECT_EQ(ascend->GetReturnStatusPoint(), 0);
  const int64_t again = buy(200);
  EXPECT_EQ(ascend->GetReturnStatusPoint(), again);  // the old prices are paid back once
}

TEST(AscendUpgrades, CountedPointsAreRefundedOnlyWhereTheSettingSaysSo) {
  Player player;
  auto entity = New<UserAscendStatusEntity>();
  // The counted 987654 is far from what three levels cost, which shows whether a refund comes from
  // this number or from the price table.
  entity->Id = 1, entity->Level = 3, entity->Used = 987654;
  auto status = New<UserAscendStatusModel>(entity);
  auto pricesUpTo = [&](int32_t last) {
    int64_t sum = 0;
    for (int32_t level = 1; level <= last; ++level) sum += status->Data()->GetPrice(level);
    return sum;
  };
  // The second argument is the number of points counted for the purchase. With 0, the level rises
  // to 5 but the count does not.
  status->Upgrade(2, 0);
  EXPECT_EQ(status->GetUsedPoint(), pricesUpTo(5));
  SetConfig("AscendStatusResetUsedPoint", 1);
  // With the setting on, the refund follows the count, held to the price of the three levels the
  // record came with. The two levels bought for 0 add nothing, and the 987654 is not paid out.
  EXPECT_EQ(status->GetUsedPoint(), pricesUpTo(3));
}

TEST(AscendedHeroes, TheNewestAreKept) {
  Player player;
  auto heroes = New<UserAscendCharacterUseCase>();
  EXPECT_FALSE(heroes->GetLast());

  auto hero = player.Hero();
  for (int run = 0; run < 7; ++run) {
    player.SkipDays(1);
    hero->LevelUp();
    hero->GrowLevelUp();
    heroes->Add(hero, {nullptr}, {hero->HeroId()});
  }
  auto uids = App::Repository()->AscendCharacter()->GetAll().Select([](auto& snapshot) { return snapshot->Uid; });
  // Seven snapshots were added and six remain, oldest first, so number 1 was dropped.
  EXPECT_THAT(uids.Items(), testing::ElementsAre(2, 3, 4, 5, 6, 7));
  // The hero began at level 1 and grow level 0 and gained one of each in seven runs, so the newest
  // snapshot shows 8 and 7.
  EXPECT_EQ(heroes->GetLast()->Data()->Level(), 8);
  EXPECT_EQ(heroes->GetLast()->Data()->GrowLevel(), 7);
}

TEST(AscendedHeroes, OtherPlayersRebuildTheLoadoutFromItsText) {
  Player player{{.sample = E_SamplePlayer::Late}};
  // Writing and reading the JSON leaves only what the text carries. Apart from the ability, which
  // is taken from the received record, the lists are passed empty, so the loadout can come from
  // nowhere else.
  auto rebuild = [](const Ref<UserAscendCharacterEntity>& sent) {
    auto received = Json::Read<Ref<UserAscendCharacterEntity>>(Json::Write(sent));
    return UserAscendCharacterUseCase::GetModel(received, {}, {}, {}, received->VarkelAbility, {}, {});
  };
  auto skillsOf = [](const Ref<DataCharacterHero>& hero) {
    return hero->DataMainSkills().Select([](auto& skill) { return std::pair(skill->Id(), skill->Level()); }).Items();
  };

  auto mine = player.Hero();
  auto current = rebuild(UserAscendCharacterEntityExtension::Create(mine, player.User()));
  EXPECT_EQ(current->Data()->PlainAtk(), mine->DataCharacter()->PlainAtk());
  EXPECT_EQ(current->Data()->Equips().Count(), 6);
  EXPECT_EQ(current->Pets().Count(), mine->Pets().Count());
  EXPECT_EQ(current->Runes().Count(), mine->Runes().Count());
  // Skills are compared as pairs of id and level in any order, since the rebuilt list need not
  // keep the original one.
  EXPECT_THAT(skillsOf(current->Data()), testing::UnorderedElementsAreArray(skillsOf(mine->DataCharacter())));

  auto last = New<UserAscendCharacterUseCase>()->GetLast();
  auto ascended = rebuild(UserAscendCharacterEntityExtension::Create(last, player.User()));
  EXPECT_TRUE(ascended->Pets().empty());
  // Without this check, two empty skill lists would match and the next line would prove nothing.
  EXPECT_FALSE(skillsOf(last->Data()).empty());
  EXPECT_THAT(skillsOf(ascended->Data()), testing::UnorderedElementsAreArray(skillsOf(last->Data())));
}
