#pragma once
#include "engine/core/Subject.h"
#include "engine/core/Tween.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

enum class E_Localize : int32_t;

ENUM(E_FrameColor, Blue, Orange, Red)

/// A framed message that pops in, stays for a while and fades. A new one replaces it at once. A tutorial's message
/// stays until it is cleared, and others are dropped meanwhile. The prefab is <SystemText/>.
class SystemTextView : public Component {
public:
  using E_FrameColor = ::E_FrameColor;

  /// These end when the message has begun to show.
  Task<> ShowTextAsync(std::string text, float showTime, E_FrameColor color);
  Task<> ShowTextAsync(E_Localize localize, float showTime, E_FrameColor color);
  /// Where it is the ordinary message that is up.
  void HideText(E_Localize localize);
  Task<> ShowTutorialMessage(E_Localize localize, bool blink);
  /// Ends when the box has faded.
  Task<> ClearTutorialMessage();

  void SetColor(E_FrameColor color);
  void ResetFrame() { SetColor(E_FrameColor::Blue); }
  /// Fades the box in, and out after `time` seconds.
  void Animation(float time);
  /// An ordinary message is up.
  bool IsShow() const { return _isShow; }

  FIELDS(_root, _text, _orange, _blue, _red, _frame, _clock)

private:
  void PopIn();
  void Fade(float alpha, float seconds);
  void StopBlinking();

  Handle<CanvasGroup> _root;
  Handle<Text> _text;
  Asset<Sprite> _orange, _blue, _red;
  Handle<Image> _frame;
  Clock _clock = Clock::Game;  // a message of the fight stands still with it
  std::optional<Tween> _tw;
  bool _isTutorialMode = false, _isShow = false;
  Subscription _dispose;  // the timer that hides the message
};
