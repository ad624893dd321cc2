/*
 * Lists the monthly passes, sells those that aren't running and hands out the daily reward of
 * those that are. A row holds either a running pass or just the data of one for sale, and this
 * decides whether a click claims or buys. After a purchase the row is initialised again with the
 * running pass, so the next click on it claims. Both ways return the rewards given, or nothing,
 * and ClickAsync saves the progress before it shows them.
 */
#include "ui/shop/passes/MonthlyFeePopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/shop/DataAccountSkill.h"
#include "domain/data/shop/DataMonthlyFee.h"
#include "domain/data/shop/DataShop.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/PlaySession.h"
#include "domain/store/PurchaseDelivery.h"
#include "domain/userdata/buff/UserMonthlyFeeModel.h"
#include "domain/userdata/buff/UserMonthlyFeeUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/log/E_LogEvent.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "engine/core/TimeSpan.h"
#include "engine/core/Waits.h"
#include "framework/util/FlagScope.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "master/shop/MonthlyFeeMaster.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"
#include "ui/main/PanelManager.h"
#include "ui/reward/RewardListView.h"
#include "ui/shop/ShopProcess.h"

namespace {

List<Ref<MonthlyFeeMaster>> ListedMonthlyPasses() {
  return MonthlyFeeMaster::GetList().Where([](auto& row) { return row->IsShow != 0; });
}

// An expired pass gives null just like one never bought, so callers need a single test to tell
// claiming from buying.
Ref<UserMonthlyFeeModel> RunningMonthlyPass(int32_t key) {
  auto pass = New<UserMonthlyFeeUseCase>()->GetModel(key);
  return pass && pass->IsActive() ? pass : nullptr;
}
}  // namespace

void MonthlyFeePopupItemSkill::Initialize(const DataAccountSkill& skill) { _title->SetText(skill.Desc()); }

Task<> MonthlyFeePopupItem::InitializeAsync(Ref<DataMonthlyFee> data, bool isActive) {
  _data = data;
  _title->SetText(data->Name());
  const auto skills = data->Skills();
  const auto lines = _caches.Resize(_skillTemplate, skills.size());
  for (size_t i = 0; i < lines.size(); ++i) lines[i]->Initialize(*skills[i]);
  co_await _rewardDirect->InitializeAsync(data->RewardDirect()->RewardsForDisplay());
  co_await _rewardDaily->InitializeAsync(data->RewardDaily()->RewardsForDisplay());

  UIExtension::SetActive(_deactiveText, !isActive);
  UIExtension::SetActive(_remainTime, isActive);
  _activeMark->SetActive(isActive);
  _priceGround->SetActive(!isActive);
  // A running pass has no price to show; UpdateView writes its button text instead.
  if (isActive) co_return;
  const auto row = New<DataShop>(data->Master()->ShopId);
  const bool isMoney = row->PayType() == E_PayType::Purchase;
  // A purchase for money shows the store's localized price, other kinds of payment the plain
  // number.
  UIExtension::Set(_txtBuy, E_Localize::MonthlyPopupBuy, isMoney ? row->LocalizePrice() : std::to_string(row->Price()));
}

Task<> MonthlyFeePopupItem::InitializeAsync(Ref<UserMonthlyFeeModel> model) {
  _model = model;
  // The shared part comes first, with the active flag set, so that the remaining time is visible
  // before the countdown writes to it.
  co_await InitializeAsync(model->Data(), true);
  _countdown = Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { ShowTime(); });
  // Draws the time at once, without waiting for the first tick.
  ShowTime();
}

void MonthlyFeePopupItem::ShowTime() {
  const auto passes = New<UserMonthlyFeeUseCase>();
  // Has to precede the reading of the end, which goes by the model's id.
  if (!_model->IsActive()) _model = passes->GetModel(_model->Id());  // the next one may have begun
  const TimeSpan left = passes->GetEnd(_model->Id()) - App::Ntp()->UtcNow();
  _remainTime->SetText(ProjectUtil::GetD_DayShort(left));
  UpdateView();  // a day may have begun
  // Stops the ticking once no time is left; the text and the button have been drawn a last time by
  // then.
  if (left.TotalSeconds() <= 0) _countdown.Dispose();
}

void MonthlyFeePopupItem::UpdateView() {
  // A row whose pass isn't running has no model, and its button keeps the price.
  if (!_model) return;
  const bool isDue = _model->IsDailyReward(App::Ntp()->UtcNow());
  _buttonLock->SetActive(!isDue);
  _btn_Reward->SetGives(isDue);
  // With 4 stamps the text gets 5, the number of the next reward. After a claim it moves on at
  // once, while the button is locked until that reward is due.
  UIExtension::Set(_txtBuy, E_Localize::MonthlyPopupDailyReward, _model->RewardStamps().Count() + 1);
}

// Looks at the same listed passes as the window does, so a hidden pass never reports a claim, and
// stops at the first that is due.
bool MonthlyFeePopup::IsClaimDue() {
  return bool(ListedMonthlyPasses().Find([](auto& row) {
    const auto pass = RunningMonthlyPass(row->Key);
    return pass && pass->IsDailyReward(App::Ntp()->UtcNow());
  }));
}

Task<> MonthlyFeePopup::ShowAsync() {
  size_t made = 0;
  for (auto& row : ListedMonthlyPasses()) {
    // Rows take the templates in turn: with two templates, the third row copies the first again.
    // There must be at least one, since the size is the divisor.
    Node& model = _templates.at(made++ % _templates.size())->GetNode();
    const Handle<MonthlyFeePopupItem> item = model.CopyTo(*model.Parent())->Get<MonthlyFeePopupItem>();
    const auto pass = RunningMonthlyPass(row->Key);
    co_await (pass ? item->InitializeAsync(pass) : item->InitializeAsync(New<DataMonthlyFee>(row), false));
    // Switched on after it has been filled, so the wait above doesn't leave a half-filled row in
    // sight.
    item->GetNode().SetActive(true);
    item->OnClick().Subscribe(this, [this, item] { return ClickAsync(item); });
  }
  UIExtension::FitHeight(*_scroll, 1280);
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btn_close, "se_close").First(), -1);

  CurrencyView::ShowAbove(*this);
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

Task<> MonthlyFeePopup::ClickAsync(Handle<MonthlyFeePopupItem> item) {
  // One flag serves all rows: while a purchase or a save is under way, a click on another row is
  // dropped too.
  if (_isShopProcess) co_return;
  std::optional<Rewards> given;
  {
    // The inner block ends the flag's life after the cloud save and before the reward window, so
    // the rows react again while the rewards are shown.
    const FlagScope busy(_isShopProcess);
    if (item->Model()) {
      given = Claim(item->Model());
      item->UpdateView();
    } else {
      const Ref<DataMonthlyFee> data = item->Data();
      given = co_await BuyAsync(data);
      // Looked up even if BuyAsync returned nothing, because a pending purchase may have brought
      // the pass; the row then changes without a reward window.
      const auto running = RunningMonthlyPass(data->Id());
      if (running && item) co_await item->InitializeAsync(running);  // the window may have been closed meanwhile
    }
    if (!given) co_return;
    co_await IBattleProgress::Current().SaveToCloud();
  }
  App::Sound()->PlaySe("se_get_monthly");
  co_await PanelManager::Instance()->ShowRewardMulti(PanelManager::AboveWindows(), *given, "", true);
}

Task<std::optional<MonthlyFeePopup::Rewards>> MonthlyFeePopup::BuyAsync(Ref<DataMonthlyFee> data) {
  if (RunningMonthlyPass(data->Id())) co_return std::nullopt;  // a pending purchase has brought it meanwhile
  const auto row = New<DataShop>(data->Master()->ShopId);
  if (!row->Master()) co_return std::nullopt;
  const auto result = co_await ShopProcessBase::Create(row)->ProcessAsync(false);
  if (!result.Success) co_return std::nullopt;

  // The payment went through, so a pass that can't be found is reported to the player and not
  // passed over in silence.
  if (!New<UserMonthlyFeeUseCase>()->GetModel(data->Id())) {
    PopupExtension::ShowOk(App::Popup(), E_Localize::SYSTEM_ERROR_UNKNOWN).Forget();
    co_return std::nullopt;
  }
  // Presents are given here only when the pass wasn't bought with money; doing it for money too
  // would give them twice.
  if (row->PayType() != E_PayType::Purchase) co_return PurchaseDelivery::GivePassPresents(*row->Master());

  // For money they have come with the pass, as the last of its goods.
  const auto& goods = result.RewardItems.Items();
  // With 5 goods and 2 direct rewards, the last 2 are shown. The smaller of both sizes keeps the
  // start of the range inside the list.
  const size_t count = std::min(goods.size(), data->RewardDirect()->Rewards().size());
  co_return Rewards(std::vector(goods.end() - std::ptrdiff_t(count), goods.end()));
}

std::optional<MonthlyFeePopup::Rewards> MonthlyFeePopup::Claim(const Ref<UserMonthlyFeeModel>& pass) const {
  // Checked again at the click, as the row may have been drawn earlier. Without a due reward it
  // ends silently, so the message about the clock appears just when there was something to claim.
  if (!pass->IsDailyReward(App::Ntp()->UtcNow())) return std::nullopt;
  if (!App::Ntp()->IsValid()) {
    PopupExtension::ShowOk(App::Popup(), E_Localize::InvalidTime).Forget();
    return std::nullopt;
  }

  const Rewards rewards = New<DataRewardGroup>(pass->Data()->Master()->RewardDaily)->Rewards();
  New<RewardUseCase>(PlaySession::CurrentUser(), PlaySession::CurrentHero())
      ->Apply(rewards, RewardUseCase::Origin::Bought);
  // The stamp records this claim and must be added before the pass is updated. The log below then
  // counts it as well: the first claim is logged with 1.
  pass->AddRewardStamp(App::Ntp()->UnixTimeMs());
  New<UserMonthlyFeeUseCase>()->Update(pass);
  New<UserLogUseCase>()->GetItem(E_LogEvent::MonthlyFee, rewards, {pass->Id(), pass->RewardStamps().Count()});
  if (App::Session()) App::Session()->RenewAccountSkill();  // another pass may have ended
  return rewards;
}
