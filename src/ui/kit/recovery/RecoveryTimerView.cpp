/*
 * Shows a pool of points that refills with time. The model gives the stored points and their
 * stamp, a `PointRecoveryTimer` counts on from them, and its two streams drive the gauge and the
 * time text. A change of the model starts the count anew through `UpdatePoint`. How the gauge
 * looks is left to the two subclasses at the end.
 */
#include "ui/kit/recovery/RecoveryTimerView.h"

#include <algorithm>

#include "base/time/ProjectUtilTime.h"
#include "domain/data/reward/DataItem.h"
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "engine/core/Format.h"
#include "engine/core/TimeSpan.h"
#include "master/define/E_Localize.h"
#include "master/shop/RecoveryMaster.h"
#include "ui/kit/UIExtensionIcons.h"

void BaseRecoveryTimerView::Awake() {
  // Subscribed once for the life of the view; a press before `Initialize` finds no data and does
  // nothing.
  OnSelect().Subscribe(this, [this] {
    if (_data) RecoveryProcess().Forget();
  });
}

void BaseRecoveryTimerView::Initialize(Ref<UserRecoveryModel> model) {
  _data = model;
  // Ends the old timer and the subscriptions to the old model, which would go on writing into the
  // same texts.
  Release();
  _timer = New<PointRecoveryTimer>(model->MaxPoint(), model->GetRecoveryTargetTime());
  UpdatePoint();

  _dispose.Add(_timer->CurrentPoint().Subscribe(this, [this](int32_t current) { UpdateGauge(current); }));
  _dispose.Add(_timer->OnRemainTimeBySec().Subscribe([this](int32_t seconds) { UpdateTime(seconds); }));
  if (auto item = model->GetDataItemForIcon()) UIExtension::LoadIcon(_icon, item);
  _dispose.Add(model->OnUpdateRecovery().Subscribe([this](const Ref<UserRecoveryModel>&) { UpdatePoint(); }));
}

int32_t BaseRecoveryTimerView::MaxPoint() const { return _data->MaxPoint(); }

void BaseRecoveryTimerView::Release() {
  _dispose.Dispose();
  if (_timer) _timer->Dispose();
}

Task<bool> BaseRecoveryTimerView::RecoveryProcess() {
  const bool isRefilled = co_await New<UserRecoveryUseCase>()->RecoveryProcessAsync(_data);
  if (isRefilled) _subjectRecovery.Send();
  co_return isRefilled;
}

void BaseRecoveryTimerView::UpdatePoint() {
  const auto stored = _data->ToEntity();
  // The most must be set first, as the timer compares the points with it to decide whether to tick
  // at all.
  _timer->SetMaxPoint(_data->MaxPoint());
  _timer->UpdatePoint(stored->CurrentPoint, stored->StampTime);
  UpdateGauge(_data->GetPointByTimeElapsed());
  UIExtension::Set(_recoveryEmptyText, Format("<color=red>0</color>/{0}", _data->MaxPoint()));
  UIExtension::Set(_recoveryGemText, _data->GemPrice());
}

void BaseRecoveryTimerView::UpdateGauge(int32_t current) {
  OnUpdateGaugeBar(current);
  if (_recoveryButtonRoot) _recoveryButtonRoot->SetActive(current == 0);
  // Points above the most are green, as in 7/5.
  UIExtension::Set(_currentPointText,
                   Format(current > MaxPoint() ? "<color=#06fe00>{0}</color>/{1}" : "{0}/{1}", current, MaxPoint()));
  if (current >= MaxPoint() && _timeRoot) UIExtension::Set(_textTime, E_Localize::RecoveryTimeMax);
  // The exchange keeps the new count for the next comparison, so the effect plays on a rise and
  // not when points are spent.
  if (current > std::exchange(_lastPoint, current) && _recoveryEffect) PlayRecoveryEffect().Forget();
}

void BaseRecoveryTimerView::UpdateTime(int32_t remainSecond) {
  if (!_timeRoot) return;
  if (remainSecond < 1) return UIExtension::Set(_textTime, E_Localize::RecoveryTimeMax);

  _timeRoot->SetActive(true);
  // 125 seconds read 02:05 and 3600 read 60:00; only above that does the shorter wording take
  // over.
  const std::string time = remainSecond > 3600 ? ProjectUtil::GetRemainTimeSimple(TimeSpan::FromSeconds(remainSecond))
                                               : Format("{0:00}:{1:00}", remainSecond / 60, remainSecond % 60);
  UIExtension::Set(_textTime, time);
  UIExtension::Set(_textTimeForRecoveryButton, time);
}

Task<> BaseRecoveryTimerView::PlayRecoveryEffect() {
  _recoveryEffect->GetNode().SetActive(true);
  co_await _recoveryEffect->PlayAsync();
  _recoveryEffect->GetNode().SetActive(false);
}

void BlockRecoveryTimerView::OnUpdateGaugeBar(int32_t current) {
  // With 7 points of at most 5, the first row is lit up to its end, and 7 - 5 = 2 blocks of the
  // second.
  for (int32_t i = 0; auto& block : _gaugeList) block->SetActive(i++ < current);
  for (int32_t i = 0; auto& block : _overGaugeList) block->SetActive(i++ < current - MaxPoint());
}

void FillAmountRecoveryTimerView::OnUpdateGaugeBar(int32_t current) {
  // 15 points of 10 give 1.5: the first bar is full and the second half full. A most of 0 counts
  // as empty, which avoids the division.
  const float share = MaxPoint() > 0 ? float(current) / float(MaxPoint()) : 0;
  if (_gauge) _gauge->SetValue(std::clamp(share, 0.0f, 1.0f));
  if (_overGauge) _overGauge->SetValue(std::clamp(share - 1, 0.0f, 1.0f));
}
