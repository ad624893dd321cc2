#pragma once
#include <vector>

#include "engine/animation/AnimationClipPlayer.h"
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "framework/ui/values/Gauge.h"
#include "ui/kit/recovery/PointRecoveryTimer.h"

class UserRecoveryModel;

/// Shows energy or the entries of a mode: the points, and the time until the next one. A press offers a refill.
class BaseRecoveryTimerView : public Component {
public:
  /// May be called again, with another pool.
  void Initialize(Ref<UserRecoveryModel> model);
  void Release();

  const Ref<UserRecoveryModel>& Data() const { return _data; }
  int32_t Current() const { return _timer->CurrentPoint().Get(); }
  int32_t MaxPoint() const;
  Observable<>& OnSelect() { return ButtonClickEventHelper::OnClickEvent(_button); }
  /// A refill was had through this view.
  Observable<>& OnRecovery() { return _subjectRecovery; }
  Task<bool> RecoveryProcess();

protected:
  void Awake() override;
  void OnDestroy() override { Release(); }
  virtual void OnUpdateGaugeBar(int32_t current) = 0;

private:
  void UpdatePoint();
  void UpdateGauge(int32_t current);
  void UpdateTime(int32_t remainSecond);
  Task<> PlayRecoveryEffect();

  Ref<UserRecoveryModel> _data;
  Ref<PointRecoveryTimer> _timer;
  int32_t _lastPoint = INT32_MAX;  // so that the first count is no rise
  Subscriptions _dispose;
  Subject<> _subjectRecovery;

  Handle<Text> _textTime;
  Maybe<Text> _textTimeForRecoveryButton, _currentPointText, _recoveryEmptyText, _recoveryGemText;
  Maybe<Node> _timeRoot;            // without it no time shows
  Maybe<Node> _recoveryButtonRoot;  // shows while there are no points
  Handle<Button> _button;
  Maybe<AnimationClipPlayer> _recoveryEffect;
  Maybe<Image> _icon;
  FIELDS(_textTime, _textTimeForRecoveryButton, _currentPointText, _timeRoot, _button, _recoveryEffect,
         _recoveryButtonRoot, _recoveryEmptyText, _recoveryGemText, _icon)
};

/// A block for each point, and a second row for those above the most. Its piece is `RecoveryBlocks`.
class BlockRecoveryTimerView : public BaseRecoveryTimerView {
  std::vector<Handle<Node>> _gaugeList, _overGaugeList;
  FIELDS(_gaugeList, _overGaugeList)

protected:
  void OnUpdateGaugeBar(int32_t current) override;
};

/// A bar, and a second one for the points above the most. Its piece is `RecoveryBar`.
class FillAmountRecoveryTimerView : public BaseRecoveryTimerView {
  Maybe<Gauge> _gauge, _overGauge;
  FIELDS(_gauge, _overGauge)

protected:
  void OnUpdateGaugeBar(int32_t current) override;
};
