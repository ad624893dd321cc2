/*
 * Three components keep the badge of the side button on their node and open a window when it is
 * pressed. Initialising sets the badge first, then replaces the subscriptions of an earlier call,
 * so that a second call doesn't make one press open two windows. The presses come through
 * TakeSideButton, which also sets the caption. OpenAsync waits for its window and then puts the
 * badge out. The advert and monthly buttons also work their badge out again on a new day, while
 * the growth button does so when CheckNew is called.
 */
#include "ui/shop/passes/PassButtons.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "battle/missions/EventPassHandler.h"
#include "battle/missions/EventPassManager.h"
#include "battle/root/BattleManager.h"
#include "battle/rules/BuffAdsManager.h"
#include "domain/data/mission/DataEventPass.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/buff/UserBuffAdsModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/mission/UserEventPassModel.h"
#include "domain/userdata/recovery/UserDailyTicketModel.h"
#include "domain/userdata/recovery/UserDailyTicketUseCase.h"
#include "engine/ui/widgets/Text.h"
#include "framework/network/ConnectingCounter.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Localize.h"
#include "master/define/MissionEnums.h"
#include "master/mission/EventPassRewardMaster.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/SelectButtonPopup.h"
#include "ui/main/PanelManager.h"
#include "ui/main/side/SideMenu.h"
#include "ui/shop/passes/BuffAdsPopup.h"
#include "ui/shop/passes/EventPassPanel.h"
#include "ui/shop/passes/MonthlyFeePopup.h"

namespace {
/// Names the side button of this view, and gives its presses.
Observable<>& TakeSideButton(const Component& view, E_Localize caption) {
  SideButton& button = *view.Get<SideButton>();
  button.Label()->SetKey(ToText(caption));
  return button.IsWired() ? button.Button()->OnClick() : button.Clicks();
}

List<Ref<UserEventPassModel>> GrowthPasses() {
  return BattleManager::Instance()
      ->EventPassManager()
      ->GetByEventType(E_EventPassType::UserLevel)
      .Select([](auto& handler) { return Ref<UserEventPassModel>(handler->Model()); });
}

// True if at least one step has been reached by points and isn't rewarded under index 0. With 30
// points an unclaimed step that needs 20 counts, and one that needs 40 doesn't.
bool HasFreeStepDue(const Ref<UserEventPassModel>& pass) {
  return bool(pass->Data()->RewardMasters().Find(
      [&](auto& step) { return pass->Point() >= step->NeedPoint && !pass->IsRewarded(step->Index, 0); }));
}
}  // namespace

void BuffAdsButton::Initialize(Ref<BuffAdsManager> manager) {
  _manager = std::move(manager);
  _dispose.Dispose();
  CheckNew();
  _dispose.Add(_manager->OnEnd().Subscribe(this, [this](Ref<UserBuffAdsModel>) { CheckNew(); }));
  // CheckNew looks for buffs that could be started, so it wouldn't light up for a raise. This
  // event therefore sets the badge itself.
  _dispose.Add(
      _manager->OnCanLevelUp().Subscribe(this, [this](Ref<UserBuffAdsModel>) { Get<SideButton>()->SetNew(true); }));
  _dispose.Add(PlaySession::CurrentUser()->OnNewDay().Subscribe(this, [this] { CheckNew(); }));
  _dispose.Add(TakeSideButton(*this, E_Localize::BuffAdsButton).Subscribe(this, [this] { return OpenAsync(); }));
}

// A buff counts if it isn't running at the present NTP time and has a daily ticket left. One that
// still runs doesn't count, however many tickets remain.
void BuffAdsButton::CheckNew() const {
  const auto tickets = New<UserDailyTicketUseCase>();
  Get<SideButton>()->SetNew(bool(_manager->Models().Find([&](auto& buff) {
    return !buff->IsActive(App::Ntp()->UnixTime()) && tickets->GetModel(buff->Key())->Current() > 0;
  })));
}

Task<> BuffAdsButton::OpenAsync() {
  co_await OpenWindow<BuffAdsPopup>(_manager);
  Get<SideButton>()->SetNew(false);
}

Task<> SideMonthlyButtonView::InitializeAsync() {
  auto markClaim = [this] { Get<SideButton>()->SetNew(MonthlyFeePopup::IsClaimDue()); };
  markClaim();
  _dispose.Dispose();
  _dispose.Add(PlaySession::CurrentUser()->OnNewDay().Subscribe(this, markClaim));
  _dispose.Add(TakeSideButton(*this, E_Localize::MonthlyFeeButtonName).Subscribe(this, [this] { return OpenAsync(); }));
  co_return;
}

Task<> SideMonthlyButtonView::OpenAsync() {
  co_await OpenWindow<MonthlyFeePopup>();
  Get<SideButton>()->SetNew(false);
}

Task<> SideGrowEventPassButtonView::InitializeAsync() {
  CheckNew();
  _dispose = TakeSideButton(*this, E_Localize::GrowEventPassButtonName).Subscribe(this, [this] { return OpenAsync(); });
  co_return;
}

void SideGrowEventPassButtonView::CheckNew() const {
  // The unlock is tested first, so while the content is locked the passes aren't searched at all.
  Get<SideButton>()->SetNew(PlaySession::IsUnlock(E_Contents::GrowEventPass) && GrowthPasses().Find(HasFreeStepDue));
}

Task<> SideGrowEventPassButtonView::OpenAsync() {
  const auto passes = GrowthPasses();
  // Without a pass this is -1 and the method ends below. A single pass gives 0 and opens without a
  // question.
  int32_t choice = passes.Count() - 1;
  if (passes.size() >= 2) {
    const auto rows = passes.Select([](auto& pass) {
      return SelectButtonEntity{pass->Data()->Name(), nullptr, HasFreeStepDue(pass), "", pass->NextPrizes()};
    });
    // The answer is an index into `passes`, from which the rows were made in the same order. A
    // negative one ends the method and leaves the badge as it was.
    choice = co_await OpenWindow<SelectButtonPopup>(Localize::Get(E_Localize::EventSelectPopupTitle), rows, -1);
  }
  if (choice < 0) co_return;

  // This lives until the coroutine ends, so it spans the wait for the panel.
  const Connecting connecting;
  co_await EventPassPanel::Open(passes[size_t(choice)]);
  Get<SideButton>()->SetNew(false);
}
