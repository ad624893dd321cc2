#pragma once
#include "engine/core/Color.h"
#include "engine/core/Palette.h"
#include "engine/core/Vector.h"

/// How a box looks: panels, buttons, cells, tabs, gauges, circles. Drawn in one go, each pixel once. Widths are units;
/// the outline lies inside the box, the shadow below it.
struct Frame {
  Color Fill;
  /// Upper left, upper right, lower right, lower left; more than half the side makes a circle.
  Vec4 Radii{0, 0, 0, 0};
  float Outline = 0;
  Color OutlineColor = Palette::Plum;
  float Edge = 0;  ///< Height of the lighter edge above.
  float Rim = 0;   ///< Width of a lighter rim all round.
  Color Light{1, 1, 1, 0.35f};
  float Lip = 0;  ///< Height of the darker lip below.
  Color Dark{0, 0, 0, 0.2f};
  float Drop = 0;  ///< How far the hard shadow falls.
  Color Shadow = Palette::Plum.WithAlpha(0.33f);
};

/// How letters and icons look. The outline lies outside the shape, under all letters of a text.
struct Ink {
  Color Fill;
  float Outline = 0;
  Color OutlineColor = Palette::Plum;
  float Drop = 0;  ///< How far the hard shadow falls, or the outline's where there is one.
  Color Shadow = Palette::Plum;
  float Blur = 0;  ///< Makes the shadow soft over this width.
};

/// Shows only a part of what is drawn: gauges and cool-downs.
struct PaintPart {
  /// The last two begin above.
  enum class Kind { FromLeft, FromRight, FromBottom, FromTop, Clockwise, CounterClockwise };
  Kind From = Kind::FromLeft;
  float Amount = 1;  ///< 0 to 1; anything that is no number counts as 0.
};

/// Changes the look of whatever is drawn: images, icons, frames and texts alike.
struct PaintEffect {
  float Grey = 0;  ///< 1: no colour left.
  Color Glow{1, 1, 1, 1};
  float GlowAmount = 0;  ///< 1: everything in the glow's colour.
  float Shine = 0;       ///< Where a bright band stands on its way over `Area`; none to be seen at 0 and 1.
  float ShineLight = 0.6f;
  Rect Area;  ///< In the units of the transform in force when the effect is set.
};
