#pragma once
#include "battle/view/overlay/FloatingElement.h"
#include "battle/view/overlay/ScreenArea.h"
#include "engine/render/components/Camera.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Text.h"

/// The name over something that lies on the field.
class BattleFieldTextView : public Component {
public:
  void Initialze(std::string text, Handle<Node> target, Handle<Camera> worldCamera);
  void Hide();
  /// So many lines above its place.
  void RaiseTo(int32_t line);
  int32_t Line() const { return _line; }
  /// On the screen.
  Rect Area() const { return ScreenArea::Of(_text->GetNode()); }

  FIELDS(_text)

private:
  Handle<Text> _text;
  int32_t _line = 0;
  Ref<FloatingElement> _floatingElement;
};
