/*
 * Settles in the constructor which level and treasure group a kind of chest draws from, and later
 * adds experience to the chests involved. The group is chosen in steps, each overriding the last:
 * the chest's own, the one for a shared level, the one for a first skill draw.
 */
#include "domain/userdata/treasure/ChestDraw.h"

#include "domain/data/reward/DataChestLevel.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/treasure/UserChestLevelModel.h"
#include "domain/userdata/treasure/UserChestLevelUseCase.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/ShopEnums.h"
#include "master/shop/ShopMaster.h"

namespace {
/// The featured one is none.
bool IsSkillChest(int32_t key) {
  static const std::string kind = ToText(E_ShopItemType::SkillPack);
  return bool(ShopMaster::GetList().Find([key](auto& row) { return row->TargetId == key && row->Type == kind; }));
}
}  // namespace

ChestDraw::ChestDraw(int32_t key) {
  auto chests = New<UserChestLevelUseCase>();
  Chest = chests->GetModel(key);
  const Ref<DataChestLevel>& own = Chest->Data();
  if (own->ShareLevelKey() > 0) {
    // A share key that leads to no valid data counts as no sharing, and the chest keeps its own
    // level.
    if (Ref<UserChestLevelModel> shared = chests->GetModel(own->ShareLevelKey()); shared->Data()->IsValid())
      Shared = shared;
  }
  Level = (Shared ? Shared : Chest)->Data()->Level();
  // Only the level comes from the shared chest; the group is still looked up in this chest's own
  // data.
  TreasureGroupId = Shared ? own->GetChestIdByLevel(Level) : own->TreasureGroupId();
  IsFirst = PlaySession::CurrentUser()->GachaSkillCount() == 0 && IsSkillChest(key);
  if (IsFirst) TreasureGroupId = GlobalConfigMaster::GetInt(E_GlobalConfig::FirstSkillGacha);
}

// `Level` and `TreasureGroupId` stay as they were; only a new `ChestDraw` sees the growth.
void ChestDraw::AddExp(int64_t exp) const {
  for (auto& chest : {Chest, Shared}) {
    if (!chest) continue;
    chest->AddExp(exp);
    New<UserChestLevelUseCase>()->Update(chest);
  }
}
