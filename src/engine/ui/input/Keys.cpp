/*
 * Keeps which keys are held and which came up in this frame, and passes keys and text to the
 * edited field.
 */
#include "engine/ui/input/Keys.h"

#include <set>

#include "engine/ui/input/BackKey.h"
#include "engine/ui/widgets/InputField.h"

namespace {
std::set<std::string, std::less<>> held, up;
}

void Keys::Down(const std::string& key) {
  // Noted before the field gets the key, so IsHeld is true for keys typed into it as well.
  held.insert(key);
  if (auto field = InputField::Edited()) return field->Press(key);
  if (key == "Escape") BackKey::Press();
}

void Keys::Up(const std::string& key) {
  held.erase(key);
  up.insert(key);
}

void Keys::Type(std::string_view text) {
  if (auto field = InputField::Edited()) field->Type(text);
}

void Keys::Compose(std::string_view text) {
  if (auto field = InputField::Edited()) field->Compose(text);
}

bool Keys::IsHeld(std::string_view key) { return held.contains(key); }
bool Keys::CameUp(std::string_view key) { return up.contains(key); }

void Keys::EndFrame() { up.clear(); }

void Keys::Reset() {
  EndFrame();
  held.clear();
}
