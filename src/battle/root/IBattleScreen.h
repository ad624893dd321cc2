#pragma once
#include "base/screen/SystemTextView.h"
#include "engine/core/Task.h"

enum class E_Localize : int32_t;

/// What the field asks of the screen above it. This form stands in where there is none: it shows nothing, and ends at
/// once.
class IBattleScreen : public Object {
public:
  virtual Task<> ShowBossWarning() { co_return; }
  /// On the screen's main line of messages, or on the second one.
  virtual Task<> ShowTextAsync(E_Localize text, float showTime, E_FrameColor color, bool subLine = false) { co_return; }
  /// Takes that message away, if it still shows.
  virtual void HideText(E_Localize text) {}
  virtual void SetDpsText(const std::string& text) {}
  /// A panel or the screen saver hides the field.
  virtual bool IsCovered() const { return false; }
};
