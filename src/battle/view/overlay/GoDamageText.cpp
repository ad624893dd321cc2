#include "battle/view/overlay/GoDamageText.h"

#include "base/screen/UIExtension.h"

void GoDamageText::Initailze(std::string text, bool autofont) {
  if (_originalColor) SetColor(*_originalColor);
  _isWord = autofont;
  StandAside(Vec2(0));
  if (autofont) {
    UIExtension::Set(_text, std::move(text));
    Fit();
  } else {
    Rewrite(std::move(text));
  }
  _animationClipPlayer->SetNormalizedTime(0);
  PlayAsync().Forget();
}

void GoDamageText::Rewrite(std::string text) {
  _text->SetText(std::move(text));
  Fit();
}

/// No number hides more of the fight than one of four digits, unless it couldn't be read any more.
void GoDamageText::Fit() {
  constexpr float fullSizeLength = 4, legible = 26;
  const float length = _isWord ? 0 : float(_text->DrawnText().size());
  const float scale = fullSizeLength / std::max(length, fullSizeLength);
  _lane->SetLocalScale(std::max(scale, std::min(1.0f, legible / _text->FontSize())));
}

Task<> GoDamageText::PlayAsync() {
  co_await _animationClipPlayer->PlayAsync();
  _subjectComplete.Send();
}

void GoDamageText::StandAside(Vec2 offset) { _lane->SetLocalPosition({offset / Vec2(GetNode().WorldScale()), 0}); }

Rect GoDamageText::Area() const {
  constexpr Vec2 digit{0.6f, 1};  // by the font's size; measuring each text would take longer than showing it
  const Vec2 size = digit * Vec2(float(_text->DrawnText().size()), 1) * _text->FontSize() * Vec2(_lane->WorldScale());
  return {Vec2(_text->GetNode().Position()) - size * 0.5f, size};
}
