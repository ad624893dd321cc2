#include "domain/userdata/treasure/ChestDraw.h"

#include "domain/data/reward/DataChestLevel.h"
#include "domain/userdata/treasure/UserChestLevelModel.h"
#include "domain/userdata/treasure/UserChestLevelUseCase.h"

ChestDraw::ChestDraw(int32_t key) {
  auto chests = New<UserChestLevelUseCase>();
  Chest = chests->GetModel(key);
  const Ref<DataChestLevel>& own = Chest->Data();
  if (own->ShareLevelKey() > 0) {
    if (Ref<UserChestLevelModel> shared = chests->GetModel(own->ShareLevelKey()); shared->Data()->IsValid())
      Shared = shared;
  }
  Level = (Shared ? Shared : Chest)->Data()->Level();
  TreasureGroupId = Shared ? own->GetChestIdByLevel(Level) : own->TreasureGroupId();
}

void ChestDraw::AddExp(int64_t exp) const {
  for (auto& chest : {Chest, Shared}) {
    if (!chest) continue;
    chest->AddExp(exp);
    New<UserChestLevelUseCase>()->Update(chest);
  }
}
