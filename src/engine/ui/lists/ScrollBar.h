#pragma once
#include "engine/core/Palette.h"
#include "engine/ui/Element.h"

/// Beside a `ScrollView` on the same node: shows that there is more above or below, and how much. Nothing shows where
/// all fits.
class ScrollBar : public Element {
public:
  void Draw(Painter& painter, const Inherited& inherited) override;
  FIELDS(_color)

private:
  Color _color = Palette::Faint;  // for light ground
};
