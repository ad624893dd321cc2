#pragma once
#include <optional>

#include "domain/data/character/CharacterStatusEntity.h"
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/core/Tween.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

/// One stat of a hero, and what the next level adds. Its piece is `StatRow`.
class StatusTextWithIconView : public Component {
public:
  /// Without a stat the row hides, and stays hidden until its owner shows it.
  void Initiailze(Ref<CharacterStatusEntity> characterStatus, Ref<CharacterStatusEntity> nextStatus = nullptr,
                  bool isShowNextLevel = true);
  /// Where the stat rises. The number is still counting up when it ends.
  Task<> LevelUpAnimation();

private:
  Ref<CharacterStatusEntity> _current, _next;
  std::optional<Tween> _counting;

  Maybe<Image> _icon;
  Maybe<Text> _statusUgui, _nameUgui, _upgradeText;
  Maybe<AnimationClipPlayer> _animation;
  FIELDS(_icon, _statusUgui, _nameUgui, _animation, _upgradeText)
};
