#include "ui/shop/ShopPanelPackageCarousel.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/AccountRecords.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Color.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/util/WeightedChoice.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/item/RewardMaster.h"
#include "master/shop/ShopMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/SelectButtonPopup.h"
#include "ui/reward/odds/TreasureProbDetailPopup.h"

namespace {
constexpr size_t mostLargeRewardCells = 5;

int32_t PackageToShowFirst(const List<Ref<ShopPackageCarouselData>>& onSale) {
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::PackageRandomShow) != 1) return 0;
  WeightedChoice<int32_t> choice;
  for (int32_t i = 0; i < onSale.Count(); ++i) {
    if (int32_t weight = onSale[size_t(i)]->Data->CustomValue(); weight > 0) choice.Add(i, weight);
  }
  return choice.Count() > 1 ? choice.Choice().first : 0;
}
}  // namespace

int32_t ShopPackageCarouselData::BuyCount() const {
  const bool byId = GlobalConfigMaster::GetInt(E_GlobalConfig::ShopLimitedFix) == 1;
  const auto keys = Data->Master()->GetPurchaseKeysAll();
  auto own = PlaySession::CurrentUser()->IAP().Where(
      [&](auto& paid) { return byId ? paid->ShopId == Data->ShopId() : keys.Contains(paid->Key); });
  return Data->BuyCountForLimited(own.Select([](auto& paid) { return paid->Ts; }));
}

bool ShopPackageCarouselData::IsSoldOut() const { return Data->LimitCount() >= 1 && BuyCount() >= Data->LimitCount(); }

bool ShopPackageCarouselData::NeedsEarlierStep() const {
  const Ref<ShopMaster>& row = Data->Master();
  return row->StepUp >= 1 && PlaySession::CurrentUser()->GetPurchaseCount(row->StepUp) == 0;
}

bool ShopPanelPackageCarousel::InitPackage(E_ShopItemType type, const List<Ref<DataShop>>& rows) {
  List<Ref<ShopPackageCarouselData>> entries;
  for (auto& row : rows) {
    if (row->IsShow()) entries.Add(New<ShopPackageCarouselData>(row));
  }
  if (entries.empty()) return false;

  if (type == E_ShopItemType::Step) {
    UpdateData(entries, entries.Where([](auto& step) { return step->BuyCount() > 0; }).Count(), true);
    return true;
  }
  auto list = entries.Where([](auto& entry) { return !entry->IsSoldOut(); });
  const int32_t selected = PackageToShowFirst(list);
  for (auto& entry : entries) {
    if (entry->IsSoldOut()) list.Add(entry);
  }
  UpdateData(list, selected, true);
  return true;
}

void ShopPanelPackageCarouselItem::Awake() {
  ButtonClickEventHelper::OnClickEvent(_button).Subscribe(this, [this] { Press(); });
  ButtonClickEventHelper::OnClickEvent(_infoButton).Subscribe(this, [this] { return ShowOddsAsync(); });
}

void ShopPanelPackageCarouselItem::UpdatePosition(float position) {
  CarouselCell::UpdatePosition(position);
  const float scale = 1 - 0.3f * std::abs(position - 0.5f);
  GetNode().SetLocalScale({scale, scale, 1});
}

void ShopPanelPackageCarouselItem::UpdateContent(const Ref<ShopPackageCarouselData>& entry) {
  _data = entry;
  const Ref<DataShop>& row = entry->Data;
  ShowRewards(*New<DataRewardGroup>(row->TargetId()));
  _price->SetText(row->LocalizePrice());
  if (auto color = Color::Parse(row->Icon())) {
    color->A = GlobalConfigMaster::GetFloat(E_GlobalConfig::PackageColorAlpha);
    for (auto& frame : _frameForColors) frame->SetColor(*color);
  }
  _newmark->SetActive(row->IsNew());
  ShowLimit();
  _remainTime->SetText(row->GetEndTime());
  _text->SetText(row->Name());
  _costRoot->SetActive(!entry->NeedsEarlierStep());
  _needToStepRoot->SetActive(entry->NeedsEarlierStep());
}

void ShopPanelPackageCarouselItem::ShowRewards(const DataRewardGroup& group) {
  const bool hasChest = bool(group.Rewards().Find([](auto& reward) { return bool(reward->TreasureData()); }));
  UIExtension::SetActive(_infoButton, hasChest && App::Firebase()->Remote()->GlobalInt()->DisablePackageProb != 1);

  const auto& rewards = group.RewardsForDisplay();
  const bool isCompact = rewards.size() > mostLargeRewardCells;
  _root->SetActive(!isCompact);
  _countOverRoot->SetActive(isCompact);
  const auto cells = isCompact ? _overCountCaches.Resize(_countOverTemplate, rewards.size())
                               : _caches.Resize(_template, rewards.size());
  for (size_t i = 0; i < cells.size(); ++i)
    cells[i]->InitializeAsync(rewards[i], {.AsChest = true, .TellsOdds = !isCompact, .AlwaysCounted = true}).Forget();
}

void ShopPanelPackageCarouselItem::ShowLimit() {
  const int32_t limit = _data->Data->LimitCount();
  UIExtension::SetActive(_limitType, limit >= 1);
  UIExtension::SetActive(_limitCount, limit >= 1);
  _completeRoot->SetActive(_data->IsSoldOut());
  if (limit < 1) return;
  _limitType->SetText(Localize::WithArgs(Localize::Get("LimitCount" + ToText(_data->Data->LimitType())), limit));
  UIExtension::Set(_limitCount, E_Localize::AvailableBuyCount, _data->Data->LeftOfLimit(_data->BuyCount()), limit);
}

Task<> ShopPanelPackageCarouselItem::ShowOddsAsync() {
  if (!_data) co_return;
  const auto chests = RewardMaster::By<&RewardMaster::GroupKey>(_data->Data->TargetId()).Where([](auto& reward) {
    return reward->ItemType == ToText(E_ItemType::Treasure);
  });
  if (chests.empty()) co_return;

  const std::string title = Localize::Get(E_Localize::TreasureProbTitle);
  if (chests.size() == 1) co_return co_await OpenWindow<TreasureProbDetailPopup>(title, chests[0]->TargetId);

  List<std::string> names;
  while (names.size() < chests.size())
    names.Add(Localize::GetWithArgs(E_Localize::TreasureBoxNameIndexFormat, names.Count() + 1));
  const int32_t choice = co_await OpenWindow<SelectButtonPopup>(title, names, -1);
  if (choice < 0) co_return;
  const int32_t group = chests[size_t(choice)]->TargetId;
  co_await OpenWindow<TreasureProbDetailPopup>(Localize::Get(Format("TreasureName_{0}", group), title), group);
}
