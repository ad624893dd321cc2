/*
 * Shows one event pass over the screen and joins its list, its buy buttons and the object that
 * carries out claims and purchases. Clicks are wired once in Awake, and their handlers look up the
 * model and the claims object when pressed, so ShowAsync can replace both for a new showing. A
 * change signal from the claims object then refreshes the buttons, the waiting count and the rows.
 */
#include "ui/shop/passes/EventPassPanel.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/time/NTP.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/data/mission/DataEventPass.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/shop/DataShop.h"
#include "domain/userdata/mission/UserEventPassModel.h"
#include "engine/core/Format.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/main/BattleUI.h"
#include "ui/main/side/EventSelection.h"
#include "ui/shop/passes/EventPassClaims.h"
#include "ui/shop/passes/EventPassListView.h"

// Both are defined here, where EventPassClaims and the views are complete types; the header only
// declares them.
EventPassPanel::EventPassPanel() = default;
EventPassPanel::~EventPassPanel() = default;

void EventPassPanel::VisitFields(FieldVisitor& visitor) {
  FullScreenPanel::VisitFields(visitor);
  // A handle added to the header has to be listed here as well, or the visitor doesn't reach it.
  EACH(FIELDS_ONE, _title, _tip, _txtGold, _passPrice, _passPrice2, _endText, _point, _btn_pass, _btn_pass2, _btn_info,
       _pointIcon, _myPointRoot, _timerRoot, _secondHeader, _passButtons, _waiting, _waitingCount, _rewardListView)
}

Task<> EventPassPanel::Open(Ref<UserEventPassModel> model) {
  return PanelManager::Instance()->Show<EventPassPanel>(model);
}

void EventPassPanel::Awake() {
  _rewardListView->OnClick().Subscribe(this, [this](EventPassCell cell) { return _claims->ClaimAsync(cell); });
  ButtonClickEventHelper::OnClickEvent(_close, "se_close").Subscribe(this, [this] { return HideAsync(); });
  ButtonClickEventHelper::OnClickEvent(_btn_info).Subscribe(
      this, [this] { return PopupExtension::ShowOkText(App::Popup(), _model->Data()->InfoDesc(), 42); });
  ButtonClickEventHelper::OnClickEvent(_waiting).Subscribe(this, [this] { _rewardListView->ShowFirstWaiting(); });
  ButtonClickEventHelper::OnClickEvent(_btn_pass).Subscribe(this, [this] { return _claims->BuyAsync(1); });
  ButtonClickEventHelper::OnClickEvent(_btn_pass2).Subscribe(this, [this] { return _claims->BuyAsync(2); });
}

Task<> EventPassPanel::ShowAsync(Ref<UserEventPassModel> model) {
  Begin();
  _model = model;
  _claims = New<EventPassClaims>(model);
  _claims->OnChange().Subscribe(this, [this] {
    // The order matters: hiding bought buttons can change the height of the list's window, which
    // FitRows then measures, and UpdateViews redraws the rows last.
    SetPassButtons();
    CountWaiting();
    _rewardListView->FitRows();
    _rewardListView->UpdateViews();
    if (auto ui = BattleUI::Instance()) EventSelection::CheckEventNew(*ui);
  });
  ShowFacts();
  SetPassButtons();
  CountWaiting();
  // Comes after the buttons are set, because the list measures its window while it initialises.
  // The panel fades in once this is done.
  co_await _rewardListView->InitializeAsync(model);
  co_await FadeInAsync();
}

void EventPassPanel::ShowFacts() {
  const DataEventPass& data = *_model->Data();
  _title->SetText(data.Name());
  _tip->SetText(data.Tip());
  UIExtension::Set(_txtGold, data.PassItemId() != 0 ? E_Localize::EventPassBuyComplete : E_Localize::EventPassGold);
  _secondHeader->SetActive(data.PassItemId2() != 0);
  UIExtension::SetActive(_btn_info, !data.InfoDesc().empty());

  _myPointRoot->SetActive(data.EventItemId() != 0);
  UIExtension::Set(_point, _model->Point());
  // A pass without an event item has no icon to load, and its points stay hidden, though their
  // text is set.
  if (data.EventItemId() >= 1) UIExtension::LoadIcon(_pointIcon, New<DataItem>(data.EventItemId(), 0));
  _timerRoot->SetActive(data.End() != 0);
  // Without an end there is no date to count down to, so the endless text is used, even though an
  // end of 0 also hides the timer.
  _endText->SetText(data.End() < 1 ? Localize::Get(E_Localize::EventPassEndless)
                                   : ProjectUtil::GetRemainTime(data.EndDate(), App::Ntp()->UtcNow()));
}

void EventPassPanel::CountWaiting() const {
  const int32_t count = _model->WaitingRewards().Count();
  _waiting->GetNode().SetActive(count > 0);
  _waitingCount->SetText(Format(Localize::Get("EventPassToClaim"), count));
}

void EventPassPanel::SetPassButtons() const {
  SetPassButton(1, _btn_pass, _passPrice);
  SetPassButton(2, _btn_pass2, _passPrice2);
  _passButtons->SetActive(_claims->IsOnOffer(1) || _claims->IsOnOffer(2));
}

void EventPassPanel::SetPassButton(int32_t line, const Handle<Button>& button, const Handle<Text>& price) const {
  button->GetNode().SetActive(_claims->IsOnOffer(line));
  // If the shop id leads to no row, the price text is left as it was.
  if (auto row = New<DataShop>(_claims->ShopIdOf(line)); row->Master()) price->SetText(row->LocalizePrice());
}
