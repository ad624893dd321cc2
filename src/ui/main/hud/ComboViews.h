#pragma once
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Text.h"

/// Announces three, four, or five and more kills at one blow.
class ComboKillView : public Component {
public:
  Task<> ShowAsync(int32_t count, std::string desc);
  Task<> PlaySe();

private:
  Handle<Node> _triple, _quadra, _penta;
  Handle<Text> _text;
  Handle<AnimationClipPlayer> _animation;
  FIELDS(_triple, _quadra, _penta, _text, _animation)
};

/// The bonus for kills in a row.
class MonsterComboView : public Component {
public:
  void Init() { SetBonus(0); }
  /// The count itself doesn't show.
  void SetCombo(int32_t combo) {}
  /// In percent; hidden at 0.
  void SetBonus(int32_t bonus);

private:
  Handle<Node> _bonusRoot;
  Handle<Text> _bonusText;
  FIELDS(_bonusRoot, _bonusText)
};
