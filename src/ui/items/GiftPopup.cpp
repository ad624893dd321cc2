/*
 * Lists the gifts that are to be shown, the latest start first, and grants one when its row is
 * clicked. The rows send their clicks through the context they share with the list, and OpenAsync
 * receives them. It marks the gift as opened in the user data, then has the rewards applied,
 * logged and shown one after the other.
 */
#include "ui/items/GiftPopup.h"

#include <charconv>

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/social/GiftManager.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/Format.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "ui/kit/ShowUntilClosed.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/PanelManager.h"
#include "ui/reward/EarnedRewards.h"

namespace {

void LogGift(const DataRemoteGiftEntity& gift) {
  const std::string& id = gift.GiftId();
  int32_t number = 0;
  auto [end, error] = std::from_chars(id.data(), id.data() + id.size(), number);
  // The whole id must be a number. "120" is logged as 120, while "120a" stops the parser before
  // the end and is logged without a number, as is one too large for 32 bits.
  const bool isNumber = error == std::errc() && end == id.data() + id.size();
  New<UserLogUseCase>()->GetItem(E_LogEvent::Gift, gift.RewardGroups()->Rewards(),
                                 isNumber ? LogExtras{number} : LogExtras());
}

Task<> GrantGiftAsync(Ref<DataRemoteGiftEntity> gift) {
  if (!gift->RewardGroups() || gift->RewardGroups()->Rewards().empty()) co_return;
  const auto rewards = gift->RewardGroups()->Rewards();
  // Taken before the rewards are applied, because they can raise the user's level and the last
  // step compares the two.
  const int32_t levelBefore = PlaySession::CurrentUser()->Level();
  using enum RewardUseCase::Origin;
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())
      ->ApplyAndSave(gift->RewardGroups(), gift->IsIAP() ? Bought : Earned);
  LogGift(*gift);
  const int32_t level = PlaySession::CurrentUser()->Level();
  // With a GiftMultiCount of 3, three rewards are shown one by one, and four are shown together.
  if (rewards.Count() > GlobalConfigMaster::GetInt(E_GlobalConfig::GiftMultiCount)) {
    co_await PanelManager::Instance()->ShowRewardMulti(PanelManager::AboveWindows(), rewards, "", true);
  } else {
    for (auto reward : rewards) co_await PanelManager::Instance()->ShowReward(PanelManager::AboveWindows(), reward, "");
  }
  if (level > levelBefore) co_await EarnedRewards::ShowUserLevelUp(levelBefore, level, PanelManager::AboveWindows());
}

}  // namespace

void GiftPopupListViewItem::OnCreated(const Data& data, int32_t index) {
  ListItemViewAnimation::OnCreated(data, index);
  OnClick().Subscribe(this, [this] { Context()->SubjectClick.Send(this); });
}

void GiftPopupListViewItem::UpdateData(const Data& data) {
  _data = data;
  UIExtension::Set(_desc, Gift()->GetDescShort());
  UIExtension::Set(_remain, ProjectUtil::GetD_DayShort(Gift()->EndTime() - App::Ntp()->UtcNow()));
  _rewarded->SetActive(data->IsOpened);
  _button->SetGives(!data->IsOpened);
  const auto& group = Gift()->RewardGroups();
  const auto rewards = group ? group->RewardsForDisplay() : List<Ref<DataRewardItem>>();
  UIExtension::SetActive(_rewardIconView, !rewards.empty());
  if (!rewards.empty()) _rewardIconView->InitializeAsync(rewards.First(), {.AsChest = true}).Forget();
  // The icon shows the first reward and this badge counts the others, so four rewards read "+3".
  _more->SetActive(rewards.Count() > 1);
  UIExtension::Set(_moreCount, Format("+{0}", rewards.Count() - 1));
}

void GiftPopupListViewItem::Opened() {
  // Noted in the row's data too, so the gift still counts as opened when UpdateData draws it
  // again.
  _data->IsOpened = true;
  _rewarded->SetActive(true);
  _button->SetGives(false);
}

Task<> GiftPopupListView::InitializeAsync(List<Ref<GiftPopupListData>> gifts) {
  // Initialize runs only while there is no context, so a second call just replaces the list.
  if (!Context()) Initialize();
  SetList(gifts);
  co_return;
}

Task<> GiftPopup::ShowAsync() {
  const auto user = PlaySession::CurrentUser();
  auto gifts = App::Gift()->Gifts().Where([](auto& gift) { return gift->IsShow(); });
  // The negated ticks turn an ascending sort into one with the latest start first.
  gifts.SortBy([](auto& gift) { return -gift->StartTime().Ticks(); });
  co_await _listView->InitializeAsync(
      gifts.Select([&](auto& gift) { return New<GiftPopupListData>(gift, user->IsGiftOpened(gift->GiftId())); }));
  _listView->OnClick().Subscribe(this, [this](const Handle<GiftPopupListViewItem>& row) { return OpenAsync(row); });
  CurrencyView::ShowAbove(*this);
  co_await ShowUntilClosed(this, _btn_close);
}

Task<> GiftPopup::OpenAsync(Handle<GiftPopupListViewItem> row) {
  // Clicks are dropped until the rewards of the gift before have been shown.
  if (_isBusy) co_return;
  const FlagScope busy(_isBusy);
  const auto gift = row->Gift();
  const auto user = PlaySession::CurrentUser();
  // Only a true answer leads to a grant. The user is updated before the rewards are applied, so
  // the opened mark is never behind them.
  if (user->GiftOpen(gift->GiftId())) {
    New<UserDataUseCase>()->Update(user);
    row->Opened();
    co_await GrantGiftAsync(gift);
  }
  // Outside the branch, so the long description also opens for a gift that was opened earlier.
  if (gift->IsLongDesc()) PopupExtension::ShowOkText(App::Popup(), gift->Desc(), 32).Forget();
}
