#pragma once
#include "engine/core/Task.h"
#include "engine/scene/Component.h"

/// A frame that pulses around what the player should touch next. The prefab is <TutorialFrame/>.
class TutorialBox : public Component {
public:
  /// Shows it for these seconds of real time, and then hides it unless it plays anew by then.
  Task<> Play(float time);
  void Hide() { GetNode().SetActive(false); }

  FIELDS(_pulseScale, _pulseTime)

private:
  float _pulseScale = 1.08f, _pulseTime = 0.4f;
  int32_t _plays = 0;
};
