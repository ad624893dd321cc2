/*
 * Gives the back key its condition: the main switch is on, neither kind of block holds, and no
 * request is counted.
 */
#include "framework/input/DefaultInputBlocker.h"

#include "engine/ui/input/BackKey.h"
#include "framework/input/AndroidBackButton.h"
#include "framework/input/BackKeyBlocker.h"
#include "framework/network/ConnectingCounter.h"

void DefaultInputBlocker::Awake() {
  BackKey::SetCondition([] {
    return AndroidBackButton::IsEnabled() && !InputBlockController::IsBlocking() && !BackKeyBlocker::IsBlocking() &&
           ConnectingCounter::ConnectCount() == 0;
  });
}
