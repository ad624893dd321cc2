#pragma once
#include "engine/core/Numbers.h"
#include "engine/ui/text/Figures.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/values/EaseValueViewBase.h"

/// A whole number that counts up or down; from a thousand million on it shows short.
class EaseText : public EaseValueViewBase {
public:
  Color GetColor() const { return _text->GetColor(); }
  void SetColor(Color color) { _text->SetColor(color); }
  FIELDS(_text)

protected:
  void Show(double value) override {
    const std::string text = std::to_string(RoundEven64(value));
    _text->SetText(value < 1e9 ? text : WithNumbersShort(text));
  }

private:
  Handle<Text> _text;
};
