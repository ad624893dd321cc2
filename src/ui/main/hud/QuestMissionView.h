#pragma once
#include <string>
#include <vector>

#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Effect.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "ui/reward/RewardIconView.h"
#include "ui/reward/RewardListView.h"

class UserDataModel;
class UserMissionModel;

/// One mission with its progress and its reward: the present quest on the main screen, and a row of the missions'
/// window.
class QuestMissionView : public Component {
public:
  /// It shines for a beginner; without `userData` never.
  Task<> InitializeAsync(Ref<UserMissionModel> model, Ref<UserDataModel> userData);
  void UpdateView(int32_t current, int32_t target);
  void Rewarded();
  /// Over the rewards of several quests: the text of the one that was asked for, and of those that had been done
  /// before. None for a single one, which its card has told.
  static std::string RewardTitle(const std::vector<std::string>& quests);
  Observable<>& OnClick() { return _button->OnClick(); }

protected:
  void Awake() override;

private:
  void ShowTexts();
  /// By whether a touch claims it now.
  void SetComplete(bool isComplete);
  void BlinkTutorial();
  /// Never in a fight: there a tap leads nowhere.
  void ShowTutorial(bool on);
  void StopTutorial();

  Ref<UserMissionModel> _data;
  Subscriptions _following;
  Subscription _blinking;

  Handle<Text> _currentText, _desc;
  Maybe<Text> _subDesc, _remain;
  Handle<RewardIconView> _rewardIconView;
  Handle<Slider> _slider;
  Handle<Node> _complete;
  Maybe<RewardListView> _otherRewards;
  Maybe<Node> _go, _rewarded, _tutorial;
  Handle<Button> _button;
  Maybe<Effect> _shiny;
  FIELDS(_currentText, _desc, _subDesc, _remain, _rewardIconView, _otherRewards, _slider, _go, _complete, _rewarded,
         _tutorial, _button, _shiny)
};
