#include "framework/input/DefaultInputBlocker.h"

#include "engine/ui/input/BackKey.h"
#include "framework/input/BackKeyBlocker.h"
#include "framework/network/ConnectingCounter.h"

void DefaultInputBlocker::Awake() {
  BackKey::SetCondition([] {
    return !InputBlockController::IsBlocking() && !BackKeyBlocker::IsBlocking() &&
           ConnectingCounter::ConnectCount() == 0;
  });
}
