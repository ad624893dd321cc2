#pragma once
#include "battle/view/overlay/FloatingElement.h"
#include "engine/render/components/Camera.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Text.h"

/// The name over something that lies on the field.
class BattleFieldTextView : public Component {
public:
  void Initialze(std::string text, Handle<Node> target, Handle<Camera> worldCamera);
  void Hide();

  FIELDS(_text)

private:
  Handle<Text> _text;
  Ref<FloatingElement> _floatingElement;
};
