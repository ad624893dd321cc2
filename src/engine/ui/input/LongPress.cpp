/*
 * Starts a timer at each press and reports a hold only if that press still lasts when it runs out.
 */
#include "engine/ui/input/LongPress.h"

#include "engine/core/Waits.h"
#include "engine/ui/input/Pointer.h"

void LongPress::OnPointerDown(const PointerEvent& event) {
  int32_t press = ++_press;
  Timer(_seconds, Clock::Real).Subscribe(this, [=, this, finger = event.Finger] {
    if (press != _press || !_subjectHold.HasSubscribers()) return;
    Pointer::CancelClick(finger);
    _subjectHold.Send();
  });
}
