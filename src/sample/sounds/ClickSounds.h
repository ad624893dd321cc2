#pragma once
#include "engine/ui/widgets/Button.h"
#include "sample/sounds/SoundBox.h"

/// Lets all buttons below its node be heard.
class ClickSounds : public Component {
  std::string _sound = "se_click";
  FIELDS(_sound)

protected:
  void Start() override {
    for (auto& button : GetNode().GetAllBelow<Button>(true)) {
      button->OnClick().Subscribe(this, [this] { SoundBox::Play(_sound); });
    }
  }
};
