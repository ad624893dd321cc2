/*
 * Sells ability levels for points in steps chosen by tabs. ShowAsync restores the step, and
 * InitializeShop makes the rows and connects their buttons. A tap goes through Upgrade, which
 * saves or explains a refusal, while a held button calls Buy directly. Buy pays, lets the derived
 * class store the levels through Raise, and redraws from freshly read data.
 */
#include "ui/kit/price/AbilityUpgradePopup.h"

#include <algorithm>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "domain/data/growth/DataAbilityUpgrade.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/pay/Shortage.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "framework/save/SaveDataManager.h"
#include "master/PopupExtension.h"
#include "ui/kit/ShowUntilClosed.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"

namespace {
constexpr float pauseBetweenPurchases = 0.05f;  // in the end, while the button is held
}

Task<> AbilityUpgradePopup::ShowAsync() {
  // Set silently and before the subscription, so that restoring the step neither writes it back
  // nor redraws rows that don't exist yet.
  _steps->ToggleWithoutSendEvent(SaveDataManager::Store().GetInt(_stepKey));
  _steps->OnTab().Subscribe(this, [this](int32_t index) {
    SaveDataManager::Store().SetInt(_stepKey, index);
    UpdateView();
  });
  auto points = HeldPoints();
  UIExtension::LoadIcon(_pointIcon, points->Data());
  CurrencyView::ShowAbove(*this, points->Data());
  InitializeShop();
  return ShowUntilClosed(this, _btn_close);
}

int32_t AbilityUpgradePopup::GetCurrentAddLevel() const {
  switch (_steps->CurrentIndex()) {
    case 1: return 10;
    case 2: return MostLevelsAtOnce();
    default: return 1;
  }
}

List<Ref<DataAbilityUpgrade>> AbilityUpgradePopup::Offer() const {
  auto offer = Upgrades().Where([](auto& upgrade) { return bool(upgrade->Ability()); });
  offer.SortBy([](auto& upgrade) { return upgrade->Order(); });
  // The level stays the same; the call brings the chosen step into the upgrade, whose price and
  // next level the rows then show.
  for (auto& upgrade : offer) upgrade->UpdateLevel(upgrade->Level(), GetCurrentAddLevel());
  return offer;
}

void AbilityUpgradePopup::InitializeShop() {
  auto offer = Offer();
  for (size_t i = 0; auto& row : _caches.Resize(_template, offer.size())) {
    row->Initialize(offer[i++], PointItem());
    row->OnClick().Subscribe(this, [this, row] { return Upgrade(row); });
    // Buy doesn't save, so the last callback does it for what was bought by holding.
    _hold.Follow(
        row->Touch(), this, pauseBetweenPurchases, [this, row] { return Buy(row); },
        [] { IBattleProgress::Current().SaveInPassing().Forget(); });
  }
  UpdateView();
}

void AbilityUpgradePopup::UpdateView() {
  auto offer = Offer();
  // Rows and upgrades are matched by position, so the offer needs the same members and order as
  // when InitializeShop made the rows.
  for (size_t i = 0; auto& row : _caches.Shown()) row->UpdateView(offer[i++]);
  UIExtension::Set(_pointCount, HeldPoints()->Count());
}

Ref<UserItemModel> AbilityUpgradePopup::HeldPoints() const { return New<UserItemUseCase>()->GetModel(PointItem()); }

Task<> AbilityUpgradePopup::Upgrade(Handle<AbilityUpgradeRow> row) {
  if (_hold.IsRepeating()) co_return;  // its end, which is no tap
  if (Buy(row)) co_return void(co_await IBattleProgress::Current().SaveInPassing());
  // Only the first reason that fits is told: the cap, then uselessness, then missing points.
  const auto points = HeldPoints();
  if (row->Data()->IsMaxLevel()) {
    PopupExtension::ShowOk(App::Popup(), _atCap).Forget();
  } else if (const std::string reason = WhyUseless(*row->Data()); !reason.empty()) {
    PopupExtension::ShowOkText(App::Popup(), reason).Forget();
  } else if (points->Count() < row->Data()->Price()) {
    Shortage::Tell(*points->Data());
  }
}

bool AbilityUpgradePopup::Buy(Handle<AbilityUpgradeRow> row) {
  const Ref<DataAbilityUpgrade> data = row->Data();
  const int64_t price = data->Price();
  auto points = HeldPoints();
  // A price below 1 is refused too, so nothing can be had for free.
  if (data->IsMaxLevel() || price < 1 || points->Count() < price || !WhyUseless(*data).empty()) return false;

  // The payment is stored before Raise and UpdateView, since the latter reads the points anew.
  points->Remove(price);
  New<UserItemUseCase>()->Update(points);
  // Ends at the cap: a step of 10 at level 95 of 100 raises by 5.
  Raise(data->Id(), std::min(GetCurrentAddLevel(), data->MaxLevel() - data->Level()), price, points);
  UpdateView();
  row->UpgradeEffect();
  App::Sound()->PlaySe("se_upgrade");
  return true;
}
