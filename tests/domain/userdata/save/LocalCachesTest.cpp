/*
 * Writes each local cache through one object and reads it back through a fresh Load or after a
 * Refresh, so a value that only stayed in memory would fail. The blocked players, the marks for
 * new equipment and the ranking are covered separately, each test with a Player of its own.
 */
#include <gtest/gtest.h>

#include "domain/Player.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/save/CommonLocalCacheSaveData.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "domain/userdata/save/RankingLocalCacheSaveData.h"
#include "master/define/EquipEnums.h"

TEST(LocalCaches, BlockedPlayersOutliveARestartAndOneRemovalTakesAllTheirEntries) {
  Player player;
  CommonLocalCacheSaveData::Refresh();
  // "abc" is entered twice with "xyz" between, so the single removal below has to find both
  // entries and leave the other uid alone.
  for (auto uid : {"abc", "xyz", "abc"}) CommonLocalCacheSaveData::Instance()->AddBlockUser(uid, "somebody");
  EXPECT_TRUE(CommonLocalCacheSaveData::Load()->IsBlockUser("abc"));
  EXPECT_FALSE(CommonLocalCacheSaveData::Load()->IsBlockUser("ABC"));

  CommonLocalCacheSaveData::Instance()->RemoveBlockUser("abc");
  CommonLocalCacheSaveData::Refresh();
  EXPECT_FALSE(CommonLocalCacheSaveData::Instance()->IsBlockUser("abc"));
  EXPECT_TRUE(CommonLocalCacheSaveData::Instance()->IsBlockUser("xyz"));
  CommonLocalCacheSaveData::Instance()->RemoveBlockUser("xyz");
}

TEST(LocalCaches, RunesAndPiecesWithOneUidHaveMarksOfTheirOwnAndOnlyTheirChangesAreNoted) {
  Player player;
  auto marks = New<NewFlagSaveData>();
  marks->AddEquip(50);
  // Uid 50 is the same in both lines. Only the table id tells a piece (12101) from a rune (17101),
  // whose marks are kept apart.
  EXPECT_TRUE(marks->IsNew(New<UserEquipModel>(EquipGenerateSystem::Generate(50, 12101, 1), 0)));
  EXPECT_FALSE(marks->IsNew(New<UserEquipModel>(EquipGenerateSystem::Generate(50, 17101, 1), 0)));

  marks->AddNewSlot(E_EquipType::Rune);
  marks->AddEquip(50);
  marks->RemoveRune(50);
  // None of the three calls above wrote anything: uid 50 was already marked as equipment and no
  // rune 50 was marked. Only RemoveEquip is a real change, and its write takes the waiting slot
  // mark along.
  EXPECT_FALSE(NewFlagSaveData::Load()->IsNewSlot(E_EquipType::Rune));
  EXPECT_TRUE(NewFlagSaveData::Load()->IsEquipNew(50));
  marks->RemoveEquip(50);
  EXPECT_TRUE(NewFlagSaveData::Load()->IsNewSlot(E_EquipType::Rune));
  EXPECT_FALSE(NewFlagSaveData::Load()->IsEquipNew(50));
}

TEST(LocalCaches, ARankingWithoutAnOwnEntryComesBackWithoutOne) {
  Player player;
  auto cache = New<RankingLocalCacheSaveData>();
  cache->DefenceRaw.Add(New<DataRank::DTO>());
  cache->DefenceRaw[0]->Uid = "first";
  cache->Save();

  cache = RankingLocalCacheSaveData::Load();
  EXPECT_EQ(cache->Defence()[0]->Uid(), "first");
  EXPECT_FALSE(cache->DefenceMyRank());
  EXPECT_TRUE(cache->Stage().empty());
}
