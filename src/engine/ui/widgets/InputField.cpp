/*
 * Edits the text of a label and keeps caret, composition and scroll beside it. One field at most
 * is edited at a time, named by the shared handle: Focus takes it over, EndEdit clears it. Type,
 * Compose and the deleting keys all change the text through Replace, which moves the caret, stores
 * by Hold and tells the listeners, while SetText stores without telling them. Update settles
 * blinking and scroll, and Draw paints the caret from that.
 */
#include "engine/ui/widgets/InputField.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/core/Utf16.h"
#include "engine/ui/paint/Painter.h"

namespace {
Handle<InputField> edited;

/// The letter before or after a byte of a UTF-8 text.
size_t Before(std::string_view text, size_t at) {
  // Bytes of the form 10xxxxxx continue a letter, so the step goes on until one that begins it:
  // from the end of a two-byte letter it goes back by 2.
  while (at > 0 && (uint8_t(text[--at]) & 0xC0) == 0x80) {
  }
  return at;
}
size_t After(std::string_view text, size_t at) {
  while (at < text.size() && ++at < text.size() && (uint8_t(text[at]) & 0xC0) == 0x80) {
  }
  return at;
}

/// A Korean syllable is put together until another key follows, so that the last one of a line never ends by itself.
bool IsHangul(std::string_view text) {
  // Whole syllables and single letters of the compatibility block count. An empty text would pass
  // too, so the caller rules that out first.
  return std::ranges::all_of(Utf16::Units(text), [](char16_t letter) {
    return (letter >= 0xAC00 && letter <= 0xD7A3) || (letter >= 0x3131 && letter <= 0x318E);
  });
}
}  // namespace

Handle<InputField> InputField::Edited() { return edited; }

void InputField::Focus() {
  CatchUp();
  if (!IsActive() || IsFocused()) return;
  // This must come before the handle changes, since EndEdit does nothing for a field that isn't
  // focused.
  if (edited) edited->EndEdit();
  edited = this;
  _caret = GetText().size();
  _typedAt = Time::Now(Clock::Real);
}

void InputField::EndEdit() {
  if (!IsFocused()) return;
  edited = nullptr;
  _composing = 0;
}

void InputField::SetText(std::string text) {
  _composing = 0;
  _caret = text.size();
  Hold(std::move(text));
}

void InputField::SetSecret(bool isSecret) {
  // A copy taken before the flag turns, because GetText chooses between _hidden and the label by
  // it.
  std::string text = GetText();
  _secret = isSecret;
  Hold(std::move(text));
}

void InputField::Hold(std::string text) {
  if (_secret) {
    _hidden = std::move(text);
    // One star per byte, so that a byte position in the hidden text is also valid in the label,
    // for the caret and for taps.
    text = std::string(_hidden.size(), '*');
  }
  _text->SetText(std::move(text));
}

void InputField::OnPointerClick(const PointerEvent& event) {
  Focus();
  Box& box = _text->GetBox();
  // Focus has put the caret at the end, so the tapped place is set after it.
  _caret = _text->Lines().ByteAt(box.FromScreen(event.Position) - box.Area().Min);
  _composing = 0;
}

// ---- Typing

void InputField::Replace(size_t from, size_t to, std::string_view text) {
  std::string whole = GetText();
  whole.replace(from, to - from, text);
  _caret = from + text.size();
  _typedAt = Time::Now(Clock::Real);
  if (whole == GetText()) return;
  // Stored before the listeners hear of it, so that GetText already gives them the new text.
  Hold(whole);
  _subjectChange.Send(whole);
}

void InputField::Compose(std::string_view text) {
  // With the caret at 5 and 3 bytes composed, bytes 2 to 5 are replaced. The minimum keeps the
  // unsigned difference from wrapping below 0.
  size_t from = Caret() - std::min(_composing, Caret());
  Replace(from, Caret(), text);
  _composing = text.size();
}

void InputField::Type(std::string_view text) {
  // Takes out the unfinished letters first, so that the final ones replace them and they don't
  // count towards the limit.
  Compose("");
  std::string line(text);
  std::erase_if(line, [](char letter) { return uint8_t(letter) < 32; });
  // With a limit of 10 and 8 units present, only the first 2 of 5 typed ones go in.
  if (_limit > 0) line = Utf16::Sub(line, 0, std::max(0, _limit - Utf16::Length(GetText())));
  Replace(Caret(), Caret(), line);
}

void InputField::Press(const std::string& key) {
  const std::string& text = GetText();
  size_t caret = Caret();
  const bool isReturn = key == "Return" || key == "Keypad Enter";
  const std::string_view composed = std::string_view(text).substr(caret - std::min(_composing, caret), _composing);
  if (!composed.empty() && !(isReturn && IsHangul(composed))) return;  // for the input method
  if (key == "Escape") return EndEdit();
  if (isReturn) {
    EndEdit();
    return _subjectSubmit.Send(text);
  }
  if (key == "Backspace") return Replace(Before(text, caret), caret, "");
  if (key == "Delete") return Replace(caret, After(text, caret), "");
  if (key == "Left") _caret = Before(text, caret);
  if (key == "Right") _caret = After(text, caret);
  if (key == "Home") _caret = 0;
  if (key == "End") _caret = text.size();
}

// ---- Looks

void InputField::Update() {
  if (_placeholder) _placeholder->SetActive(GetText().empty());
  // The caret shows in the first half of each second since the last typing, so it is visible right
  // after a key.
  bool shows = IsFocused() && std::fmod(Time::Now(Clock::Real) - _typedAt, 1.0) < 0.5;
  if (shows != std::exchange(_showsCaret, shows) || shows) Redraw();
  ScrollToCaret();
}

/// A line longer than its label moves no further than the caret needs, and shows its beginning when the edit ends.
void InputField::ScrollToCaret() {
  Box& label = _text->GetBox();
  float scrolled = 0;
  if (IsFocused()) {
    const float width = label.Area().Size.x, caret = _text->Lines().CaretAt(Caret()).Min.x;
    const float overhang = _text->Lines().CaretAt(GetText().size()).Min.x - width;
    // In a label 100 wide with the caret at 130 and the text's end at 150, an unscrolled line
    // moves by 30: the least that shows the caret, and within the overhang of 50.
    scrolled = std::clamp(std::clamp(_scrolled, caret - std::max(width, 0.0f), caret), 0.0f, std::max(overhang, 0.0f));
  }
  // Only the difference is applied, so the label's unscrolled place needs no storing.
  if (scrolled != _scrolled) label.SetX(label.Position().x + std::exchange(_scrolled, scrolled) - scrolled);
}

void InputField::Draw(Painter& painter, const Inherited&) {
  if (!_showsCaret) return;
  Rect caret = _text->Lines().CaretAt(Caret());
  caret.Min += Vec2(_text->GetNode().LocalPosition()) + _text->GetBox().Area().Min - Vec2(2, 0);
  caret.Size.x = 4;
  painter.DrawFrame(caret, {.Fill = _text->GetColor(), .Radii = Vec4(2)});
}
