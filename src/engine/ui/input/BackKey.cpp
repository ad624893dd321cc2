#include "engine/ui/input/BackKey.h"

#include <algorithm>
#include <vector>

#include "engine/core/Time.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/widgets/Button.h"

namespace {
constexpr double restSeconds = 0.6;  // for an eye to see the change, and a thumb to stop
constexpr double answerSeconds = 1;  // within which a window closes that was told to

struct Target {
  Handle<Node> Place;
  Handle<Button> Clicked;  // none where the key is only swallowed
  bool IsOfDevice = false;
};
std::vector<Target> targets;
std::function<bool()> condition;
Handle<Node> top;  // the last in the frame before
double lastInput = 0, restsUntil = 0;

bool Shows(const Target& target) { return target.Place && target.Place->IsActive(); }
}  // namespace

void BackKey::Register(Handle<Button> button) {
  std::erase_if(targets, [](auto& target) { return !target.Place; });
  if (button) targets.push_back({&button->GetNode(), button});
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
  targets.push_back({window, {}});
}

void BackKey::SetLastResort(Handle<Node> window, Handle<Button> button) {
  auto found = std::ranges::find_if(targets, [&](auto& target) { return target.Place == window; });
  if (found != targets.end()) found->Clicked = button;
}

bool BackKey::Press() {
  lastInput = Time::Now(Clock::Real);
  auto found = std::ranges::find_if(targets.rbegin(), targets.rend(), Shows);
  const Target target = found == targets.rend() ? Target() : *found;
  if (lastInput < restsUntil || (!target.IsOfDevice && condition && !condition())) return true;
  if (target.Clicked && target.Clicked->IsInteractable()) target.Clicked->Click();
  return bool(target.Place);
}

void BackKey::SetCondition(std::function<bool()> mayPress) { condition = std::move(mayPress); }

void BackKey::EndFrame() {
  const double now = Time::Now(Clock::Real);
  if (!Pointer::Fingers().empty()) lastInput = now;
  const bool hasClosed =
      top.IsDestroyed() ||
      (top && std::ranges::none_of(targets, [](auto& target) { return target.Place == top && Shows(target); }));
  if (hasClosed && now > lastInput + answerSeconds) restsUntil = now + restSeconds;
  auto last = std::ranges::find_if(targets.rbegin(), targets.rend(), Shows);
  top = last == targets.rend() ? Handle<Node>() : last->Place;
}

void BackKey::Reset() {
  targets.clear();
  condition = nullptr;
  top = nullptr;
  lastInput = restsUntil = 0;
}
