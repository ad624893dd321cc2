#include "engine/ui/input/LateTaps.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <utility>

#include "engine/core/Time.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/BackKey.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Slider.h"

namespace {
constexpr double moment = 0.55;       // for an eye to see a change, and a thumb to stop
constexpr double quickSeconds = 0.3;  // between two taps of one who doesn't look
constexpr double burstSeconds = 1.5;  // who still taps then means what they see
constexpr float sameSpot = 80;        // units of the reference size

Handle<Node> window;  // on top in the frame before
double restsUntil = 0, askedAt = -quickSeconds, tappedAt = askedAt, begunAt = askedAt;
Handle<Node> pressed;  // by the last tap, and where: a control, or the field
std::optional<Vec2> place;

bool IsBelow(Handle<Node> node, const Handle<Node>& above) {
  while (node && node != above) node = node->Parent();
  return bool(node);
}
}  // namespace

bool LateTaps::IsLate(Vec2 pixel) {
  const bool isSecond = place && Time::Now(Clock::Real) < std::min(tappedAt + quickSeconds, begunAt + burstSeconds) &&
                        glm::distance(pixel, *place) < sameSpot * Interface::ScreenScale();
  return (isSecond && Pointer::FindPressed(*place) != pressed.get()) || (IsResting() && !FindGift(pixel));
}

void LateTaps::Rest() { restsUntil = Time::Now(Clock::Real) + moment; }

void LateTaps::Uncover() { restsUntil = 0; }

bool LateTaps::IsResting() { return Time::Now(Clock::Real) < restsUntil; }

Handle<Button> LateTaps::FindGift(Vec2 pixel, const Node* cover) {
  const Node* control = Pointer::FindPressed(pixel, cover);
  const auto button = control ? control->Get<Button>() : nullptr;
  return button && button->Gives() ? button : nullptr;
}

void LateTaps::Ask() { askedAt = Time::Now(Clock::Real); }

void LateTaps::Ask(const Handle<Node>& control, std::optional<Vec2> tap) {
  pressed = control;
  place = tap;
  const double before = std::exchange(tappedAt, Time::Now(Clock::Real));
  if (control || tappedAt > before + quickSeconds) begunAt = tappedAt;
  if (control && (control->Get<Button>() || control->Get<Slider>())) Ask();
}

void LateTaps::EndFrame() {
  const Handle<Node> before = std::exchange(window, BackKey::Window());
  const bool isSame = window == before || IsBelow(window, before) || IsBelow(before, window);
  if (!isSame && Time::Now(Clock::Real) > askedAt + moment) Rest();
}

void LateTaps::Reset() {
  window = pressed = {};
  place = {};
  restsUntil = 0;
  askedAt = tappedAt = begunAt = -quickSeconds;  // who starts the game asks for what it opens, but not by a tap
}
