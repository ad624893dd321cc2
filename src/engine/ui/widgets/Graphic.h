#pragma once
#include "engine/core/Color.h"
#include "engine/ui/Element.h"

/// Something to be seen: a node of its own with a colour. It catches touches where it is told to and isn't fully
/// transparent.
class Graphic : public Element {
public:
  Color GetColor() const { return _color; }
  void SetColor(Color color) {
    if (color != std::exchange(_color, color)) Redraw();
  }
  float Alpha() const { return _color.A; }
  void SetAlpha(float alpha) { SetColor(_color.WithAlpha(alpha)); }
  void SetTouchable(bool touchable) { _touchable = touchable; }

  bool MakesNode() const override { return true; }
  bool CatchesTouch(float alpha) const override { return _touchable && alpha * _color.A > 0; }
  void VisitFields(FieldVisitor& visitor) override {
    Element::VisitFields(visitor);
    visitor.Field("_color", _color);
    visitor.Field("_alpha", _color.A);
    visitor.Field("_touchable", _touchable);
  }

protected:
  explicit Graphic(bool touchable, Color color = {}) : _color(color), _touchable(touchable) {}
  void OnFieldsSet() override { Redraw(); }

  Color _color;

private:
  bool _touchable;
};
