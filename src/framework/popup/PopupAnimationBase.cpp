/*
 * Turns a movement's easing and duration into text and back, and wraps each PlayAnimation in the
 * flags that tell its state.
 */
#include "framework/popup/PopupAnimationBase.h"

#include "engine/core/Fields.h"
#include "engine/core/Numbers.h"

std::optional<PopupMotion> PopupMotion::Parse(std::string_view text) {
  size_t blank = text.find(' ');
  // "OutBack 0.5" is cut at index 7; without a blank the whole text names the easing and Duration
  // keeps its 0.2.
  auto easing = MembersOf(Easing{}).Find(text.substr(0, blank));
  PopupMotion motion;
  if (!easing) return {};
  motion.TweenEaseType = Easing(*easing);
  if (blank != std::string_view::npos && !SetFromText(&motion.Duration, TypeOf<float>(), text.substr(blank + 1)))
    return {};
  return motion;
}

std::string PopupMotion::ToText() const { return ::ToText(TweenEaseType) + " " + PrintNumber(Duration); }

Task<> PopupAnimationBase::RunAsync(bool isShow) {
  IsPlaying = true;
  // Set before the movement, so PopupManager::ShownCount drops a window as soon as it begins to
  // hide.
  IsActive = isShow;
  co_await PlayAnimation(isShow);
  IsPlaying = false;
}
