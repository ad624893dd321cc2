#pragma once
#include "battle/view/input/IHeroController.h"
#include "engine/render/components/Camera.h"
#include "engine/ui/widgets/Image.h"

/// Draws the stick under the finger. In a stage's first seconds it stays at its home as a hint.
class TouchControlView : public Component {
public:
  /// `radius` in units of the canvas.
  void Initialize(float radius, const Ref<IHeroController>& heroController);
  void ReleaseController() { _disable.Dispose(); }

  FIELDS(_root, _background, _touchBall, _touchDirection, _ballRadius)

protected:
  void Awake() override;

private:
  void Show(const InputInfo& input, float travel);
  void Rest();

  Handle<Node> _root;
  Handle<Image> _background, _touchBall;
  Maybe<Image> _touchDirection;  ///< Points up while it isn't turned.
  float _ballRadius = 50;
  Vec2 _basePosition{0};
  Subscriptions _disable;
};

/// Shows the stick's direction as a ball beside the controlled hero, on a canvas that has a camera of its own.
class CharacterDirectionView : public Component {
public:
  void Initialize(float radius, const Ref<IHeroController>& heroController);

  FIELDS(_touchBall, _uiCamera, _worldCamera)

private:
  void Show(const InputInfo& input, float travel);

  Handle<Image> _touchBall;
  Handle<Camera> _uiCamera, _worldCamera;
};
