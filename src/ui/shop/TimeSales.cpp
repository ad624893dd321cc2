/*
 * Assigns offers to the shop's time sale places and keeps the choice for a whole period.
 * TurnIfOver has to come before Fill: it clears the old picks and sets a new stamp, and Fill draws
 * only when there are no picks. Otherwise Fill restores the stored ids. The stamp's ticks serve as
 * the seed in both cases.
 */
#include "ui/shop/TimeSales.h"

#include <stdexcept>

#include "domain/data/shop/DataShop.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/stamp/UserTimeStampModel.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "engine/core/Format.h"
#include "framework/util/SeedRandom.h"
#include "framework/util/WeightedChoice.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/ShopEnums.h"
#include "master/shop/ShopTimeSaleMaster.h"

TimeSales::TimeSales(const List<Ref<DataShop>>& rows)
    : _slots(rows.Where([](auto& row) { return row->ShopItemType() == E_ShopItemType::TimeSale; })),
      _stamp(New<UserTimeStampUseCase>()->GetModel(E_TIMESTAMP::SHOP_TIME_SALE)) {}

std::string TimeSales::RemainTime() const { return _stamp->GetRemainTime(); }

bool TimeSales::TurnIfOver() {
  if (!_stamp->IsTimeAvailable(1)) return false;
  const auto user = PlaySession::CurrentUser();
  user->ClearTimeSale();
  New<UserDataUseCase>()->Update(user);
  // The new stamp also changes the seed, so the next draw starts from a different number.
  _stamp->StampAt(user->LastWorld(), user->LastStageIndex());
  New<UserTimeStampUseCase>()->Update(_stamp);
  return true;
}

bool TimeSales::Fill() {
  // The cast keeps only the low 32 bits. The same stamp gives the same seed, so a restored offer
  // gets the seed it was drawn with.
  const auto seed = int32_t(_stamp->Ticks());
  const bool draws = PlaySession::CurrentUser()->PickTimeSaleItems().empty();
  draws ? Draw(seed) : Restore(seed);
  // Places left without an offer drop out of this object for good, which is why Slots holds only
  // filled ones.
  _slots.RemoveIf([](auto& slot) { return !slot->TimeSaleMaster(); });
  return draws;
}

/// A place that got no offer has no pick, so each pick goes to the next place of its own group.
void TimeSales::Restore(int32_t seed) const {
  const auto user = PlaySession::CurrentUser();
  auto offers =
      user->PickTimeSaleItems().Select([](int32_t id) { return Ref<ShopTimeSaleMaster>(ShopTimeSaleMaster::Get(id)); });
  for (auto& slot : _slots) {
    auto offer = offers.Find([&](auto& pick) { return pick && pick->GroupKey == slot->TargetId(); });
    // Each pick is used once. With picks 11 and 12, both of group 7, the first place of that group
    // gets 11 and the second 12.
    if (offer) offers.Remove(offer);
    slot->SetTimeSale(offer, user, seed);
  }
}

void TimeSales::Draw(int32_t seed) const {
  const auto user = PlaySession::CurrentUser();
  const auto random = New<SeedRandom>(seed);
  List<int32_t> overlaps, ids;
  for (auto& slot : _slots) {
    // A key drawn for one place is closed to the later ones, even in other groups, so the order of
    // the places affects the result.
    const auto candidates = ShopTimeSaleMaster::GetList().Where(
        [&](auto& offer) { return offer->GroupKey == slot->TargetId() && !overlaps.Contains(offer->Overlapkey); });
    if (candidates.empty()) continue;
    const auto offer = PickByWeight(candidates, &ShopTimeSaleMaster::Weight, *random);
    // Thrown before the ids are stored, so a failed draw leaves no partial picks in the player's
    // record.
    if (!offer) throw std::out_of_range(Format("no time sale of group {0} has a weight", slot->TargetId()));
    ids.Add(offer->id);
    overlaps.Add(offer->Overlapkey);
    slot->SetTimeSale(offer, user, seed);
  }
  // If no place found a candidate, the list is empty and the next Fill draws again.
  user->SetPickTimeSalesItems(ids);
  New<UserDataUseCase>()->Update(user);
  New<UserLogUseCase>()->Log(E_LogEvent::RefreshShopTimeSale, LogExtras(ids));
}
