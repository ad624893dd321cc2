#pragma once
#include "battle/character/BattleFieldObject.h"
#include "engine/animation/AnimationClipPlayer.h"

class GoCharacterBase;

/// The mark on the ground under whom the hero aims at. It hides by itself when that one dies or goes.
class GoTargeting : public BattleFieldObject {
  Handle<AnimationClipPlayer> _animation;
  FIELDS(_animation)

public:
  /// Nothing for the one that is marked already, or an inactive one.
  void Targeting(Handle<GoCharacterBase> character);
  void Hide();

private:
  void Update() override;
  void Follow();

  Handle<GoCharacterBase> _currentTarget;
};
