#pragma once
#include <string>

#include "engine/ui/text/TextLayout.h"
#include "engine/ui/widgets/Graphic.h"

/// A label. Without a size of its own its box takes what the text needs; a given width breaks lines. Tags change colour
/// and size inside it: `<color=red>`, `<size=70%>`.
class Text : public Graphic {
public:
  Text() : Graphic(false, Color::Hex(0x2B1B33)) {}

  const std::string& GetText() const { return _text; }
  void SetText(std::string text);
  /// The largest, where it shrinks to fit.
  float FontSize() const { return _fontSize; }
  void SetFontSize(float size);
  /// "Eng", "Kor", "Jpn", "Chn"; empty for that of the player's language. Unknown names count as empty.
  void SetFont(std::string name);
  const std::string& FontName() const { return _font; }

  /// The font of all texts that name none. Shown ones change at once, hidden ones when they show.
  static void SetLanguage(const std::string& font);

  /// As it is drawn in its present box.
  const TextLayout& Lines();

  float ContentSize(int axis) override;
  void OnResized() override { _isOld = true; }
  void Draw(Painter& painter, const Inherited& inherited) override;
  FIELDS(_text, _font, _fontSize, _smallestSize, _lineSpacing, _bold, _wrap, _balanced, _align, _outline, _outlineColor,
         _drop)

protected:
  void OnFieldsSet() override { Change(); }
  void OnEnable() override { Change(); }
  virtual bool HasTags() const { return true; }

private:
  void Change();
  TextStyle Style() const;

  std::string _text, _font;
  float _fontSize = 38;
  float _smallestSize = 0;  // above 0 it shrinks so far to fit its box
  float _lineSpacing = 1;
  bool _bold = false, _wrap = true, _balanced = false;
  Spot _align;
  float _outline = 0, _drop = 0;
  Color _outlineColor = Color::Hex(0x2B1B33);

  TextLayout _lines;
  bool _isOld = true;
};

/// A label that shows its text as it stands, without tags.
class PlainText : public Text {
protected:
  bool HasTags() const override { return false; }
};
