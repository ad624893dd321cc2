/*
 * Covers the running battle with a status screen that has its own performance type and a volume
 * limit. Show remembers the former performance type, starts a one-second timer for clock and
 * battery, and sets up the way back; Hide undoes this and takes the volumes from the saved
 * options. _isShow guards both against a second call. In between, the battle reports its stage
 * through SetStageText, SetMoveNextScene and AutoBattleFail, and Connect ties in a new battle and
 * its coins.
 */
#include "ui/main/controls/ScreenSaverView.h"

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "base/device/OptionSaveData.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "battle/root/BattleManager.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/growth/Ascension.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/DateTime.h"
#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/core/Waits.h"
#include "engine/ui/input/BackKey.h"
#include "framework/popup/PopupManager.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/define/ShopEnums.h"
#include "master/define/StageEnums.h"
#include "master/text/Localize.h"
#include "platform/device/Device.h"
#include "ui/main/BattleUI.h"

void ScreenSaverView::Awake() {
  GetNode().KeepAcrossScenes();
  // Show sets _isShow before it activates the node, so an Awake that runs only then doesn't switch
  // it off again.
  if (!_isShow) GetNode().SetActive(false);
}

void ScreenSaverView::OnDestroy() {
  if (_isShow) PerformanceController::UpdatePerformance(_performanceType);
}

void ScreenSaverView::Show() {
  if (std::exchange(_isShow, true)) return;
  // If the saver's own type is already in force, the earlier one is kept: remembering this one
  // would make Hide return to it.
  if (PerformanceController::CurrentType() != PerformanceType::ScreenSaver) {
    _performanceType = PerformanceController::CurrentType();
  }
  PerformanceController::UpdatePerformance(PerformanceType::ScreenSaver);
  ShowWayBack();
  _timerDispose = Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { UpdateView(); });
  GetNode().SetActive(true);
  BackKey::Swallow(&GetNode());

  if (auto& battle = BattleManager::Instance()) {
    battle->SetBattleScreenMode(false);
    if (battle->DataWorld()->WorldType() == E_WorldType::Normal) SetStageText(*battle->DataWorld());
  }
  // The timer's first tick comes a second later, so clock and battery are filled in now.
  UpdateView();

  const float most = GlobalConfigMaster::GetFloat(E_GlobalConfig::ScreenSaverVolume);
  // The limit can only lower the volume: at 0.3, music set to 0.8 plays at 0.3 and music set to
  // 0.1 stays at 0.1.
  App::Sound()->SetBgmVolume(std::min(OptionSaveData::Instance()->MusicVolume, most));
  App::Sound()->SetSeVolume(std::min(OptionSaveData::Instance()->SeVolume, most));
}

void ScreenSaverView::ShowWayBack() {
  bool slides = GlobalConfigMaster::GetInt(E_GlobalConfig::ScreenSaverSlideMode) != 0;
  UIExtension::Set(_desc, slides ? E_Localize::SlideScreenSaver : E_Localize::TouchScreenSaver);
  _unlockSlider->GetNode().SetActive(slides);
  if (!slides) return;

  // The slider moves at the full frame rate.
  _unlockSlider->ResetImmediately();
  _unlockDispose.Add(_unlockSlider->OnDragStart().Subscribe(
      this, [this] { PerformanceController::UpdatePerformance(_performanceType); }));
  _unlockDispose.Add(_unlockSlider->OnDragEnd().Subscribe(
      this, [] { PerformanceController::UpdatePerformance(PerformanceType::ScreenSaver); }));
  // In its first moment, and between two scenes, nobody takes the saver down: it has to be slid again.
  _unlockDispose.Add(_unlockSlider->OnUnlocked().Subscribe(this, [this]() -> Task<> {
    // The frame gives other OnUnlock subscribers time to call Hide; the slider goes back only if
    // the saver still shows.
    co_await NextFrame();
    if (_isShow) _unlockSlider->ResetImmediately();
  }));
}

void ScreenSaverView::Hide() {
  if (!std::exchange(_isShow, false)) return;
  // Left set, it would keep the next Show from writing the stage text.
  _tellsFailure = false;
  _timerDispose.Dispose();
  _unlockDispose.Dispose();
  GetNode().SetActive(false);
  PerformanceController::UpdatePerformance(_performanceType);

  if (auto& ui = BattleUI::Instance()) ui->UncoverField();
  App::Sound()->SetBgmVolume(OptionSaveData::Instance()->MusicVolume);
  App::Sound()->SetSeVolume(OptionSaveData::Instance()->SeVolume);
}

void ScreenSaverView::UpdateView() {
  if (!_isShow) return;
  DateTime now = DateTime::Now();
  _time->SetText(Format("{0:D2}<color=Stone>:</color>{1:D2}", now.Hour(), now.Minute()));

  Battery battery = Device::GetBattery();
  // A level below 0 counts as full. At 0.79 the text is 79% with the low icon; from 0.8 on the big
  // one shows, and charging goes before both.
  float level = battery.Level < 0 ? 1 : battery.Level;
  _battery->SetText(Format("{0:N0}%", level * 100));
  _batteryImage->SetIcon(battery.IsCharging ? _batteryCharge : level < 0.8f ? _batteryLow : _batteryBig);
}

void ScreenSaverView::Connect(BattleManager& instance) {
  if (_isShow) {
    PerformanceController::UpdatePerformance(PerformanceType::ScreenSaver);
    instance.SetBattleScreenMode(false);
  }
  UserDataModel& user = *instance.SceneParam()->UserModel;
  _currencyViewItem->Initialize(E_PayType::Coin, user.Coin());
  _coinDispose = user.OnUpdateCoin().Subscribe(this, [this](int64_t coins) { _currencyViewItem->SetCount(coins); });
}

// The cases go by rank: halted time hides the wait for a difficulty, and that hides the progress.
// A stage that isn't a parking stage takes the boss format even with auto battle on.
void ScreenSaverView::SetStageText(const DataWorld& dataWorld) {
  if (_tellsFailure) return;
  if (dataWorld.WorldType() != E_WorldType::Normal) return _stage->SetText("");
  if (Time::Scale() == 0) return _stage->SetText(Localize::Get("BattleWaitsForWindow"));
  if (dataWorld.IsParkingStage() && Ascension::AwaitsDifficulty())
    return _stage->SetText(Localize::Get("NoCoinsBeforeDifficulty"));
  E_Localize format = !dataWorld.IsParkingStage()      ? E_Localize::BossStageProgressFormat
                      : App::FlashMemory()->AutoBattle ? E_Localize::AutoStageProgressFormat
                                                       : E_Localize::StageProgressFormat;
  NameStage(dataWorld, format, dataWorld.DifficultyOfRoad());
}

void ScreenSaverView::NameStage(const DataWorld& dataWorld, E_Localize format, int32_t difficulty) const {
  _stage->SetText(DataWorld::GetStageText(dataWorld.World(), dataWorld.StageIndex(), format, difficulty));
}

void ScreenSaverView::SetMoveNextScene(const DataWorld& dataWorld) {
  if (_tellsFailure) return;
  NameStage(dataWorld, E_Localize::AutoMoveSceneFormat, dataWorld.DifficultyOfRoad());
}

void ScreenSaverView::AutoBattleFail(const DataWorld& dataWorld) {
  // Set only while the saver shows, since Hide, which clears it, does nothing when the saver is
  // already hidden.
  _tellsFailure = _isShow;
  NameStage(dataWorld, E_Localize::AutoBattleFailFormat, dataWorld.Difficulty());  // the road is normal again
}
