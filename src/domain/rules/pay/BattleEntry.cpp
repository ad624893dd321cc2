#include "domain/rules/pay/BattleEntry.h"

#include <sstream>

#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Format.h"
#include "master/define/ItemEnums.h"

namespace {
constexpr std::string_view items = "items", point = "point";
}

void BattleEntry::PaidWithItems(int32_t itemId, int32_t count) {
  OpenClaim::Note(OpenClaim::BattleEntry, Format("{0} {1} {2}", items, itemId, count));
}

void BattleEntry::PaidWithPoint(E_RecoveryType type) {
  OpenClaim::Note(OpenClaim::BattleEntry, Format("{0} {1}", point, int32_t(type)));
}

void BattleEntry::Spend() { OpenClaim::Drop(OpenClaim::BattleEntry); }

void BattleEntry::GiveBack() {
  std::istringstream note(OpenClaim::Find(OpenClaim::BattleEntry));
  std::string kind;
  int32_t which = 0, count = 0;
  if (!(note >> kind >> which)) return;
  Spend();
  if (kind == point) {
    auto counters = New<UserRecoveryUseCase>();
    auto points = counters->GetModel(E_RecoveryType(which));
    points->GiveBack(1);
    counters->Update(points);
  } else if (note >> count) {
    New<UserItemUseCase>()->Add(which, count);
  }
  New<RepositoryStoreLocal>()->UpdateWithSave();
}
