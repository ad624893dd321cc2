#pragma once
#include "engine/core/Color.h"
#include "engine/ui/Element.h"

/// Something to be seen: a node of its own with a colour. It catches touches where it is told to and isn't fully
/// transparent.
class Graphic : public Element {
public:
  Color GetColor() const { return _color; }
  void SetColor(Color color) { _color = color; }
  float Alpha() const { return _color.A; }
  void SetAlpha(float alpha) { _color.A = alpha; }
  void SetTouchable(bool touchable) { _touchable = touchable; }

  bool MakesNode() const override { return true; }
  bool CatchesTouch(float alpha) const override { return _touchable && alpha * _color.A > 0; }
  FIELDS(_color, _touchable)

protected:
  explicit Graphic(bool touchable, Color color = {}) : _color(color), _touchable(touchable) {}

  Color _color;

private:
  bool _touchable;
};
