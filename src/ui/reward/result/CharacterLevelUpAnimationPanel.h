#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "ui/kit/icons/CharacterStatusView.h"

class UserCharacterModel;
class UserDataModel;

/// A new level of the hero, with the stats that rise. It runs on the real clock, for the battle stands still meanwhile.
class CharacterLevelUpAnimationPanel : public Component {
public:
  /// Ends when it is dismissed, and has hidden by then.
  Task<> InitializeAsync(Ref<UserDataModel> userDataModel, int32_t level, Ref<UserCharacterModel> characterModel);

private:
  void FloatIllust() const;

  Handle<Text> _expLevel, _level;
  Handle<Slider> _expSlider;
  Handle<Button> _close, _close2;
  Maybe<Image> _illust;
  Handle<CharacterStatusView> _statusView;
  Handle<AnimationClipPlayer> _animaton;
  FIELDS(_expLevel, _level, _expSlider, _close, _close2, _illust, _statusView, _animaton)
};
