#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Text.h"

/// The banner before a boss. Its prefab is Panel/BossWarning.
class BossWarning : public Component {
  Handle<AnimationClipPlayer> _animation;
  FIELDS(_animation)

public:
  Task<> ShowAsync();
};

/// Covers the move between two stages of a boss rush: `Panel()->GetPanel<BossRushSceneMoveAnimation>()`. Stages are
/// counted through all worlds, times in seconds.
class BossRushSceneMoveAnimation : public Component {
public:
  Task<> ShowAsync(int32_t stage, int32_t nextStage, int32_t remainTime);
  Task<> HideAsync();
  /// At once, with the plain numbers.
  void Initialize(int32_t stage, int32_t nextStage, int32_t remainTime);

private:
  Handle<AnimationClipPlayer> _animation;
  Handle<Text> _preStage, _nextStage, _remainTime;
  Handle<CanvasGroup> _root;
  FIELDS(_animation, _preStage, _nextStage, _remainTime, _root)
};
