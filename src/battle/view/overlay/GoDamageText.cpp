#include "battle/view/overlay/GoDamageText.h"

#include "base/screen/UIExtension.h"

void GoDamageText::Initailze(std::string text, bool autofont) {
  if (_originalColor) SetColor(*_originalColor);
  if (autofont) {
    UIExtension::Set(_text, std::move(text));
  } else {
    _text->SetText(std::move(text));
  }
  _animationClipPlayer->SetNormalizedTime(0);
  PlayAsync().Forget();
}

Task<> GoDamageText::PlayAsync() {
  co_await _animationClipPlayer->PlayAsync();
  _subjectComplete.Send();
}

void GoDamageText::SetLane(size_t lane) {
  constexpr Vec2 places[]{{0, 0}, {-75, 48}, {75, 96}, {-75, -48}, {75, 48}, {-75, 96}, {75, -48}};
  _lane->SetLocalPosition({places[lane % std::size(places)], 0});
}
