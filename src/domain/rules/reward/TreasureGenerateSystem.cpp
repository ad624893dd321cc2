/*
 * Turns a treasure group into treasures, each with the kind, id and count of its content and the
 * seed to open it with. `PickByGroupKey` finds the row in two weighted picks, and the single
 * `GenerateByGroupId` fills the treasure from it; the list form repeats that on the shared source.
 */
#include "domain/rules/reward/TreasureGenerateSystem.h"

#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "framework/util/SharedRandom.h"
#include "framework/util/WeightedChoice.h"
#include "master/define/ConstExtension.h"
#include "master/item/TreasureGroupMaster.h"
#include "master/item/TreasureProbTableMaster.h"

namespace {
int32_t DrawTreasureCount(const TreasureProbTableMaster& row, IRandom& random) {
  // The count is fixed and costs no draw: 3 and 3 give 3, and 5 with a most of 0 gives 5.
  if (row.CountMin == row.CountMax || row.CountMax == 0) return row.CountMin;
  int32_t count = random.Range(row.CountMin, row.CountMax);
  return count == 0 ? row.CountMin : count;
}
}  // namespace

// The chances multiply: a table with 1 of 4 parts of the weight and a row with half of its table
// come up once in eight.
Ref<TreasureProbTableMaster> TreasureGenerateSystem::PickByGroupKey(int32_t groupKey, IRandom& random) {
  auto tables = TreasureGroupMaster::By<&TreasureGroupMaster::GroupKey>(groupKey);
  auto table = PickByWeight(tables, &TreasureGroupMaster::Weight, random);
  if (!table) return nullptr;
  auto rows = TreasureProbTableMaster::By<&TreasureProbTableMaster::GroupKey>(table->TreasureProbKey);
  return PickByWeight(rows, &TreasureProbTableMaster::Prob, random);
}

Ref<UserTreasureEntity> TreasureGenerateSystem::GenerateByGroupId(int32_t treasureGroupId, Ref<IRandom> random) {
  if (treasureGroupId == 0) return nullptr;
  if (!random) random = SharedRandom::Instance();
  auto row = PickByGroupKey(treasureGroupId, *random);
  if (!row) return nullptr;

  auto treasure = New<UserTreasureEntity>();
  treasure->TreasureId = treasureGroupId;
  treasure->ItemType = int32_t(ConstExtension::ConvertItemType(row->RewardType));
  treasure->ItemId = row->TargetId;
  // Drawn before the count; the other way round, a seeded source would give different treasures.
  treasure->Seed = random->RandomForSeedIndex();
  treasure->ItemValue = DrawTreasureCount(*row, *random);
  return treasure;
}

List<Ref<UserTreasureEntity>> TreasureGenerateSystem::GenerateByGroupId(int32_t treasureGroupId, int32_t count) {
  List<Ref<UserTreasureEntity>> treasures;
  for (int32_t i = 0; i < count; ++i) {
    // Draws that find nothing are left out, so there may be fewer than `count`.
    if (auto treasure = GenerateByGroupId(treasureGroupId, SharedRandom::Instance())) treasures.Add(treasure);
  }
  return treasures;
}
