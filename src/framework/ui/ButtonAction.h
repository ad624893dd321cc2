#pragma once
#include "engine/ui/widgets/Button.h"

/// What the button of its node does, where that needs no code: `<ButtonAction hide="#help" click="#close"/>`. Each part
/// is optional; they happen in the order of the fields.
class ButtonAction : public Component {
  Maybe<Node> _hide, _show;
  Maybe<Button> _click;
  Maybe<Node> _target;
  std::string _call;  ///< A method that a component of the target lists in `CLIP_METHODS`.
  FIELDS(_hide, _show, _click, _target, _call)

private:
  void Awake() override;
  void Act();
};
