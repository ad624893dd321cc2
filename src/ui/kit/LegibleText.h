#pragma once
#include "engine/ui/widgets/Text.h"

/// A label whose words bring colours of their own, such as those of grades. Each is drawn as dark or light as it must
/// be on the label's ground, and white, which stands for no colour, as `white` says.
class LegibleText : public Text {
protected:
  std::string DrawnFor(const std::string& text, bool isTooSmall) const override {
    return InLegibleColors(Text::DrawnFor(text, isTooSmall));
  }
  std::string InLegibleColors(const std::string& text) const;

private:
  Color _ground = Palette::Sand, _white = Palette::Plum;
  FIELDS(_ground, _white)
};
