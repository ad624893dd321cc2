/*
 * Cuts a text into pieces, one a glyph, and lays them out in lines. The constructor shapes
 * everything once, in em, and notes before each word how well a line could end there. `Break` then
 * only multiplies and adds, so `SizeToFit` and `BreakBetweenWords` can call it for many sizes
 * without shaping again.
 */
#include "engine/ui/text/LineBreaker.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/ui/text/RichText.h"
#include "engine/ui/text/Utf8.h"
#include "engine/ui/text/Words.h"

namespace {
bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000 || c == 0x200B; }

/// Scripts that are written without spaces: a line may end after any of their signs. Korean breaks at its spaces.
bool IsUnspaced(char32_t c) {
  // Hangul syllables and jamo fall into the gaps between these ranges.
  return (c >= 0x2E80 && c < 0x3130) || (c >= 0x3190 && c < 0xA4D0) || (c >= 0xF900 && c < 0xFB00) ||
         (c >= 0xFE30 && c < 0xFE50) || (c >= 0xFF00 && c < 0xFFA0) || (c >= 0x20000 && c < 0x40000);
}

bool IsDigit(char32_t c) { return c >= '0' && c <= '9'; }
bool IsIn(std::u32string_view signs, char32_t c) { return signs.find(c) != signs.npos; }

bool MayBreak(char32_t before, char32_t after) {
  constexpr std::u32string_view neverFirst =
      U"!%),.:;?]}"
      U"、。〉》」』】〕〗〙〜・ーぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ々ゝゞヽヾ！％），．：；？］｝～”’…";
  constexpr std::u32string_view neverLast = U"([{〈《「『【〔〖〘（［｛“‘$₩￥￦";
  // Of several blanks, only the last allows a break, so all of them stay at the end of the old
  // line.
  if (IsBlank(before)) return !IsBlank(after);
  // Two Latin letters stop here too: their words break only at blanks. "秒3" goes on, since its
  // first sign is unspaced.
  if (!IsUnspaced(before) && (!IsUnspaced(after) || IsDigit(before))) return false;  // "3秒" stays whole
  return !IsIn(neverFirst, after) && !IsIn(neverLast, before) && !IsBlank(after);
}

/// Korean words of one syllable that belong to the next one: "this", "two", "more", "not".
bool IsLeading(char32_t word) { return IsIn(U"이그저한두세네첫새더안못수", word); }

bool IsHiragana(char32_t c) { return c >= 0x3041 && c < 0x30A0; }

/// Without spaces, a line reads well if it ends at a mark. Japanese phrases also end where the small words in hiragana
/// give way to the next word; within a word or before its particle a line ends badly.
LineBreaker::LineEnd EndBetween(char32_t last, char32_t next) {
  using enum LineBreaker::LineEnd;
  constexpr std::u32string_view marks = U"、，：；…", closing = U"」』）”", opening = U"「『（“", prefixes = U"おご";
  // The order of these tests matters: a sentence mark wins over all, and signs of one word are
  // held together before the change of script is looked at.
  if (IsIn(U"。！？", last)) return Sentence;
  if (IsBlank(last) || IsIn(marks, last) || IsIn(opening, next) || last == U'を') return Phrase;
  if (IsIn(closing, last)) return IsHiragana(next) ? InPhrase : Phrase;
  if (AreInOneWord(last, next)) return InWord;
  // In "私は東京" a phrase may end behind は; in "お茶" it doesn't, since お is a prefix.
  return IsHiragana(last) && !IsHiragana(next) && !IsIn(prefixes, last) ? Phrase : InPhrase;
}
}  // namespace

LineBreaker::LineBreaker(Fonts& fonts, std::string_view text, const TextStyle& style) : _style(style) {
  // Must come before any shaping, as it ends the life of words handed out earlier.
  fonts.Trim();
  _pieces.reserve(text.size());
  if (!style.Tags || text.find('<') == text.npos) {
    Add(fonts, text, 0, text.size(), {.Factor = 1, .Tint = -1});
    return;
  }
  for (auto& span : ParseRichText(text)) {
    if (span.Tint) Tints.push_back(*span.Tint);
    Add(fonts, text, span.First, span.End,
        {.Size = span.Size, .Factor = span.Factor, .Tint = span.Tint ? int(Tints.size()) - 1 : -1});
  }
}

// Reads one span and shapes a word once its end is known. `_last`, `_lastInk` and `_wordStart`
// outlive the call, so a break between two spans is judged by the signs on both sides of the tag.
void LineBreaker::Add(Fonts& fonts, std::string_view text, size_t first, size_t end, Piece look) {
  auto addWord = [&](size_t from, size_t to, bool blank, LineEnd endBefore) {
    if (from == to) return;
    float pen = 0;
    for (auto glyph : fonts.Shape(text.substr(from, to - from), _style.Face).Glyphs) {
      Piece piece = look;
      piece.Glyph = glyph;
      // Only the glyph's own offset from the pen remains, so that a line can be summed up from any
      // piece.
      piece.Glyph.X = glyph.X - pen;
      piece.Glyph.Byte += uint32_t(from);
      piece.Blank = blank;
      // The first glyph takes the rank, the others get `No`: a line doesn't end well inside a
      // word.
      piece.EndBefore = std::exchange(endBefore, LineEnd::No);
      _pieces.push_back(piece);
      pen += glyph.Advance;
    }
  };

  size_t word = first;
  LineEnd endBefore = LineEnd::No;  // before the word being read
  for (size_t at = first; at < end;) {
    size_t start = at;
    // Cut only at the end, so that `at` still counts from the start of the whole text.
    char32_t c = NextCodePoint(text.substr(0, end), at);
    if (c == '\r' || c == '\n' || IsBlank(c)) {
      addWord(word, start, false, endBefore);
      word = at;
      if (c == '\n') {
        Piece piece = look;
        piece.Glyph.Byte = uint32_t(start);
        piece.Blank = piece.NewLine = true;
        _pieces.push_back(piece);
      } else if (c != '\r') {
        size_t before = _pieces.size();
        addWord(start, at, true, LineEnd::No);
        // One piece for a blank, however many glyphs the font made of it.
        _pieces.resize(before + 1);
        if (c == '\t') _pieces.back().Glyph.Advance = 1;
      }
    } else if (MayBreak(_last, c)) {
      addWord(word, start, false, endBefore);
      word = start;
      // In "Done. Next" the last ink before the blank is the full stop, which gives `Stop`.
      endBefore = IsBlank(_last) && IsIn(U".!?:", _lastInk) ? LineEnd::Stop : EndBetween(_last, c);
      const bool isTimeSpan = IsDigit(_wordStart) && IsDigit(c);  // "5h 12m"
      if (IsBlank(_last) && (isTimeSpan || (_isWordOneSign && IsLeading(_lastInk)))) endBefore = LineEnd::InPhrase;
    }
    if (!IsBlank(c)) {
      // Updated after the tests above, which ask about the word before. A second sign in a row
      // makes it false again.
      _isWordOneSign = _last <= U' ' || IsBlank(_last);
      if (_isWordOneSign) _wordStart = c;
      _lastInk = c;
    }
    _last = c;
  }
  addWord(word, end, false, endBefore);
}

void LineBreaker::AddLine(Lines& lines, float size, size_t first, size_t end) const {
  // A line without pieces takes the basic size, so that it still has a height.
  Line line{first, end, 0, first == end ? size : 0};
  float pen = 0;
  for (size_t i = first; i < end; ++i) {
    float own = _pieces[i].SizeAt(size);
    pen += _pieces[i].Glyph.Advance * own;
    // Blanks at the end move the pen but don't count as width.
    if (!_pieces[i].Blank) line.Width = pen;
    line.Size = std::max(line.Size, own);
  }
  // From baseline to baseline: with two lines of size 20 and a spacing of 1 that is (0.35 + 0.95)
  // * 20 = 26. The first adds its ascent only, and `Break` adds the last descent.
  float above = lines.Each.empty()
                    ? Fonts::Ascent * line.Size
                    : (Fonts::Descent * lines.Each.back().Size + Fonts::Ascent * line.Size) * _style.LineSpacing;
  lines.Size = {std::max(lines.Size.x, line.Width), lines.Size.y + above};
  lines.Each.push_back(line);
}

LineBreaker::Lines LineBreaker::Break(float size, float width, bool atStops) const {
  // What a line may leave empty to end well. Short texts look good with uneven lines, long ones don't.
  const float forPhrase = _style.Balanced ? width * 0.6f : std::min(width * 0.6f, size * 8);
  // At size 20 and width 400, a balanced text may leave 240 empty for a phrase and 280 for a
  // sentence; any other 160 for both.
  const float forSentence = _style.Balanced ? width * 0.7f : forPhrase;
  const LineEnd best = _style.Balanced ? LineEnd::Sentence : LineEnd::Phrase;
  Lines lines;
  LineEnd lastEnd = LineEnd::No;
  size_t first = 0, lastBreak = 0;
  float pen = 0;
  for (size_t i = 0; i < _pieces.size(); ++i) {
    auto& piece = _pieces[i];
    if (piece.NewLine) {
      AddLine(lines, size, first, i + 1);
      first = lastBreak = i + 1;
      lastEnd = LineEnd::No;
      pen = 0;
      continue;
    }
    if (piece.EndBefore != LineEnd::No) {
      LineEnd own = piece.EndBefore == LineEnd::Stop ? atStops ? LineEnd::Sentence : LineEnd::Phrase : piece.EndBefore;
      float mostEmpty = own == LineEnd::Sentence ? forSentence : forPhrase;
      // An end that leaves too much room counts as `InPhrase` at best. Among equal ends the later
      // one wins, which fills the line more.
      LineEnd end = std::min(own, width - pen > mostEmpty ? LineEnd::InPhrase : best);
      if (end >= lastEnd) lastEnd = end, lastBreak = i;
    }
    float advance = piece.Glyph.Advance * piece.SizeAt(size);
    // Blanks may hang over the edge. `i > first` leaves each line at least one piece, without
    // which a glyph wider than the box would loop forever. A width of 0 turns wrapping off.
    if (width > 0 && !piece.Blank && i > first && pen + advance > width + 0.01f) {
      if (lastBreak <= first) lastBreak = i, lines.CutsWords = true;
      // Ends worse than a phrase add to the sum, the worse the more.
      lines.Cuts += std::max(0, int(LineEnd::Phrase) - int(_pieces[lastBreak].EndBefore));
      AddLine(lines, size, first, lastBreak);
      lastEnd = LineEnd::No;
      // The loop steps on from here, so this piece's advance is added below.
      first = i = lastBreak;  // what stood behind the break is measured again, on its new line
      pen = 0;
      advance = _pieces[i].Glyph.Advance * _pieces[i].SizeAt(size);
    }
    pen += advance;
  }
  // Runs for an empty text as well, so there is at least one line.
  AddLine(lines, size, first, _pieces.size());
  lines.Size.y += Fonts::Descent * lines.Each.back().Size;
  return lines;
}

// Goes down in steps of 1 and changes `size` only if a smaller one keeps all words whole;
// otherwise the first result stands.
LineBreaker::Lines LineBreaker::BreakBetweenWords(float& size, float width) const {
  Lines lines = Break(size, width);
  if (!_style.Tags) return lines;
  for (float smaller = size - 1; lines.CutsWords && smaller >= Legible; --smaller) {
    Lines whole = Break(smaller, width);
    if (whole.CutsWords) continue;
    size = smaller;
    return whole;
  }
  return lines;
}

bool LineBreaker::KeepsSentences(const Lines& lines) const {
  // The last line ends with the text and isn't asked.
  return std::all_of(lines.Each.begin(), lines.Each.end() - 1, [this](const Line& line) {
    return _pieces[line.End].EndBefore >= LineEnd::Stop || _pieces[line.End - 1].NewLine;
  });
}

float LineBreaker::SizeToFit(Vec2 box) const {
  auto fits = [&](float size) {
    Lines lines = Break(size, _style.Wrap ? box.x : 0);
    return !lines.CutsWords && lines.Size.x <= box.x + 0.01f && lines.Size.y <= box.y + 0.01f;
  };
  // A smallest size of 0 or less, or not below the normal one, turns shrinking off.
  if (_style.SmallestSize <= 0 || _style.SmallestSize >= _style.Size || fits(_style.Size)) return _style.Size;
  float low = _style.SmallestSize, high = _style.Size;
  // Halves the range until it is at most 0.5: from 12 to 20 that takes four steps. The result is
  // the largest size found to fit, or the smallest allowed, which is not tried itself.
  while (high - low > 0.5f) {
    float middle = (low + high) / 2;
    (fits(middle) ? low : high) = middle;
  }
  return low;
}
