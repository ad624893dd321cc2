#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/core/List.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "ui/reward/RewardIconView.h"

class DataRewardItem;

/// What the panels share that come in by a clip, show what has been granted, and wait to be dismissed. Each serves
/// once; whoever made it destroys it.
class ResultPanel : public Component {
public:
  /// Ends with the button, and where nobody is there any more to press it, but the automatic battle is on.
  static Task<> DismissedBy(Handle<Button> button);
  /// Why the battle brought no more. Nothing shows for an empty one.
  void TellReason(const std::string& reason);

protected:
  using Rewards = List<Ref<DataRewardItem>>;
  using Cells = std::vector<Handle<RewardIconView>>;

  /// Copies of the hidden `model`, one for each kind of thing, with their chests closed. Without rewards the whole
  /// block hides.
  static Task<Cells> FillAsync(Handle<Node> block, Handle<RewardIconView> model, Rewards rewards);
  /// Shows the panel on the first frame of its clip. Its button stays grey until all has been shown.
  void Begin();
  Task<> OpenAsync(std::string sound);
  /// The same and, with `autoClose`, after a few seconds.
  Task<> WaitForDismissalAsync(bool autoClose);

  int32_t _popupCount = 0;  // windows opened from here; the countdown waits for them

  Handle<Node> _rewardRoot;  // with its heading
  Handle<RewardIconView> _rewardTemplate;
  Handle<AnimationClipPlayer> _animation;
  Handle<Button> _button;
  Handle<Text> _autoCloseTip;
  Maybe<Text> _reason;
  FIELDS(_rewardRoot, _rewardTemplate, _animation, _button, _autoCloseTip, _reason)
};
