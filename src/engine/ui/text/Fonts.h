#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

struct DistanceField;

/// What a text is set in. Each language has its font; all of them show Latin, Hangul, kana, Han, ₩ and ▶, and differ in
/// which country's form of a Han character comes first.
struct Font {
  uint8_t Language = 0;
  bool Bold = true;  ///< Titles, numbers and buttons; otherwise sentences.

  /// By name: "Eng", "Kor", "Jpn", "Chn"; nothing for any other.
  static std::optional<Font> Find(std::string_view name, bool bold = true);
  std::string_view Name() const;
  bool operator==(const Font&) const = default;
};

/// Opens the font files when a character first needs them, shapes words and makes glyphs. Sizes are in em: 1 is the
/// font size.
class Fonts {
public:
  /// Rise of a line above its baseline and depth below it, the same for every script, so that lines don't jump.
  /// Capitals and digits stand in the middle.
  static constexpr float Ascent = 0.95f, Descent = 0.35f;
  static constexpr float TexelsPerEm = 56;

  struct Glyph {
    uint32_t Id = 0;     ///< For `MakeField` and as a key; the same in all fonts that share the file.
    float X = 0, Y = 0;  ///< Of its origin, from the word's start.
    float Advance = 0;
    uint32_t Byte = 0;  ///< Where its characters begin in the word.
  };
  struct Word {
    std::vector<Glyph> Glyphs;
    float Width = 0;
  };

  Fonts();
  ~Fonts();

  /// The glyphs of a word or any short piece without line breaks. Kept, since words come again; valid until `Trim`.
  const Word& Shape(std::string_view word, Font font);
  /// Lets go of words that have not been asked for lately, once there are many.
  void Trim();

  DistanceField MakeField(uint32_t glyph);

private:
  struct Files;
  std::unique_ptr<Files> _files;
};
