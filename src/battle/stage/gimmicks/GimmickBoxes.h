#pragma once
#include "battle/stage/gimmicks/GimmickCreators.h"
#include "battle/stage/gimmicks/GoGimmickBase.h"
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/physics/Collider.h"

class CollisionEventHandler;

/// A chest that opens, once, when a hero of the player touches it.
class GoGimmickRandomBox : public GoGimmickBase {
  Handle<AnimationClipPlayer> _player;        // its appearing
  Handle<AnimationClipPlayer> _boxAnimation;  // its opening; the parent of this is all that shows of it
  FIELDS(_player, _boxAnimation)

public:
  Task<> InitializeAsync(Handle<GimmickCreatorRandomBox> settings);
  Task<> ShowAnimationAsync();
  /// `Soul` is so many coins, `Heal` what a healing pick-up gives.
  Task<> OpenAsync(GimmickCreatorRandomBox::E_RewardType rewardType, int32_t rewardValue);
  bool IsOpend() const { return _isOpened; }
  bool IsAnimationPlaying() const { return _isAnimationPlaying; }
  Observable<>& OnOpen() { return _subjectOpen; }

private:
  void DropCoins(int32_t value);

  Handle<CollisionEventHandler> _collisionEventHandler;
  Subscription _disposable;
  Subject<> _subjectOpen;
  bool _isOpened = false, _isAnimationPlaying = false;
};

/// A crate that breaks at the second missile, and may fire as it does.
class GoGimmickFragileBox : public GoGimmickBase {
  std::vector<Handle<Node>> _boxModels;  // by the hits that are left
  FIELDS(_boxModels)

public:
  Task<> InitializeAsync(Handle<GimmickCreatorFragileBox> settings);
  void SetActiveBox(int32_t hp);

private:
  void Update() override;
  bool IsHitBy(const Collider& other) const;
  void TakeHit();
  Task<> BreakAsync();

  Handle<GimmickCreatorFragileBox> _settings;
  int32_t _hp = 2;
  float _curCollisionIgnoreTime = 0;
};
