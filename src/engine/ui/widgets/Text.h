#pragma once
#include <string>

#include <functional>
#include "engine/core/ContentName.h"
#include "engine/core/Palette.h"
#include "engine/ui/text/TextLayout.h"
#include "engine/ui/widgets/Graphic.h"

/// A label. Without a size of its own its box takes what the text needs; a given width breaks lines. Tags change colour
/// and size inside it: `<color=red>`, `<size=70%>`. Long numbers are drawn with their thousands apart, or short where
/// they would shrink too much to be read. With a key it shows that text of the player's language, also after a change
/// of it, until code gives it another text.
class Text : public Graphic {
public:
  Text() : Graphic(false, Palette::Plum) {}

  const std::string& GetText() const { return _text; }
  /// As the player reads it.
  const std::string& DrawnText() const { return _drawn; }
  void SetText(std::string text);
  void SetKey(std::string key);
  /// The largest, where it shrinks to fit.
  float FontSize() const { return _fontSize; }
  void SetFontSize(float size);
  /// "Eng", "Kor", "Jpn", "Chn"; empty for that of the player's language. Unknown names count as empty.
  void SetFont(std::string name);
  const std::string& FontName() const { return _font; }

  /// The engine's half of `Localize::SetLanguage`: the font of all texts that name none, and keys are looked up anew.
  /// Shown texts change at once, hidden ones when they show.
  static void SetLanguage(const std::string& font);
  /// Gives the text of a key; without one a key shows in brackets.
  static void SetDictionary(std::function<std::string(const std::string& key)> dictionary);

  /// As it is drawn in its present box.
  const TextLayout& Lines();

  float ContentSize(int axis) override;
  void OnResized() override { _isOld = true; }
  void Draw(Painter& painter, const Inherited& inherited) override;
  FIELDS(_text, _key, _font, _fontSize, _smallestSize, _lineSpacing, _bold, _wrap, _balanced, _align, _outline,
         _outlineColor, _drop)

protected:
  void OnFieldsSet() override { Change(); }
  void OnEnable() override { Change(); }
  virtual bool HasTags() const { return true; }
  virtual std::string DrawnFor(const std::string& text, bool isTooSmall) const;

private:
  void Change();
  TextStyle Style() const;

  std::string _text, _drawn;
  TextKey _key;
  ::FontName _font;
  float _fontSize = 38;
  float _smallestSize = 0;  // above 0 it shrinks so far to fit its box
  float _lineSpacing = 1;
  bool _bold = false, _wrap = true;
  bool _balanced = false;  // centred lines always are
  Spot _align;
  float _outline = 0, _drop = 0;
  Color _outlineColor = Palette::Plum;

  TextLayout _lines;
  bool _isOld = true;
};

/// A label that shows its text as it stands, without tags: names, codes, what a player types.
class PlainText : public Text {
protected:
  bool HasTags() const override { return false; }
  std::string DrawnFor(const std::string& text, bool) const override { return text; }
};

/// A label for what is read in passing: it draws 15139588 as "15.1M".
class ShortNumber : public PlainText {
protected:
  std::string DrawnFor(const std::string& text, bool isTooSmall) const override;
};
