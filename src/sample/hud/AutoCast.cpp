/*
 * At each interval, clicks the next skill that is ready.
 */
#include "sample/hud/AutoCast.h"

#include "engine/core/Waits.h"

void AutoCast::Start() {
  Get<ToggleButton>()->Initialize(true, "AUTO", "AUTO");
  Interval(_pause).Subscribe(this, [this](int64_t) {
    if (Get<ToggleButton>()->IsOn()) CastNext();
  });
}

void AutoCast::CastNext() {
  for (size_t i = 0; i < _skills.size(); ++i) {
    // _next lives on between calls, so the turn continues after the last skill tried.
    auto& skill = _skills[_next++ % _skills.size()];
    if (!skill->IsReady()) continue;
    skill->Get<Button>()->Click();
    // Still ready means that the click cast nothing, so the next skill gets its chance.
    if (!skill->IsReady()) return;
  }
}
