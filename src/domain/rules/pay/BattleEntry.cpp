/*
 * Keeps a one-line text of what the current battle has cost, and gives that back when the text is
 * still there at the time `GiveBack` runs. The same text names the payment and the time stamp that
 * limits refunds to one per UTC day. Noting and dropping wait for a save, so `GiveBack` ends with
 * one that carries the dropped claim, the stamp and the refund together.
 */
#include "domain/rules/pay/BattleEntry.h"

#include <sstream>

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/OpenClaim.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/stamp/UserTimeStampModel.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "engine/core/Format.h"

namespace {
constexpr std::string_view items = "items", point = "point";

/// Whoever closes the game in sight of a defeat could otherwise try until it is a victory.
bool TakeTurnOfDay(const std::string& payment) {
  auto stamps = New<UserTimeStampUseCase>();
  // The whole payment text is the key, so another item or another count has a turn of its own.
  auto last = stamps->GetModel("BattleEntry " + payment);
  if (last->StampTime().Date() == App::Ntp()->UtcNow().Date()) return false;
  last->Stamp();
  stamps->Update(last);
  return true;
}

void Return(const std::string& payment) {
  std::istringstream words(payment);
  std::string kind;
  // "items 12 3" gives back three of item 12. "point 2" has no third word, so `count` stays 0 and
  // one point of type 2 returns.
  int32_t which = 0, count = 0;
  words >> kind >> which >> count;
  if (kind == items) return New<UserItemUseCase>()->Add(which, count);
  auto counters = New<UserRecoveryUseCase>();
  auto points = counters->GetModel(E_RecoveryType(which));
  points->GiveBack(1);
  counters->Update(points);
}
}  // namespace

void BattleEntry::PaidWithItems(int32_t itemId, int32_t count) {
  OpenClaim::Note(OpenClaim::BattleEntry, Format("{0} {1} {2}", items, itemId, count));
}

void BattleEntry::PaidWithPoint(E_RecoveryType type) {
  OpenClaim::Note(OpenClaim::BattleEntry, Format("{0} {1}", point, int32_t(type)));
}

void BattleEntry::Spend() { OpenClaim::Drop(OpenClaim::BattleEntry); }

void BattleEntry::GiveBack() {
  const std::string payment = OpenClaim::Find(OpenClaim::BattleEntry);
  if (payment.empty()) return;
  Spend();
  if (TakeTurnOfDay(payment)) Return(payment);
  New<RepositoryStoreLocal>()->UpdateWithSave();
}
