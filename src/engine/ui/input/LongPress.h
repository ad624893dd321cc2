#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/input/PointerHandler.h"

/// Tells when its node has been held down for a while. The release is no click then. Without a listener it does
/// nothing.
class LongPress : public Component, public PointerHandler {
public:
  Observable<>& OnHold() { return _subjectHold; }

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent&) override { ++_press; }
  void OnPointerExit(const PointerEvent&) override { ++_press; }
  FIELDS(_seconds)

protected:
  void OnDisable() override { ++_press; }

private:
  float _seconds = 0.5f;
  int32_t _press = 0;  // counts on when one ends
  Subject<> _subjectHold;
};
