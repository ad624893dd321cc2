#include "engine/ui/input/BackKey.h"

#include <vector>

#include "engine/ui/widgets/Button.h"

namespace {
struct Target {
  Handle<Node> Place;
  Handle<Button> Clicked;  // none where the key is only swallowed
};
std::vector<Target> targets;
}  // namespace

void BackKey::Register(Handle<Button> button) {
  Unregister(button);
  if (button) targets.push_back({&button->GetNode(), button});
}

void BackKey::Unregister(Handle<Button> button) {
  std::erase_if(targets, [&](auto& target) { return !target.Place || (target.Clicked && target.Clicked == button); });
}

void BackKey::Swallow(Handle<Node> window) { targets.push_back({window, {}}); }

bool BackKey::Press() {
  for (size_t i = targets.size(); i-- > 0;) {
    Target target = targets[i];
    if (!target.Place || !target.Place->IsActive()) continue;
    if (target.Clicked) target.Clicked->Click();
    return true;
  }
  return false;
}

void BackKey::Reset() { targets.clear(); }
