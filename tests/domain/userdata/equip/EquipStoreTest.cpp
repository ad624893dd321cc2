/*
 * Checks how pieces of equipment and runes are stored, upgraded, ranked and counted, against a few
 * table rows that the fixture adds. A test puts a UserEquipEntity into the store through a use
 * case, gets a model by its uid, changes the model and hands it back with Update. Until then the
 * store keeps the old record. player.Reload() then shows what has reached the save.
 */
#include <gtest/gtest.h>

#include "base/App.h"
#include "domain/Player.h"
#include "domain/TestRows.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/equip/UserEquipRuneUseCase.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "master/ability/EquipSkillMaster.h"
#include "master/define/EquipEnums.h"

namespace {
// Only the first two ids get a row in EquipMaster. VanishedPiece plays a piece whose row is gone
// while saves still hold it.
constexpr int32_t PlainRing = 900'001, EpicRing = 900'002, VanishedPiece = 900'003;

struct EquipStore : testing::Test {
  Player player;
  Ref<UserEquipRepository> store = App::Repository()->Equip();
  Ref<UserEquipUseCase> equips = New<UserEquipUseCase>();

  EquipStore() {
    // With an empty store the uids begin at 1, which the expected order of 1 to 5 further down
    // relies on.
    store->Set(List<Ref<UserEquipEntity>>());
    for (auto [id, grade] : {std::pair{PlainRing, 1}, {EpicRing, 4}}) {
      auto row = AddRow<EquipMaster>(id);
      row->id = id, row->Grade = grade, row->EquipType = "Ring", row->MaxLevel = 10;
    }
    for (int32_t id : {1, 2, 3}) AddRow<EquipSkillMaster>(id)->id = id;
  }

  static Ref<UserEquipEntity> Piece(int32_t id, int32_t level = 1, uint32_t uid = 0) {
    auto piece = New<UserEquipEntity>();
    piece->EquipId = id, piece->Level = level, piece->Uid = uid;
    return piece;
  }
  static Ref<UserEquipSkill> Skill(int32_t id) {
    auto skill = New<UserEquipSkill>();
    skill->SkillId = id;
    return skill;
  }
  static std::vector<int32_t> IdsOf(const auto& skills) {
    std::vector<int32_t> ids;
    for (auto& skill : skills) ids.push_back(skill->SkillId);
    return ids;
  }
};

TEST_F(EquipStore, ANewUidFollowsTheLargestOrFillsAGapAtTheEnd) {
  using Uids = std::vector<uint32_t>;
  // One past the largest uid is the normal choice, so 7 gives 8. When the largest is 4'294'967'294
  // or 4'294'967'295, the smallest free number is taken instead, here 2, and the count does not
  // wrap round to 0.
  for (auto& [owned, next] :
       {std::pair{Uids{}, 1u}, {{1, 7, 2}, 8u}, {{1, 3, 4'294'967'294}, 2u}, {{1, 4'294'967'295}, 2u}}) {
    UserEquipRepository fresh;
    List<Ref<UserEquipEntity>> save;
    for (uint32_t uid : owned) save.Add(Piece(PlainRing, 1, uid));
    fresh.Set(save);
    EXPECT_FALSE(fresh.NeedUpdateDB());
    EXPECT_EQ(fresh.Add(Piece(PlainRing)), next);
    EXPECT_TRUE(fresh.NeedUpdateDB());
  }
}

TEST_F(EquipStore, ChangesCountOnceStoredAndLastThroughASave) {
  uint32_t uid = equips->Add(Piece(EpicRing, 9));
  auto ring = equips->GetModel(uid);
  int32_t levelUps = 0;
  auto counting = ring->OnLevelUp().Subscribe([&] { ++levelUps; });
  // MaxLevel is 10, so from 9 only the first call counts and levelUps ends at 1.
  ring->LevelUp(), ring->LevelUp();
  // Two rises and one failure leave OverLevel at 1, while UsedR keeps the full 70 + 30.
  ring->OverLevelUp(70), ring->OverLevelUp(30), ring->FailOverLevel();
  EXPECT_TRUE(ring->IsFusionable());
  ring->OverGradeUp(Skill(1)), ring->MythicGradeUp(Skill(2)), ring->MythicGradeUp(Skill(3));
  ring->AbyssGradeUp(Skill(1));
  EXPECT_FALSE(ring->IsFusionable());
  ring->SetChangeSkill(0, Skill(1)), ring->SetChangeSkill(0, Skill(2));
  ring->DataEquip()->OverSkills()[1]->SetLock(true);
  EXPECT_EQ(levelUps, 1);
  EXPECT_EQ(store->Get(uid)->Level, 9);

  equips->Update(ring);
  player.Reload();
  auto saved = App::Repository()->Equip()->Get(uid);
  EXPECT_EQ((std::vector<int64_t>{saved->Level, saved->OverLevel, saved->UsedR, saved->OverGrade}),
            (std::vector<int64_t>{10, 1, 100, 3}));
  EXPECT_EQ(IdsOf(saved->OverSkills), (std::vector{2, 3}));
  EXPECT_EQ(saved->OverSkills[1]->IsLock, 1);
  EXPECT_EQ(IdsOf(saved->AbyssSkills), std::vector{1});
  EXPECT_EQ(IdsOf(saved->ChangeSkills), std::vector{2});
}

TEST_F(EquipStore, RubiesThatARecordLacksAreFilledInAndStored) {
  auto old = Piece(PlainRing);
  old->OverLevel = 3;
  uint32_t uid = equips->Add(old);
  auto ring = equips->GetAll()[0];
  EXPECT_GT(ring->UsedRuby(), 0);
  EXPECT_EQ(store->Get(uid)->UsedR, ring->DataEquip()->GetUsedRuby());

  int64_t listed = ring->GetUsedRuby();
  ring->OverLevelUp(1), ring->FailOverLevel();
  // The failed attempt cost one ruby and left OverLevel at 3. With the setting at 0 the refund
  // follows the level and stays at the listed sum; with 1 it follows what was spent and is one
  // higher.
  for (int32_t refundsAllSpent : {0, 1}) {
    SetConfig("RubyUpgradeResetUsedPoint", float(refundsAllSpent));
    EXPECT_EQ(ring->GetUsedRuby(), listed + refundsAllSpent);
  }
}

TEST_F(EquipStore, AscendingKeepsAShareOfTheLevel) {
  SetConfig("AscendResetRate", 0.3f);
  // Fractions are not cut off: 5 * 0.3 is 1.5 and gives 2, 3 * 0.3 is 0.9 and gives 1. A piece at
  // level 1 stays there, though its share is only 0.3.
  for (auto [before, after] : {std::pair{10, 3}, {5, 2}, {3, 1}, {1, 1}}) {
    UserEquipModel ring(Piece(PlainRing, before), 0);
    ring.ResetForAscend();
    EXPECT_EQ(ring.ToEntity()->Level, after);
  }
}

TEST_F(EquipStore, WhatTheTablesNoLongerHaveIsPassedOverAndKept) {
  auto ring = Piece(PlainRing, 4);
  ring->OverSkills = {Skill(987'654), Skill(2)};
  ring->Skills = nullptr;
  uint32_t ringUid = equips->Add(ring), lostUid = equips->Add(Piece(VanishedPiece, 9));
  UserEquipRuneUseCase runes;
  uint32_t runeUid = runes.Add(Piece(VanishedPiece));

  ASSERT_EQ(equips->GetAll().Count(), 1);
  EXPECT_FALSE(equips->GetModel(lostUid) || runes.GetModel(runeUid));
  EXPECT_TRUE(runes.GetAll().empty());
  // The 4 belongs to the plain ring, although the epic id is asked for. The vanished piece at
  // level 9 does not count.
  EXPECT_EQ(equips->GetHighestLevel(EpicRing), 4);
  EXPECT_EQ(equips->GetTempModelByEquipSlot(E_EquipSlot::Ring)->Uid(), ringUid);

  equips->Update(equips->GetModel(ringUid));
  player.Reload();
  EXPECT_EQ(IdsOf(App::Repository()->Equip()->Get(ringUid)->OverSkills), (std::vector{987'654, 2}));
  EXPECT_EQ(App::Repository()->Equip()->Get(lostUid)->Level, 9);
  EXPECT_TRUE(App::Repository()->Rune()->Get(runeUid));
}

TEST_F(EquipStore, AnEmptySlotTakesTheMostUpgradedPiece) {
  auto graded = Piece(PlainRing), upgraded = Piece(PlainRing), locked = Piece(PlainRing);
  graded->OverGrade = 1, upgraded->OverLevel = 5, locked->IsLock = 1;
  for (auto& piece : {graded, upgraded, locked, Piece(EpicRing), Piece(PlainRing)}) {
    App::NewFlag()->AddEquip(equips->Add(piece));
  }
  std::vector<uint32_t> order;
  while (auto best = equips->GetTempModelByEquipSlot(E_EquipSlot::Ring)) {
    order.push_back(best->Uid());
    equips->Remove(best);
    EXPECT_FALSE(App::NewFlag()->IsEquipNew(best->Uid()));
  }
  // OverGrade goes before OverLevel, and that before a lock. Of the two untouched rings the plain
  // one, uid 5, goes before the epic one.
  EXPECT_EQ(order, (std::vector<uint32_t>{1, 2, 3, 5, 4}));
}

TEST_F(EquipStore, OnlyLowGradesFillTheInventory) {
  SetConfig("MaxEquipInventory", 2);
  for (int32_t id : {PlainRing, PlainRing, EpicRing, VanishedPiece}) equips->Add(Piece(id));
  // Two plain rings count against the limit of 2, which still passes. The third makes it 3 and
  // fails.
  EXPECT_TRUE(UserEquipUseCase::CheckInventoryCount(false));
  equips->Add(Piece(PlainRing));
  EXPECT_FALSE(UserEquipUseCase::CheckInventoryCount(false));
}
}  // namespace
