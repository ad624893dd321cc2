/*
 * Checks what a killed monster leaves behind and how it reaches the hero. The Loot tests kill
 * dummies under differing modes and count what is collected, while the Drops tests call the drop
 * methods directly. A test builds a StillField, adjusts rows, config or saved data where it needs
 * to, subscribes its counters and plays time forward. That order matters: a counter sees only
 * events after its subscription, and a setting must be in place before the kill that depends on
 * it.
 */
#include "battle/stage/StillField.h"
#include "battle/stage/drops/GoDropItemIcon.h"
#include "battle/view/overlay/BattleFieldTextView.h"
#include "domain/TestRows.h"
#include "domain/data/drop/DataBattleFieldDrop.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/layout/Stack.h"
#include "engine/ui/widgets/Text.h"
#include "master/define/Const.h"
#include "master/define/ItemEnums.h"
#include "master/item/BattleFieldDropMaster.h"
#include "master/stage/EnemyMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/stage/WorldMaster.h"

namespace {

/// A boss stage, or another mode's, on which nothing falls by chance.
Field::Options PlainLoot(int32_t modeWorldKey = 0) {
  // The world is swapped before the drop key is written, because the key goes to the stage of
  // whichever world param holds at that moment. A modeWorldKey of 0 keeps the world already there.
  return {.boss = true, .waves = false, .prepare = [=](SceneParam& param) {
            if (modeWorldKey) param.DataWorld = New<DataWorld>(WorldMaster::Get(modeWorldKey), 1, 1);
            param.DataWorld->DataStageBattle()->Master()->BattleFieldDropKey = "";
          }};
}

// The handler holds a copy of the list, yet the returned one fills up as treasures arrive, since
// copies of a List share their elements.
List<Ref<UserTreasureEntity>> RecordTreasures(StillField& field) {
  List<Ref<UserTreasureEntity>> treasures;
  field.Drops().OnGetTreasure().Subscribe(&field.Battle(), [=](auto treasure) { treasures.Add(treasure); });
  return treasures;
}

// The short play comes first so that a kill's drops can appear; a wait begun with nothing on the
// field would end at once.
void Gather(StillField& field) {
  field.Play(0.2);
  field.PlayUntil([&] { return !field.Drops().IsExistFieldDrop(); }, 10);
}

// Takes the first row of that type, so the type must be one the list contains.
int32_t PickUpId(const std::string& type) {
  return DataBattleFieldDrop::ConvertItem(
             BattleFieldDropMaster::GetList().Find([&](auto& row) { return row->Type == type; }))
      ->ItemId();
}

}  // namespace

TEST(Loot, CoinsGoByTheMode) {
  struct Row {
    const char* what;
    int32_t world, difficulty, coins, spread = 0;
  };
  // The monster's drop count is 200 and the hero's chance 700 in 1000, so idle play expects 200 *
  // 0.7 = 140 coins, give or take 20 for luck. The dungeon pays all 200 and defence pays Def, here
  // 7. Rows without a spread must match exactly, and world 0 keeps the field's own world.
  for (auto [what, world, difficulty, coins, spread] : {Row{"idle: each coin by the hero's chance", 0, 0, 140, 20},
                                                        {"idle, once a difficulty is chosen", 0, 1, 0},
                                                        {"dungeon", 1611, 1, 200},
                                                        {"defence", 1301, 0, 7},
                                                        {"league", 101, 0, 0}}) {
    SCOPED_TRACE(what);
    StillField field{{.waves = false}};
    SetConfig("CoinDrop", 700);
    field.Hero()->DataHero()->SetLevel(1, 0);
    if (world) field->SetDataWorld(New<DataWorld>(WorldMaster::Get(world), 1, 1));
    field.User()->Saved().LastDifficulty = difficulty;
    ASSERT_EQ(field.Hero()->DataHero()->CoinDrop(), 700);
    auto data = field.Monster("Goblin");
    data->SetDropCount(200);
    data->Master()->Def = 7;
    auto picked = field.Count(field.Drops().OnGetCoin());
    field.Kill(field.Dummy(data, {0, 0, 6}));
    Gather(field);
    EXPECT_NEAR(*picked, coins, spread);
  }
}

// At 1000 the roll cannot fail, so the count shows when rolls take place. Integer division gives
// the expected total: 0 at kill 9, 1 from 10 to 19, 2 at 20.
TEST(Loot, ABossStageRollsForATreasureAtEveryTenthKill) {
  StillField field{PlainLoot()};
  field->DataWorld()->Master()->BaseTreasureProb = 1000;
  auto treasures = RecordTreasures(field);
  for (int32_t kill = 1; kill <= 20; ++kill) {
    field.Kill(field.Dummy("Goblin", {0, 0, 3}));
    Gather(field);
    ASSERT_EQ(treasures.Count(), kill / 10) << "kill " << kill;
  }
}

TEST(Loot, SummonedMonstersLeaveNothing) {
  for (bool isSummoned : {false, true}) {
    auto options = PlainLoot();
    // This replaces the prepare step of PlainLoot rather than adding to it, so here the stage does
    // have a drop key.
    options.prepare = [](SceneParam& param) {
      param.DataWorld->DataStageBattle()->Master()->BattleFieldDropKey = "Vigil";
    };
    StillField field{options};
    SetConfig("CheckWorldDropKillCount", 1);
    field->DataWorld()->Master()->BaseTreasureProb = 1000;
    field.Hero()->Status()->SetHp(field.Hero()->Status()->MaxHp() / 4);
    auto treasures = RecordTreasures(field);
    auto coins = field.Count(field.Drops().OnGetCoin()), pickUps = field.Count(field.Drops().OnGetBattleFieldItem());
    for (int32_t kill = 0; kill < 30; ++kill) {
      auto goblin = field.Monster("Goblin");
      if (isSummoned) goblin->SetEventMonster();
      field.Kill(field.Dummy(goblin, {0, 0, 3}));
    }
    field.Play(0.2);
    // On a boss stage pick-ups lie where they fell until sent, so without this call Gather would
    // wait on them in vain.
    field.Drops().MoveToPlayerOnce();
    Gather(field);
    // Ordinary monsters must yield some of all three kinds, which proves that the zeros of the
    // summoned pass are not just bad luck.
    for (int32_t found : {treasures.Count(), *coins, *pickUps}) EXPECT_EQ(found == 0, isSummoned) << found;
  }
}

TEST(Loot, TheUndyingBossesHallGivesThirtyTreasuresAtMost) {
  StillField field{PlainLoot(1401)};
  field->DataWorld()->Master()->BaseTreasureProb = 1000;
  auto treasures = RecordTreasures(field);
  // Here each kill can give a treasure, not each tenth, so 33 kills go three past the limit.
  for (int32_t kill = 0; kill < 33; ++kill) field.Kill(field.Dummy("Goblin", {0, 0, 3}));
  Gather(field);
  EXPECT_EQ(treasures.Count(), 30);
}

TEST(Loot, OnlyTheLastBossGivesItsTreasuresAndTheFirstEverHasItsOwn) {
  struct Row {
    bool isLast;
    int32_t bestStage, group, count;
  };
  for (auto [isLast, bestStage, group, count] : {Row{true, 1, 6001, 3}, {true, 2, 3, 3}, {false, 2, 3, 0}}) {
    auto options = PlainLoot();
    options.prepare = [](SceneParam& param) {
      auto& row = *param.DataWorld->Master();
      // Equal bounds fix the number of treasures at three, leaving no chance in the count.
      row.BossTreasureMin = row.BossTreasureMax = 3;
      row.DropGroupKey = row.LastDropGroupKey = 0;
      param.DataWorld = New<DataWorld>(1, 1, 0, false);
    };
    StillField field{options};
    field.User()->Saved().BestRecordWorld = 1;
    field.User()->Saved().BestRecordStageIndex = bestStage;
    field.User()->Saved().BestRecordStageClear = 1;
    auto treasures = RecordTreasures(field);
    auto boss = field.Monster("Ogre");
    if (isLast) boss->SetLastBoss();
    field.Kill(field.Dummy(boss, {0, 0, 6}));
    Gather(field);
    ASSERT_EQ(treasures.Count(), count);
    for (auto& treasure : treasures) EXPECT_EQ(treasure->TreasureId, group);
  }
}

TEST(Drops, ACoinLandsNearbyAndReachesTheHeroOnceHoweverOftenItIsSent) {
  for (int32_t steps : {60, 12}) {
    StillField field{{.stepsPerSecond = steps, .waves = false}};
    auto picked = field.Count(field.Drops().OnGetCoin()), complete = field.Count(field.Drops().OnDropGetComplete());
    // More than the pool began with, so that the later ones have flown before.
    for (int32_t coin = 1; coin <= 12; ++coin) {
      Vec3 place(coin % 2 ? 4 : -4, 0, 8);
      auto drop = field.Drops().DropCoin(place);
      field.Play(0.9);
      EXPECT_LT(DistanceXZ(drop->GetNode().Position(), place), 1.5f);
      // Twenty calls 0.2 s apart keep sending the coin while it may already be flying. The totals
      // must still rise by exactly one per coin, so both a lost coin and one paid twice fail.
      for (int32_t magnet = 0; magnet < 20; ++magnet) {
        field.Drops().MoveToPlayerOnce();
        field.Play(0.2);
      }
      ASSERT_EQ(*picked, coin);
      ASSERT_EQ(*complete, coin);
    }
  }
}

TEST(Drops, OnABossStageAPickUpLiesUntilTheHeroIsNearOrItIsSent) {
  enum class Then { Nothing, Magnet, HeroComes };
  for (auto [then, picked] : {std::pair{Then::Nothing, 0}, {Then::Magnet, 1}, {Then::HeroComes, 1}}) {
    SCOPED_TRACE(int(then));
    StillField field{PlainLoot()};
    auto count = field.Count(field.Drops().OnGetBattleFieldItem());
    constexpr Vec3 inALeap{0, 4, 6};
    auto drop = field.Run(field.Drops().DropBattleFieldItemAsync(inALeap, PickUpId("Heal")));
    field.Play(3.5);
    if (then == Then::Magnet) field.Drops().MoveToPlayerOnce();
    // Flattening the position puts the hero on the ground, 1.8 short of the pick-up along Forward.
    if (then == Then::HeroComes)
      field.Hero()->GetNode().SetPosition(drop->GetNode().Position() * Vec3(1, 0, 1) - Forward * 1.8f);
    field.Play(3);
    EXPECT_EQ(*count, picked);
    // One is left on the field if nobody took it, and none after a pick-up.
    EXPECT_EQ(field.Drops().GetCount(PickUpId("Heal")), 1 - picked);
  }
}

TEST(Drops, ClearingTakesFallingAndFlyingDropsAwayUnpaid) {
  for (double seconds : {0.3, 1.3, 1.6}) {
    StillField field;
    for (int32_t i = 0; i < 6; ++i) field.Drops().DropCoin({0, 0, 9});
    field.Drops().DropBattleFieldItemAsync({0, 0, 9}, PickUpId("Mana")).Forget();
    field.Play(seconds);
    // Something must still be out at each of the three moments, or clearing would prove nothing.
    // The counters start after this point, so they see only what is paid from the clearing on.
    ASSERT_TRUE(field.Drops().IsExistFieldDrop());
    auto coins = field.Count(field.Drops().OnGetCoin()), items = field.Count(field.Drops().OnGetBattleFieldItem());
    field.Drops().Clear();
    field.Play(4);
    EXPECT_EQ(*coins + *items + field.Drops().FieldDropCount(), 0);
  }
}

TEST(Drops, InTheBossRushATreasureIsPickedUpWithoutFalling) {
  StillField field{{.boss = true, .waves = false, .prepare = [](SceneParam& param) { param.IsBossRushMode = true; }}};
  auto treasures = RecordTreasures(field);
  field.Drops().DropTreasureAsync({0, 0, 6}, New<UserTreasureEntity>()).Forget();
  // No time is played before this check, so the treasure must arrive within the drop call itself.
  EXPECT_EQ(treasures.Count(), 1);
  EXPECT_FALSE(field.Drops().IsExistFieldDrop());
}

TEST(Drops, AnItemIsCalledByItsNameAndNumberWhileItFalls) {
  StillField field{{.waves = false, .overlay = true}};
  auto tokens = New<UserTreasureEntity>();
  tokens->ItemType = int32_t(E_ItemType::Item);
  tokens->ItemId = Const::ITEM_ID_GEM;
  tokens->ItemValue = 5;
  field.Run(field.Drops().DropTreasureAsync({0, 0, 9}, tokens));
  field.Run(field.Drops().DropBattleFieldItemAsync({0, 0, 9}, PickUpId("Mana")));
  field.Play(0.5);
  auto labels = Scenes::FindAll<BattleFieldTextView>();
  // Two drops are falling but only the treasure has a label.
  ASSERT_EQ(labels.size(), 1u) << "a pick-up needs no name";
  EXPECT_EQ(labels[0]->GetNode().GetBelow<Text>()->GetText(), New<DataItem>(tokens->ItemId, 1)->Name() + " x5");
}
