#include "battle/view/overlay/GoDamageText.h"

#include "base/screen/UIExtension.h"

namespace {
constexpr size_t fullSizeLength = 4;

/// No number hides more of the fight than one of four digits.
float ScaleOf(const Text& text) {
  return float(fullSizeLength) / float(std::max(text.DrawnText().size(), fullSizeLength));
}
}  // namespace

void GoDamageText::Initailze(std::string text, bool autofont) {
  if (_originalColor) SetColor(*_originalColor);
  if (autofont) {
    UIExtension::Set(_text, std::move(text));
  } else {
    _text->SetText(std::move(text));
  }
  _lane->SetLocalScale(autofont ? 1 : ScaleOf(*_text));
  _animationClipPlayer->SetNormalizedTime(0);
  PlayAsync().Forget();
}

void GoDamageText::Rewrite(std::string text) {
  const float scale = ScaleOf(*_text);
  _text->SetText(std::move(text));
  _lane->SetLocalScale(_lane->LocalScale() * (ScaleOf(*_text) / scale));
}

Task<> GoDamageText::PlayAsync() {
  co_await _animationClipPlayer->PlayAsync();
  _subjectComplete.Send();
}

void GoDamageText::StandAside(Vec2 offset) { _lane->SetLocalPosition({offset / Vec2(GetNode().WorldScale()), 0}); }

void GoDamageText::Recede() {
  constexpr float share = 0.6f;
  _lane->SetLocalScale(_lane->LocalScale() * share);
}

Rect GoDamageText::Area() const {
  constexpr Vec2 digit{0.6f, 0.8f};  // by the font's size; measuring each text would take longer than showing it
  const Vec2 size = digit * Vec2(float(_text->DrawnText().size()), 1) * _text->FontSize() * Vec2(_lane->WorldScale());
  return {Vec2(_text->GetNode().Position()) - size * 0.5f, size};
}
