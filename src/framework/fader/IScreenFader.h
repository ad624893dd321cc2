#pragma once
#include <optional>

#include "engine/core/Task.h"

/// Covers the screen while what lies behind changes: `co_await FadeIn()`, change it, `co_await FadeOut()`.
class IScreenFader {
public:
  virtual ~IScreenFader() = default;
  /// Uncovers the screen.
  virtual Task<> FadeOut(std::optional<float> seconds = {}) = 0;
  /// Covers it.
  virtual Task<> FadeIn(std::optional<float> seconds = {}) = 0;
  virtual void FadeOutImmediate() = 0;
  virtual void FadeInImmediate() = 0;
};
