#pragma once
#include <span>
#include <string>
#include <vector>

#include "tools/driver/Screen.h"

class Driver;
struct Bitmap;

/// A text as it shows on the screen, letter by letter.
class Lettering {
public:
  struct Letter {
    Rect Place;  ///< Its body, without what hangs below the line; in pixels.
    Rect Ink;    ///< All that it may cover.
    float Size;  ///< In units.
    bool IsSeen = false;
    Color Fill, Outline, Ground;  ///< As they look, through whatever lies over them.
  };

  /// Of the letters that no list around them cuts off.
  explicit Lettering(const Screen::Item& item);
  bool IsInView() const { return !_letters.empty(); }
  /// Finds out what shows of them, and on what ground. The game needs pictures.
  static void Measure(std::span<Lettering> all, Driver& game);

  const std::vector<Letter>& Letters() const { return _letters; }
  const Handle<Text>& Shown() const { return _text; }
  const std::string& Name() const { return _name; }
  float OutlineWidth() const { return _outlineWidth; }  ///< In units.
  bool IsCut() const { return _isCut; }                 ///< By a list: a part is scrolled away.
  bool IsHalved() const { return _isHalved; }           ///< The same, and a line of it shows with its upper half only.
  /// Since it was made: it fades, or grows.
  bool HasChanged(const Screen& now) const;
  float Unveiled() const { return _opacity / _alpha; }  ///< Less than 1 where something lies over it.

private:
  bool Touches(const Lettering& other) const;
  void Measure(const Bitmap& black, const Bitmap& white);

  std::string _name;
  Handle<Text> _text;
  float _outlineWidth = 0, _opacity = 0, _alpha = 1;
  Vec3 _scale{1, 1, 1};
  bool _isCut = false, _isHalved = false;
  std::vector<Letter> _letters;
};
