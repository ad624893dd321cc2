#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"

class DataWorld;
class UserDataModel;

/// The way to the boss on the idle stage: a bar that fills with the kills, and then gives way to the boss button and
/// the arrows of the difficulty.
class StageProgressInfoView : public Component {
public:
  /// An empty bar.
  void Initialize();
  void Initialize(const UserDataModel& user, const DataWorld& world, int32_t currentDifficulty);
  void UpdateDifficultyButton(const UserDataModel& user, const DataWorld& world, int32_t currentDifficulty);

  void SetProgress(float rate, bool immediate);
  float CurrentProgress() const { return _slider->Value(); }
  void ShowBossButton(const UserDataModel& user, const DataWorld& world);
  bool IsBossReady() const { return _bossButton->GetNode().IsSelfActive() && _bossButton->IsInteractable(); }
  void InvokeBossButton() { _bossButton->Click(); }

  // Without a sound.
  Observable<>& OnClickBoss() { return _bossButton->OnClick(); }
  Observable<>& OnClickDifficultLeft() { return _leftButton->OnClick(); }
  Observable<>& OnClickDifficultRight() { return _rightButton->OnClick(); }

private:
  void WriteBossTexts(const DataWorld& world);

  Handle<Slider> _slider;
  Handle<Node> _progressRoot;
  Handle<Button> _bossButton, _leftButton, _rightButton;
  Handle<Text> _bossButtonText, _bossEnergeText;
  Handle<CanvasGroup> _rightCanvasGroup;
  FIELDS(_slider, _progressRoot, _bossButton, _leftButton, _rightButton, _bossButtonText, _bossEnergeText,
         _rightCanvasGroup)
};
