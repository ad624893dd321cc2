/*
 * Presses and releases move `_sunk` by a tween that redraws at each step, and Affect turns it into
 * a shift of all that inherits from the button.
 */
#include "engine/ui/widgets/Button.h"

#include "engine/ui/widgets/Image.h"

void Button::SetInteractable(bool interactable) {
  _interactable = interactable;
  Redraw();
  if (!interactable) Sink(false);
}

void Button::SetGrey(bool grey) {
  _grey = grey;
  Redraw();
}

void Button::OnPointerClick(const PointerEvent&) {
  if (_interactable && IsActive()) Click();
}

void Button::Affect(Inherited& inherited) const {
  inherited.Usable = _interactable && !_grey;
  if (_sunk == 0) return;
  auto face = Get<Image>();
  if (!face || face->Lip() == 0) return;
  inherited.Sunk = _sunk;
  inherited.Shift -= Vec3(GetNode().LocalToWorld()[1]) * face->Lip() * _sunk;
}

void Button::Sink(bool down) {
  // Starts at the present depth, so that a release halfway down doesn't jump.
  float from = _sunk, to = down && _interactable && IsActive() ? 1 : 0;
  if (_sinking) _sinking->Kill();
  _sinking = Tween(this, down ? 0.04f : 0.12f, [=, this](float t) {
               _sunk = from + (to - from) * t;
               Redraw();
             }).On(Clock::Real);
}

// Without this a button hidden while held would still be sunk when shown again.
void Button::OnDisable() {
  if (_sinking) _sinking->Kill();
  _sunk = 0;
}

void Button::OnDestroy() {
  _subjectClick.Close();
  Element::OnDestroy();
}
