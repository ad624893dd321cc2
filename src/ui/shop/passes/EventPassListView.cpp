/*
 * Draws the steps of a pass as scrolling rows with one free and up to two paid cells, and holds
 * the rules for what a cell demands. The list puts the model and the points into a shared context
 * before it makes rows, and rows read that context whenever they are drawn. A click on a cell goes
 * through the context's subject to whoever subscribed to the list.
 */
#include "ui/shop/passes/EventPassListView.h"

#include <algorithm>
#include <cmath>

#include "domain/data/mission/DataEventPass.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/userdata/mission/UserEventPassModel.h"
#include "engine/ui/layout/Layout.h"
#include "master/define/MissionEnums.h"
#include "ui/reward/RewardIconView.h"

int32_t EventPassCell::RewardId() const {
  return ItemIndex == 1 ? Master->RewardGold : ItemIndex == 2 ? Master->RewardGold2 : Master->Reward;
}

E_EventPassRewardGoldType EventPassCell::Type() const {
  if (ItemIndex == 0) return E_EventPassRewardGoldType::Free;
  return ParseEnum<E_EventPassRewardGoldType>(ItemIndex == 1 ? Master->RewardGoldType : Master->RewardGoldType2,
                                              E_EventPassRewardGoldType::Pass);
}

bool EventPassCell::ShowsLock() const {
  return Type() == E_EventPassRewardGoldType::Pass || Type() == E_EventPassRewardGoldType::Pass2;
}

bool EventPassCell::NeedsPass() const {
  return ShowsLock() || (ItemIndex == 2 && EventPassCell{Master, 1}.Type() == E_EventPassRewardGoldType::Pass);
}

bool EventPassCell::NeedsAdvert() const {
  return ItemIndex != 0 && EventPassCell{Master, 1}.Type() == E_EventPassRewardGoldType::Ads;
}

Observable<>& EventPassListViewItemChild::OnClick() { return _button->OnClick(); }

Task<> EventPassListViewItemChild::InitializeAsync(EventPassCell cell, bool isRewarded, bool havePass) {
  _cell = cell;
  // The component may have shown another step before, so old marks go first. The new ones are set
  // before the wait for the icon.
  ClearMark();
  const auto rewards = New<DataRewardGroup>(cell.RewardId())->RewardsForDisplay();
  GetNode().SetActive(!rewards.empty());
  if (rewards.empty()) co_return;

  if (isRewarded) {
    Rewarded();
  } else {
    _lockMark->SetActive(cell.ShowsLock() && !havePass);
    _adsMark->SetActive(cell.Type() == E_EventPassRewardGoldType::Ads);
  }
  co_await _rewardIconView->InitializeAsync(rewards[0], {.AsChest = true});
}

void EventPassListViewItemChild::SetDue(bool isDue) { _button->SetGives(isDue); }

void EventPassListViewItemChild::ClearMark() {
  for (auto& mark : {_lockMark, _adsMark, _rewarded}) mark->SetActive(false);
  _button->SetInteractable(true);
}

void EventPassListViewItemChild::Rewarded() {
  // Must come first, because it makes the button interactable again.
  ClearMark();
  _rewarded->SetActive(true);
  _button->SetInteractable(false);
}

void EventPassListViewItem::OnCreated(const Ref<EventPassRewardMaster>&, int32_t) {
  for (auto& child : {_freeItem, _goldItem1, _goldItem2}) {
    // The cell is read at the click, not at the subscription, so it is right after the row has
    // moved on to another step.
    child->OnClick().Subscribe(this, [this, child] { Context()->Clicks.Send(child->Cell()); });
  }
}

void EventPassListViewItem::UpdateData(const Ref<EventPassRewardMaster>& step) {
  const UserEventPassModel& pass = *Context()->Model;
  const DataEventPass& data = *pass.Data();
  const bool isLocked = Context()->Point < step->NeedPoint;
  _lock->SetActive(isLocked);
  for (auto& mark : _activeMark) mark->SetActive(!isLocked);
  _currentCount->SetText(data.GetCurrentStatusText(Context()->Point, step->NeedPoint));
  _staticNeedCount->SetText(data.NeedPointText());
  _staticNeedCount->GetNode().SetActive(!_staticNeedCount->GetText().empty());
  // For a UserLevel pass, step 3 with a NeedPoint of 50 shows 50; for other types it shows 3.
  _currentLevel->SetText(
      std::to_string(data.EventPassType() == E_EventPassType::UserLevel ? step->NeedPoint : step->Index));

  const auto fill = [&](EventPassListViewItemChild& child, int32_t line) {
    const EventPassCell cell{step, line};
    // The free line asks about item 1 too, which changes nothing, as a free cell needs no pass.
    const bool isRewarded = pass.IsRewarded(step->Index, line), havePass = pass.IsHavePassItem(line == 2 ? 2 : 1);
    child.InitializeAsync(cell, isRewarded, havePass).Forget();
    child.SetDue(!isLocked && !isRewarded && !cell.NeedsAdvert() && (havePass || !cell.NeedsPass()));
  };
  fill(*_freeItem, 0);
  fill(*_goldItem1, 1);
  _secondLine->SetActive(data.PassItemId2() != 0);
  if (data.PassItemId2() != 0) fill(*_goldItem2, 2);
}

void EventPassListView::FitRows() {
  Box& row = *Box::Of(*OwnTemplate());
  Box& window = GetNode().GetAbove<ScrollView>()->GetBox();
  Layout::Settle(window);
  // Kept from the first call, since the template has a fitted height afterwards.
  if (_rowHeight == 0) _rowHeight = row.Size().y;
  // A window of 1000 and a row of 180 give 5.56, rounded to 6 rows of about 167. The lower bound
  // of 1 prevents a division by zero when the window is less than half a row high.
  row.SetHeight(window.Size().y / std::max(1.0f, std::round(window.Size().y / _rowHeight)));
}

Task<> EventPassListView::InitializeAsync(Ref<UserEventPassModel> model) {
  _shared->Model = model;
  _shared->Point = model->Point();
  const auto& steps = model->Data()->RewardMasters();
  Initialize(_shared);
  FitRows();
  SetList(steps);
  // The count serves as an index, which relies on steps sorted by NeedPoint: with 5 reached, the
  // list goes to index 4.
  const int32_t reached = steps.Where([&](auto& step) { return model->Point() >= step->NeedPoint; }).Count();
  if (reached >= 2) ScrollTo(reached - 1, {.Mode = ScrollSnapMode::TopLeft});
  co_return;
}

void EventPassListView::ShowFirstWaiting() {
  const auto waiting = _shared->Model->WaitingRewards();
  if (waiting.empty()) return;
  ScrollTo(_shared->Model->Data()->RewardMasters().IndexOf(waiting.First()), {.Mode = ScrollSnapMode::TopLeft});
}
