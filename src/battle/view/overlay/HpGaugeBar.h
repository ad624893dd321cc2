#pragma once
#include "battle/view/overlay/FloatingElement.h"
#include "domain/data/character/DataCharacter.h"
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/render/components/Camera.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/values/EaseSlider.h"

/// What a gauge knows of the character that it stands for.
struct GaugeOwner {
  Ref<DataCharacter> Data;
  Handle<Node> Head;  ///< What a floating gauge follows.
  float HpRate = 1;
};

/// The health of one character, who gets it from the `FieldOverlay`, feeds it, and gives it back.
class HpGaugeBar : public Component {
public:
  void SetWorldCamera(Handle<Camera> camera) { _worldCamera = camera; }
  virtual void Initialize(const GaugeOwner& owner, bool isFloatingElement, bool smoothMove);
  /// Lets go of its owner, before it returns to the pool.
  virtual void Leave() { _floatingElement = nullptr; }

  virtual void HideInfoText() {}
  void HideLevel();
  void UpdateLevel(int32_t level);
  /// From now on each update brings it in front of its siblings.
  void SetLastSibling() { _isLast = true; }

  /// In pixels, when it has unfolded.
  Rect Area() const;
  /// In each frame: it grows a bit where it has room, and shrinks where it has none, until it has gone.
  void Unfold(bool hasRoom);
  bool IsUnfolded() const { return GetNode().LocalScale().x > 0.5f; }
  double LastChange() const { return _lastChange; }

  /// At once.
  virtual void SetHp(float rate) { _gauge->SetImmediateValue(rate); }
  void UpdateGauge(float rate, int64_t hp);
  /// Until the next call it shows no less than this, whatever its owner has lost.
  void HoldUp(float rate, int64_t hp);
  Task<> UpdateGaugeAsync(float rate);
  Task<> DieAsync();
  /// Undoes the look of death.
  void Reset();

  FIELDS(_gauge, _text, _level, _animation, _levelRoot)

protected:
  virtual void EaseTo(float rate) { _gauge->SetValue(rate); }

private:
  struct Health {
    float Rate = 0;
    int64_t Hp = 0;
  };

  void ShowHealth();

  Handle<EaseSlider> _gauge;
  Maybe<Text> _text, _level;
  Maybe<AnimationClipPlayer> _animation;
  Maybe<Node> _levelRoot;

  Handle<Camera> _worldCamera;
  Ref<FloatingElement> _floatingElement;
  Health _health, _least;
  bool _isLast = false;
  double _lastChange = 0;  // of the health, on the game's clock
  int32_t _life = 0;       // counts resets: a death that began before one shows no more
};
