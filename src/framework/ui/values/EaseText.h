#pragma once
#include "engine/core/Numbers.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/values/EaseValueViewBase.h"

/// A whole number that counts up or down.
class EaseText : public EaseValueViewBase {
public:
  Color GetColor() const { return _text->GetColor(); }
  void SetColor(Color color) { _text->SetColor(color); }
  FIELDS(_text)

protected:
  void Show(double value) override { _text->SetText(std::to_string(RoundEven64(value))); }

private:
  Handle<Text> _text;
};
