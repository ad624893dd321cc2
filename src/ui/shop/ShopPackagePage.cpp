/*
 * Sorts the shop's rows into carousels by type and scrolls the page that holds them. Fill may run
 * again at each opening: a section connects its events the first time only, and afterwards just
 * takes the new rows. The two buttons move the scroll position, and its changes decide in turn
 * which of the buttons are visible.
 */
#include "ui/shop/ShopPackagePage.h"

#include "base/App.h"
#include "domain/data/shop/DataShop.h"
#include "domain/session/PlaySession.h"
#include "domain/store/IAPManager.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Tween.h"
#include "engine/ui/Box.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/ShopEnums.h"
#include "ui/shop/ShopPurchases.h"

namespace {
constexpr float longPackageList = 1000;
}

void ShopPackageSection::Show(E_ShopItemType type, const List<Ref<DataShop>>& rows,
                              const Ref<ShopPurchases>& purchases) {
  // The exchange returns the old flag while setting it, so this block runs once; a second
  // subscription would answer one touch twice. The handler keeps the purchases of the first call,
  // so later calls have to bring the same object.
  if (!std::exchange(_isSelling, true)) {
    _strip->Initialize();
    _strip->OnPressed().Subscribe(
        this, [purchases](Ref<ShopPackageCarouselData> shop) { return purchases->OnClickPackage(shop); });
    // A purchase may finish others, too, that were left pending; and a limit may end with the day.
    const auto refresh = [this](auto...) { _strip->ForceRefresh(); };
    if (App::IAP()) App::IAP()->OnSuccess().Subscribe(this, refresh);
    PlaySession::CurrentUser()->OnNewDay().Subscribe(this, refresh);
  }
  GetNode().SetActive(_strip->InitPackage(type, rows));
}

void ShopPackagePage::Awake() {
  ButtonClickEventHelper::OnClickEvent(_down).Subscribe(this, [this] { Scroll(-1); });
  ButtonClickEventHelper::OnClickEvent(_up).Subscribe(this, [this] { Scroll(1); });
  _scroll->OnChange().Subscribe(this, [this](Vec2) { CheckPackageScroll(); });
}

void ShopPackagePage::Fill(const List<Ref<DataShop>>& rows, const Ref<ShopPurchases>& purchases) {
  using enum E_ShopItemType;
  const auto rowsOf = [&](E_ShopItemType type) {
    return rows.Where([type](auto& row) { return row->ShopItemType() == type; });
  };
  _regular->Show(Package, rowsOf(Package), purchases);
  _limited->Show(Limited, rowsOf(Limited), purchases);

  // Each ladder of steps has a carousel of its own.
  std::map<int32_t, std::vector<Ref<DataShop>>> ladders;
  // The map orders the ladders by CustomValue. Steps with the values 2, 1, 2 give two sections:
  // ladder 1 with one step, then ladder 2 with two.
  for (auto& step : rowsOf(Step)) ladders[step->CustomValue()].push_back(step);
  const auto sections = _ladders.Resize(_steps, ladders.size());
  for (size_t i = 0; auto& [ladder, steps] : ladders) {
    // Within a ladder the order is by ShopId, whatever order the rows came in.
    std::ranges::stable_sort(steps, {}, [](auto& step) { return step->ShopId(); });
    sections[i++]->Show(Step, List<Ref<DataShop>>(steps), purchases);
  }
}

void ShopPackagePage::CheckPackageScroll() {
  const Box& list = _scroll->Content();
  const bool isLong =
      list.GetNode().Children().size() >= 3 && list.Size().y >= longPackageList && _scroll->Range().y > 0;
  const float position = _scroll->VerticalPosition();
  // On a long list, position 0.05 leaves only the up button, 0.95 only the down button, and 0.5
  // shows both.
  _down->GetNode().SetActive(isLong && position > 0.1f);
  _up->GetNode().SetActive(isLong && position < 0.9f);
}

void ShopPackagePage::Scroll(float direction) {
  const float from = _scroll->VerticalPosition();
  // Positions run from 0 to 1, so a step of 1 goes right to the end when there is little to
  // scroll. The clamp below stops a larger step there: from 0.9, a step of 0.3 ends at 1.
  const float step =
      _scroll->Range().y < longPackageList ? 1 : GlobalConfigMaster::GetFloat(E_GlobalConfig::ShopPackageScrollStep);
  Tween(this, 0.2f,
        [this, from, way = direction * step](float t) {
          _scroll->SetNormalizedPosition({0, std::clamp(from + way * t, 0.f, 1.f)});
        })
      .On(Clock::Real)
      .OnEnd([this] { CheckPackageScroll(); });
}
