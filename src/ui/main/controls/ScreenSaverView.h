#pragma once
#include "base/device/PerformanceController.h"
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/effects/SlideToUnlockRx.h"
#include "ui/kit/price/CurrencyViewItem.h"

enum class E_Localize : int32_t;
class BattleManager;
class DataWorld;

/// Spares the battery while the battle runs on unseen: a dark screen with clock, battery and coins. The app has one,
/// `App::ScreenSaver()`, of the prefab ScreenSaverView; the battle screen brings it up and takes it down.
class ScreenSaverView : public Component {
public:
  void Show();
  void Hide();
  bool IsShow() const { return _isShow; }
  Observable<>& OnUnlock() { return _unlockSlider->OnUnlocked(); }

  /// Shows the coins of this battle's player from now on. A battle that begins behind the saver runs on unseen too.
  void Connect(BattleManager& instance);
  // What the battle is doing. The news of a failure stays until the saver goes.
  void SetStageText(const DataWorld& dataWorld);
  void SetMoveNextScene(const DataWorld& dataWorld);
  void AutoBattleFail(const DataWorld& dataWorld);
  void UpdateView();

protected:
  void Awake() override;
  void OnDestroy() override;

private:
  void ShowWayBack();
  void NameStage(const DataWorld& dataWorld, E_Localize format, int32_t difficulty) const;

  Subscriptions _unlockDispose;
  Subscription _coinDispose, _timerDispose;
  PerformanceType _performanceType = PerformanceType::Default;  // to return to
  bool _isShow = false, _tellsFailure = false;

  Handle<Text> _time, _battery, _desc, _stage;
  IconName _batteryLow, _batteryBig, _batteryCharge;
  Handle<Image> _batteryImage;
  Handle<CurrencyViewItem> _currencyViewItem;
  Handle<SlideToUnlockRx> _unlockSlider;
  FIELDS(_time, _battery, _desc, _stage, _batteryLow, _batteryBig, _batteryCharge, _batteryImage, _currencyViewItem,
         _unlockSlider)
};
