/*
 * Turns raw finger events into calls on the PointerHandlers of nodes. Down finds the touched node
 * and the one that takes the press; Move keeps track of whether the finger is still over it and
 * may turn the press into a drag; Up decides whether it was a click. A press lives in a map by
 * finger until it is released, while the list of fingers keeps it until the end of the frame for
 * those who poll.
 */
#include "engine/ui/input/Pointer.h"

#include <algorithm>
#include <glm/geometric.hpp>
#include <map>
#include <memory>

#include "engine/core/Errors.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/LateTaps.h"
#include "engine/ui/widgets/InputField.h"

namespace {
struct Press {
  PointerEvent Event;
  Handle<Node> Touched;           // the topmost node there, from which handlers are sought upwards
  Handle<Node> Pressed, Dragged;  // who got the down and the start of the drag
  Handle<InputField> Edited;      // then
  bool IsLate = false, Over = true, Clicks = true, Drags = false;
};
// The callers hold a shared pointer of their own, so a press stays valid while a handler that they
// call removes it.
std::map<int, std::shared_ptr<Press>> presses;  // by finger; handlers may end one
std::vector<Pointer::Finger> fingers;
Vec2 lastPlace{0, 0};

/// One that is down.
Pointer::Finger& FingerOf(int number) {
  // The finger must be down, since the result isn't checked. Ended entries are skipped because a
  // finger can come up and go down again within one frame and is then listed twice.
  return *std::ranges::find_if(fingers, [=](auto& finger) { return finger.Number == number && !finger.Ended; });
}

template <class Condition>
Node* FindHandler(Node* node, Condition condition) {
  // Climbs from the node to the root and returns the first with a handler that is enabled and
  // meets the condition. The condition may also do the work itself, as in Wheel.
  for (; node; node = node->Parent().get()) {
    for (auto& handler : node->GetAll<PointerHandler>()) {
      auto* component = dynamic_cast<Component*>(handler.get());
      if ((!component || component->IsEnabled()) && condition(*handler)) return node;
    }
  }
  return nullptr;
}

template <class Condition>
void Send(const Handle<Node>& node, Condition condition, void (PointerHandler::*call)(const PointerEvent&),
          const PointerEvent& event) {
  if (!node) return;
  for (auto& handler : node->GetAll<PointerHandler>()) {
    // The handle is tested at each turn, as the handler before it may have destroyed this one.
    if (handler && condition(*handler)) Guard([&] { ((*handler).*call)(event); });
  }
}

void SendPress(const Press& press, void (PointerHandler::*call)(const PointerEvent&)) {
  Send(press.Pressed, [](auto& handler) { return handler.TakesPress(); }, call, press.Event);
}
void SendDrag(const Press& press, void (PointerHandler::*call)(const PointerEvent&)) {
  Send(press.Dragged, [](auto&) { return true; }, call, press.Event);
}

/// A pixel, and how the canvas lies on the screen.
struct Touch {
  Vec2 Pixel;
  CanvasView View;
  const Node* Without;  // is passed over
};

Box* FindTouchedIn(Box& box, const Touch& touch, Inherited inherited);

/// Later siblings lie above earlier ones.
Box* FindTouchedBelow(const Node& node, const Touch& touch, const Inherited& inherited) {
  auto& children = node.Children();
  for (size_t i = children.size(); i-- > 0;) {
    if (!children[i]->IsSelfActive() || children[i].get() == touch.Without) continue;
    Box* child = Box::Of(*children[i]);
    // A node without a box takes no part itself, but its children are searched with what it
    // inherited.
    Box* touched = child ? FindTouchedIn(*child, touch, inherited) : FindTouchedBelow(*children[i], touch, inherited);
    if (touched) return touched;
  }
  return nullptr;
}

/// The touched box below this one, or itself; null where the touch goes through.
Box* FindTouchedIn(Box& box, const Touch& touch, Inherited inherited) {
  Vec2 point = box.FromScreen(touch.Pixel, touch.View);
  bool showsChildren = true;
  for (Element* element : box.Elements()) {
    if (!element->IsEnabled()) {
      if (element->IsSwitch()) return nullptr;
      continue;
    }
    // Each enabled element applies its effect before alpha and touchability are judged, as in
    // drawing.
    element->Affect(inherited);
    showsChildren = showsChildren && element->ShowsChildrenAt(point);
  }
  if (inherited.Alpha <= 0 || !inherited.Touchable) return nullptr;

  // Children are searched even where the point is outside this box: they may stick out of it, and
  // only ShowsChildrenAt cuts them off.
  Box* below = showsChildren ? FindTouchedBelow(box.GetNode(), touch, inherited) : nullptr;
  if (below) return below;
  if (!box.Area().Contains(point)) return nullptr;
  for (Element* element : box.Elements()) {
    if (element->IsEnabled() && element->CatchesTouch(inherited.Alpha)) return &box;
  }
  return nullptr;
}

// Searches anew at the finger's place, so a button that has moved away or been covered no longer
// counts as under it.
bool IsOver(const Press& press) {
  return press.Pressed && Pointer::FindPressed(press.Event.Position) == press.Pressed.get();
}

void FollowOver(Press& press) {
  // Tells the node only when the answer changes. Once a drag has begun, leaving and returning mean
  // nothing.
  if (!press.Pressed || press.Drags || IsOver(press) == press.Over) return;
  press.Over = !press.Over;
  SendPress(press, press.Over ? &PointerHandler::OnPointerReturn : &PointerHandler::OnPointerExit);
}

void TryDrag(Press& press) {
  Vec2 way = press.Event.Position - press.Event.Start;
  // The threshold is in units of the reference size: at a scale of 1.5 the finger must go 1.5
  // times as many pixels.
  if (glm::length(way) < Pointer::DragThreshold * Interface::ScreenScale()) return;
  if (press.Touched.IsDestroyed()) {  // a list may have made its rows anew under the finger
    if (Box* touched = Pointer::FindTouched(press.Event.Position)) press.Touched = &touched->GetNode();
  }
  Node* target = FindHandler(press.Touched.get(), [=](auto& handler) { return handler.TakesDrag(way); });
  // The press stays as it is, so the next move tries again with the longer way, perhaps in another
  // direction.
  if (!target) return;
  press.Drags = true;
  press.Dragged = target;
  // Another node takes the drag, so the pressed one is told that the finger has left. If both are
  // the same node, it hears only of the drag.
  if (press.Over && press.Pressed && press.Pressed != target) {
    press.Over = false;
    SendPress(press, &PointerHandler::OnPointerExit);
  }
  SendDrag(press, &PointerHandler::OnDragStart);
  SendDrag(press, &PointerHandler::OnDrag);  // a quick flick has no other move
}
}  // namespace

Box* Pointer::FindTouched(Vec2 pixel, const Node* without) {
  auto canvases = Interface::Canvases();
  // The canvas drawn last lies on top and is asked first.
  for (size_t i = canvases.size(); i-- > 0;) {
    if (Box* touched = FindTouchedIn(canvases[i]->GetBox(), {pixel, canvases[i]->View(), without}, {})) return touched;
  }
  return nullptr;
}

Node* Pointer::FindPressed(Vec2 pixel, const Node* without) {
  Box* touched = FindTouched(pixel, without);
  return FindHandler(touched ? &touched->GetNode() : nullptr, [](auto& handler) { return handler.TakesPress(); });
}

void Pointer::Down(int finger, Vec2 pixel) {
  if (presses.contains(finger)) Up(finger, pixel);  // its release was lost
  auto shared = std::make_shared<Press>(Press{.Event = {finger, pixel, pixel}});
  Press& press = *shared;
  if (Box* touched = FindTouched(pixel)) press.Touched = &touched->GetNode();
  press.Pressed = FindPressed(pixel);
  press.Edited = InputField::Edited();
  // Must be asked before Up reports this tap to LateTaps, since it is compared with the tap
  // before.
  press.IsLate = LateTaps::IsLate(pixel);
  // Stored before any handler is called, so that one can already cancel the click.
  presses[finger] = shared;
  fingers.push_back({.Number = finger, .Position = pixel, .Began = true, .Ended = false});

  // Everything from the touched node up to the root hears this, before it is known whether a drag
  // will come or who takes it.
  for (Node* node = press.Touched.get(); node; node = node->Parent().get()) {
    Send(node, [](auto&) { return true; }, &PointerHandler::OnDragReady, press.Event);
  }
  SendPress(press, &PointerHandler::OnPointerDown);
}

void Pointer::Move(int finger, Vec2 pixel) {
  // Kept even when no finger is down: the wheel acts at this place.
  lastPlace = pixel;
  auto found = presses.find(finger);
  if (found == presses.end()) return;
  auto shared = found->second;
  Press& press = *shared;
  // Needs the old position, so it comes before the next line. From (100, 200) to (110, 195) it is
  // (10, -5).
  press.Event.Delta = pixel - press.Event.Position;
  press.Event.Position = FingerOf(finger).Position = pixel;
  if (press.Event.Delta == Vec2(0)) return;
  if (press.Drags) return SendDrag(press, &PointerHandler::OnDrag);
  FollowOver(press);
  TryDrag(press);
}

void Pointer::Up(int finger, Vec2 pixel) {
  // The release may come at a new place, which can still start a drag or leave the button.
  Move(finger, pixel);
  // Looked up only after the move, whose handlers may have ended the press.
  auto found = presses.find(finger);
  if (found == presses.end()) return;
  auto shared = found->second;
  Press& press = *shared;
  // Removed before the handlers below are called, so a nested Up or LetGo doesn't end it twice.
  presses.erase(found);
  if (press.Pressed || press.IsLate) {
    // A late tap is reported without its control, so it doesn't count as asking for anything; a
    // drag is reported without a place.
    const auto control = press.IsLate ? nullptr : press.Pressed;
    // Comes before the click, so that a window which the click opens counts as asked for.
    LateTaps::Ask(control, press.Drags ? std::nullopt : std::optional(press.Event.Start));
  }
  FingerOf(finger).Ended = true;
  press.Event.Delta = Vec2(0);
  // The click comes before OnPointerUp, which the pressed node gets in any case, late or not.
  if (press.Clicks && !press.IsLate && !press.Drags && IsOver(press)) SendPress(press, &PointerHandler::OnPointerClick);
  SendPress(press, &PointerHandler::OnPointerUp);
  if (press.Drags) return SendDrag(press, &PointerHandler::OnDragEnd);
  // A tap beside the field that was edited leaves it, but only now: its window may move then, and with it the button.
  if (press.Edited && press.Pressed != &press.Edited->GetNode()) press.Edited->EndEdit();
}

void Pointer::Tap(Vec2 pixel) {
  Down(0, pixel);
  Up(0, pixel);
}

void Pointer::Wheel(Vec2 steps) {
  PointerEvent event{.Position = lastPlace, .Start = lastPlace, .Delta = steps};
  Box* touched = FindTouched(lastPlace);
  // The first handler whose OnWheel returns true ends the climb; the others up to there are merely
  // asked. Delta carries the steps.
  FindHandler(touched ? &touched->GetNode() : nullptr, [&](auto& handler) { return handler.OnWheel(event); });
}

int Pointer::Count() { return int(presses.size()); }
const std::vector<Pointer::Finger>& Pointer::Fingers() { return fingers; }

void Pointer::CancelClick(int finger) {
  auto found = presses.find(finger);
  // Only the click is lost; OnPointerUp still comes. Nothing happens if the finger is up already.
  if (found != presses.end()) found->second->Clicks = false;
}

void Pointer::LetGo() {
  // A copy, since Up erases from the map.
  for (auto& [finger, press] : std::map(presses)) {
    press->Clicks = false;
    Up(finger, press->Event.Position);
  }
}

void Pointer::Refresh() {
  // Content may move under a finger at rest, which sends no move of its own.
  for (auto& [finger, press] : std::map(presses)) FollowOver(*press);
}

void Pointer::EndFrame() {
  // A tap that began and ended within this frame could be seen until now.
  std::erase_if(fingers, [](auto& finger) { return finger.Ended; });
  for (auto& finger : fingers) finger.Began = false;
}

void Pointer::Reset() {
  // Drops the presses without telling their handlers.
  fingers.clear();
  presses.clear();
}
