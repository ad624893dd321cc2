#pragma once
#include "battle/view/overlay/FloatingElement.h"
#include "engine/render/components/Camera.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

/// A bar at a hero's feet for a skill that is being charged.
class ChargeSkillBar : public Component {
public:
  void Initialize(Handle<Node> hero, Handle<Camera> worldCamera);
  void Show() { GetNode().SetActive(true); }
  void Hide();
  /// The effect that tells that it is ready.
  Task<> CreateEffect(std::string fx, Vec3 pos);

private:
  Ref<FloatingElement> _floatingElement;
  Handle<Node> _fxReady;

  Handle<Image> _barImage;
  Maybe<Text> _text;
  FIELDS(_barImage, _text)
};
