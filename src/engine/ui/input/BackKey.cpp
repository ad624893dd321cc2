/*
 * Keeps a static list of what the back key may reach, the topmost last. Press takes the last entry
 * whose node is active and clicks its button, unless taps are resting or the condition forbids it.
 */
#include "engine/ui/input/BackKey.h"

#include <algorithm>
#include <vector>

#include "engine/ui/input/LateTaps.h"
#include "engine/ui/widgets/Button.h"

namespace {
struct Target {
  Handle<Node> Place;
  Handle<Button> Clicked;  // none where the key is only swallowed
  bool IsOfDevice = false;
};
std::vector<Target> targets;
std::function<bool()> condition;

/// The last that shows; an empty one where there is none.
Target Reached() {
  auto found = std::ranges::find_if(targets.rbegin(), targets.rend(),
                                    [](auto& target) { return target.Place && target.Place->IsActive(); });
  return found == targets.rend() ? Target() : *found;
}
}  // namespace

void BackKey::Register(Handle<Button> button) {
  // Only destroyed nodes are dropped; hidden ones keep their place, as they may show again.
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
  // An empty handle matches nothing here, not even the entries that only swallow.
  auto found = std::ranges::find_if(targets, [&](auto& target) { return target.Clicked && target.Clicked == button; });
  if (found != targets.end()) targets.erase(found);
}

void BackKey::Swallow(Handle<Node> window) {
  // A window that swallows already moves to the top instead of being listed twice.
  std::erase_if(targets, [&](auto& target) { return !target.Place || (target.Place == window && !target.Clicked); });
  targets.push_back({window, {}});
}

void BackKey::SetLastResort(Handle<Node> window, Handle<Button> button) {
  auto found = std::ranges::find_if(targets, [&](auto& target) { return target.Place == window; });
  if (found != targets.end()) found->Clicked = button;
}

bool BackKey::Press() {
  // Comes before the click, so that whatever it opens or closes counts as asked for.
  LateTaps::Ask();
  // A copy, because the click may change the list.
  const Target target = Reached();
  // A key that is held back still counts as taken, even where no target shows.
  if (LateTaps::IsResting() || (!target.IsOfDevice && condition && !condition())) return true;
  if (target.Clicked && target.Clicked->IsInteractable()) target.Clicked->Click();
  return bool(target.Place);
}

void BackKey::SetCondition(std::function<bool()> mayPress) { condition = std::move(mayPress); }

Handle<Node> BackKey::Window() { return Reached().Place; }

void BackKey::Reset() {
  targets.clear();
  condition = nullptr;
}
