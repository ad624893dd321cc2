#pragma once
#include "engine/scene/Component.h"
#include "ui/reward/RewardIconView.h"

class Button;
class Slider;
class Text;
class UserChestLevelModel;

/// How far a chest of the shop has grown, with the reward of its next level and a button to its odds.
class ChestLevelView : public Component {
public:
  /// With `animationReady` it stands `playCount` openings back, for `ShowAnimation` to catch up.
  void Initialize(Ref<UserChestLevelModel> model, int32_t playCount, bool animationReady);
  /// For all experience from the first level on.
  void UpdateView(int64_t exp);
  /// Begins after so many real seconds.
  Task<> ShowAnimation(float delay);

  Observable<>& OnClickReward();
  const Handle<::RewardIconView>& RewardIconView() const { return _rewardIconView; }

protected:
  void Awake() override;

private:
  Task<> SlideAsync(float rate);

  int32_t _playCount = 0;
  Ref<UserChestLevelModel> _data;
  Subscription _following;

  Handle<Text> _level, _current, _tip;
  Handle<Slider> _slider;
  Handle<Button> _info;
  Handle<::RewardIconView> _rewardIconView;
  Handle<Node> _rewardRoot, _completeMark;
  FIELDS(_level, _current, _tip, _slider, _info, _rewardIconView, _rewardRoot, _completeMark)
};
