/*
 * Plays random input against the game: taps, holds, drags, two fingers at once, typing, the back
 * key and a changing window size. Targets and timings are drawn from _whim where a move needs
 * them, and the note of what is about to happen comes before the input goes to Pointer or Keys.
 * Moves on a control get it from ChooseControl, which counts its choices in _touches, so that a
 * long run spreads over the controls. What a move presses, it lifts again before it returns.
 */
#include "engine/core/Format.h"
#include "engine/runtime/Engine.h"
#include "engine/ui/Interface.h"
#include "engine/ui/input/Keys.h"
#include "engine/ui/input/Pointer.h"
#include "tools/driver/Screen.h"
#include "tools/playtest/monkey/Monkey.h"

/// Of some that can be reached the one that it knows least.
std::pair<std::string, Vec2> Monkey::ChooseControl() {
  // Draws up to 30 controls, with repetition, until 4 reachable ones are found, and keeps the
  // least touched. With counts 3, 1, 2, 1 the second wins, as an equal count doesn't replace it.
  constexpr int32_t choices = 4, tries = 30;
  Screen screen;
  std::vector<Node*> controls;
  for (auto& item : screen.Items()) {
    auto control = item.Shown->Get<PointerHandler>();
    if (control && control->TakesPress()) controls.push_back(item.Shown);
  }
  // Stands when no control can be reached: the move then goes to a random pixel under the name
  // "nothing", which is counted like a path.
  std::pair<std::string, Vec2> best{"nothing", ChoosePixel()};
  int32_t leastTouches = INT32_MAX;
  for (int32_t i = 0, found = 0; i < tries && found < choices && !controls.empty(); ++i) {
    Node& control = *controls[size_t(_whim.Range(0, int32_t(controls.size())))];
    auto pixel = screen.TryReach(control);
    if (!pixel) continue;
    ++found;
    const std::string path = Screen::PathOf(control);
    // A path not met before starts at 0 here, so a new control beats one that was chosen before.
    const int32_t touches = _touches[path];
    if (touches >= leastTouches) continue;
    leastTouches = touches;
    best = {path, *pixel};
  }
  ++_touches[best.first];
  return best;
}

Vec2 Monkey::ChoosePixel() {
  const Vec2 size(Interface::ScreenSize());
  return {_whim.Range(0.0f, size.x), _whim.Range(0.0f, size.y)};
}

void Monkey::TapControl() {
  auto [name, pixel] = ChooseControl();
  Note("tapped " + name);
  Pointer::Tap(pixel);
}

void Monkey::TapAnywhere() {
  const Vec2 pixel = ChoosePixel();
  Note(Format("tapped at {0:0} {1:0}", pixel.x, pixel.y));
  Pointer::Tap(pixel);
}

void Monkey::TapTwice() {
  auto [name, pixel] = ChooseControl();
  Note("tapped twice " + name);
  Pointer::Tap(pixel);
  if (_whim.Range(0, 2) == 0) _game.Wait(Engine::StepSeconds);
  Pointer::Tap(pixel);
}

void Monkey::Hold() {
  auto [name, pixel] = ChooseControl();
  const float seconds = _whim.Range(0.1f, 3.0f);
  Note(Format("held {0} for {1:0.0} s", name, seconds));
  Pointer::Down(0, pixel);
  _game.Wait(seconds);
  Pointer::Up(0, pixel);
}

void Monkey::Drag() {
  auto [name, from] = ChooseControl();
  const Vec2 to = ChoosePixel();
  Note(Format("dragged {0} to {1:0} {2:0}", name, to.x, to.y));
  const int32_t frames = _whim.Range(1, 20);
  Pointer::Down(0, from);
  // With 4 frames the finger stops at 1/4, 2/4, 3/4 and the whole of the way, so it is at the
  // target before it is lifted.
  for (int32_t frame = 1; frame <= frames; ++frame) {
    _game.Wait(Engine::StepSeconds);
    Pointer::Move(0, glm::mix(from, to, float(frame) / float(frames)));
  }
  Pointer::Up(0, to);
}

void Monkey::TapWithTwo() {
  auto [first, firstPixel] = ChooseControl();
  // The first choice is already counted, which makes another control likelier here, though the
  // same one can come again.
  auto [second, secondPixel] = ChooseControl();
  Note("tapped at once " + first + " and " + second);
  Pointer::Down(0, firstPixel);
  Pointer::Down(1, secondPixel);
  _game.Wait(_whim.Range(0.0f, 0.1f));
  Pointer::Up(_whim.Range(0, 2) == 0 ? 0 : 1, firstPixel);
  Pointer::Up(0, firstPixel);
  Pointer::Up(1, secondPixel);
}

void Monkey::Type() {
  static constexpr const char* texts[] = {
      "1", "99999999999999999999", "-5", "Ann", "영웅", "<size=900>", "{0}", "'\"/..\\%", " ", "🦊🦊"};
  static constexpr const char* keys[] = {"Return", "Backspace", "Delete", "Home", "End", "Left", "Tab", "Space"};
  const char* text = texts[_whim.Range(0, std::ssize(texts))];
  const char* key = keys[_whim.Range(0, std::ssize(keys))];
  Note(Format("typed {0} and {1}", text, key));
  Keys::Type(text);
  Keys::Down(key);
  _game.Wait(Engine::StepSeconds);
  Keys::Up(key);
}

void Monkey::GoBack() {
  Note("pressed back");
  Keys::Down("Escape");
  _game.Wait(Engine::StepSeconds);
  Keys::Up("Escape");
}

/// To any shape, from a narrow strip to a wide one, also below a finger.
void Monkey::PullTheWindow() {
  const Int2 size(_whim.Range(300, 2000), _whim.Range(300, 2000));
  Note(Format("pulled the window to {0} x {1}", size.x, size.y));
  // Chosen on the old size, so after the change the finger may lie beyond the new edge.
  const Vec2 pixel = ChoosePixel();
  Pointer::Down(0, pixel);
  Engine::SetScreenSize(size);
  _game.Wait(_whim.Range(0.0f, 0.1f));
  Pointer::Up(0, pixel);
}
