/*
 * Turns control names into touches and key presses on the running game, and reads back what the
 * screen shows. Each call looks its name up anew in the driver's sight, so no node is kept between
 * calls. Taps and holds by name all run through HoldWhile; sliding, tapping the field and going
 * back press by themselves. Once carried out, these gestures end in LetItAnswer, which waits until
 * the game takes input again.
 */
#include "tools/testplayer/Hands.h"

#include <cctype>

#include "engine/ui/Interface.h"
#include "engine/ui/input/Keys.h"
#include "engine/ui/input/LateTaps.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/widgets/Button.h"
#include "framework/input/InputBlockController.h"
#include "tools/driver/Driver.h"
#include "tools/driver/Screen.h"

namespace {
constexpr double LongestAnswer = 30;
}

bool Hands::Sees(const std::string& name) const { return bool(_game.Sight().Find(name)); }

std::string Hands::Read(const std::string& name) const {
  auto& screen = _game.Sight();
  auto node = screen.Find(name);
  auto text = node ? screen.TextAt(*node) : nullptr;
  return text ? text->GetText() : "";
}

std::optional<int64_t> Hands::ReadNumber(const std::string& name) const {
  std::string digits;
  bool isInTag = false;
  for (char letter : Read(name)) {
    if (letter == '<' || letter == '>') isInTag = letter == '<';
    // Commas between digits are dropped, so "1,234" gives 1234. The '>' that ends a tag isn't
    // skipped: behind digits it ends the number, and "12</b>K" gives 12.
    if (isInTag || (letter == ',' && !digits.empty())) continue;
    if (std::isdigit(static_cast<unsigned char>(letter)) || (letter == '.' && !digits.empty())) {
      digits += letter;
    } else if (!digits.empty()) {
      // The place in "KMBT" gives the power of 1000: for "1.2K" it is 0, so 1.2 * 1000 = 1200. Any
      // other letter leaves the number as it is.
      size_t size = std::string_view("KMBT").find(letter);
      return ToInt64(std::stod(digits) * (size == std::string_view::npos ? 1 : std::pow(1000.0, double(size + 1))));
    }
  }
  return digits.empty() ? std::nullopt : std::optional(ToInt64(std::stod(digits)));
}

std::optional<Vec2> Hands::Aim(const std::string& name) const {
  auto& screen = _game.Sight();
  auto node = screen.Find(name);
  if (!node) return std::nullopt;
  if (auto button = node->Get<Button>(); button && !button->IsInteractable()) return std::nullopt;
  return screen.TryReach(*node);
}

bool Hands::Hold(const std::string& name, double seconds) const {
  return HoldWhile(name, [this, seconds]() mutable {
    // The first call waits the whole time and sets it to 0; a tap, with 0 seconds, lasts just the
    // 0.04 of HoldWhile.
    if (seconds > 0) Wait(std::exchange(seconds, 0));
    return false;
  });
}

bool Hands::HoldWhile(const std::string& name, const std::function<bool()>& goesOn) const {
  if (!Sees(name)) return false;
  _game.Reveal(name);
  auto pixel = Aim(name);
  while (pixel && LateTaps::IsLate(*pixel)) {  // nobody answers a change so soon
    Wait(0.04);
    // Aimed anew after each wait, as the control may have moved or gone meanwhile.
    pixel = Aim(name);
  }
  if (!pixel) return false;
  Pointer::Down(0, *pixel);
  do {
    Wait(0.04);
  } while (goesOn());
  Pointer::Up(0, *pixel);
  LetItAnswer(name);
  return true;
}

bool Hands::TapAny(std::initializer_list<const char*> names) const {
  return std::ranges::any_of(names, [this](const char* name) { return Tap(name); });
}

void Hands::TapField(Vec2 offset, int32_t times) const {
  for (; times > 0; --times) {
    Pointer::Tap(Vec2(Interface::ScreenSize()) * 0.5f + offset * Interface::ScreenScale());
    Wait(0.05);
  }
  LetItAnswer();
}

void Hands::Scroll(const std::string& name, float down) const {
  if (!Reaches(name)) return;
  try {
    _game.Scroll(name, down);
  } catch (const std::runtime_error&) {  // a sign that the game is waiting has come over it just now
  }
}

void Hands::Slide(const std::string& name, float share) const {
  constexpr int32_t steps = 10;
  auto rect = _game.Sight().PixelsOf(name);
  if (!rect) return;
  auto at = [&](int32_t step) {
    // Goes from 3% of the width to 99% for a share of 1, and to about 32% for 0.3.
    return rect->Min + rect->Size * Vec2(0.03f + 0.96f * share * float(step) / steps, 0.5f);
  };
  Pointer::Down(0, at(0));
  for (int32_t step = 1; step <= steps; ++step) {
    Wait(0.04);
    Pointer::Move(0, at(step));
  }
  Wait(0.04);
  Pointer::Up(0, at(steps));
  LetItAnswer();
}

void Hands::Back() const {
  Keys::Down("Escape");
  Wait(0.04);
  Keys::Up("Escape");
  LetItAnswer();
}

void Hands::Wait(double seconds) const { _game.Wait(seconds); }

void Hands::LetItAnswer(const std::string& control) const {
  // Cut at the first bracket, "list/row[3]/buy" is known as "list/row".
  const bool isNew = !control.empty() && _known.insert(control.substr(0, control.find('['))).second;  // rows are alike
  const bool isTalk = control == "story";  // each line is new
  Wait(isNew || isTalk ? _secondsToRead : _secondsToGlance);
  const auto isBusy = [] { return InputBlockController::IsBlocking() || LateTaps::IsResting(); };
  // Gives up after about 30 seconds, so a lasting block can't hold the player forever.
  for (double waited = 0; isBusy() && waited < LongestAnswer; waited += 0.1) Wait(0.1);
}
