#pragma once
#include "engine/core/Tween.h"
#include "engine/ui/widgets/Text.h"

/// Counts the number that a text shows up or down to its new value.
class CountingNumber : public Component {
public:
  void Show(int64_t value);

private:
  float _seconds = 0.5f;
  std::string _format = "{0:N0}";
  FIELDS(_seconds, _format)

private:
  void Write(int64_t value);
  std::optional<Tween> _counting;
  int64_t _shown = -1;  // nothing yet
};
