#include "engine/ui/input/BackKey.h"

#include <algorithm>
#include <vector>

#include "engine/core/Time.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/widgets/Button.h"

namespace {
constexpr double closedSeconds = 0.6, openedSeconds = 0.45;  // for an eye to see the change, and a thumb to stop
constexpr double answerSeconds = 1;                          // within which a window opens or closes that was told to

struct Target {
  Handle<Node> Place;
  Handle<Button> Clicked;  // none where the key is only swallowed
  int64_t Number = 0;      // grows with each registration
  bool IsOfDevice = false;
};
std::vector<Target> targets;
std::function<bool()> condition;
int64_t registrations = 0;
Target top;  // whom the key reached in the frame before
double lastInput = 0, restsUntil = 0;

/// The last that shows; an empty one where there is none.
Target Reached() {
  auto found = std::ranges::find_if(targets.rbegin(), targets.rend(),
                                    [](auto& target) { return target.Place && target.Place->IsActive(); });
  return found == targets.rend() ? Target() : *found;
}

/// Or the same.
bool IsBelow(Handle<Node> node, const Handle<Node>& above) {
  while (node && node != above) node = node->Parent();
  return bool(node);
}
}  // namespace

void BackKey::Register(Handle<Button> button) {
  std::erase_if(targets, [](auto& target) { return !target.Place; });
  if (button) targets.push_back({&button->GetNode(), button, ++registrations});
}

void BackKey::RegisterLowest(Handle<Button> button) {
  if (button) targets.insert(targets.begin(), {&button->GetNode(), button});
}

void BackKey::RegisterOfDevice(Handle<Button> button) {
  Register(button);
  targets.back().IsOfDevice = true;
}

void BackKey::Unregister(Handle<Button> button) {
  auto found = std::ranges::find_if(targets, [&](auto& target) { return target.Clicked && target.Clicked == button; });
  if (found != targets.end()) targets.erase(found);
}

void BackKey::Swallow(Handle<Node> window) {
  std::erase_if(targets, [&](auto& target) { return !target.Place || (target.Place == window && !target.Clicked); });
  targets.push_back({window, {}, ++registrations});
}

void BackKey::SetLastResort(Handle<Node> window, Handle<Button> button) {
  auto found = std::ranges::find_if(targets, [&](auto& target) { return target.Place == window; });
  if (found != targets.end()) found->Clicked = button;
}

bool BackKey::Press() {
  lastInput = Time::Now(Clock::Real);
  const Target target = Reached();
  if (IsResting() || (!target.IsOfDevice && condition && !condition())) return true;
  if (target.Clicked && target.Clicked->IsInteractable()) target.Clicked->Click();
  return bool(target.Place);
}

void BackKey::SetCondition(std::function<bool()> mayPress) { condition = std::move(mayPress); }

bool BackKey::IsResting() { return Time::Now(Clock::Real) < restsUntil; }

void BackKey::EndFrame() {
  const double now = Time::Now(Clock::Real);
  lastInput = std::max(lastInput, Pointer::LastPressTime());
  const Target before = std::exchange(top, Reached());
  const bool hasClosed = top.Number < before.Number;
  const bool hasOpened = top.Number > before.Number && !IsBelow(top.Place, before.Place);
  const double rest = hasClosed ? closedSeconds : hasOpened ? openedSeconds : 0;
  if (now > lastInput + answerSeconds) restsUntil = std::max(restsUntil, now + rest);
  if (hasClosed) Pointer::RestSecondTap();
}

void BackKey::Reset() {
  targets.clear();
  condition = nullptr;
  registrations = 0;
  top = {};
  lastInput = restsUntil = 0;
}
