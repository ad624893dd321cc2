/*
 * Checks the way from a string to glyphs: reading tags, shortening numbers, breaking and sizing
 * lines, placing carets, and turning outlines into distance fields kept in an atlas. Most tests
 * are tables of input and expected result. LinesOf lays a text out and cuts the source at the
 * bytes where lines begin, so tags and trailing spaces show up in the expected lines. The tests
 * with real fonts share one set of them, and their widths depend on those fonts.
 */
#include "engine/ui/text/DistanceField.h"

#include <gtest/gtest.h>
#include "engine/ui/text/FieldAtlas.h"
#include "engine/ui/text/Figures.h"
#include "engine/ui/text/Outline.h"
#include "engine/ui/text/RichText.h"
#include "engine/ui/text/TextLayout.h"

namespace {

/// Shared, since opening the files takes longer than any test.
Fonts& TestFonts() {
  static Fonts fonts;
  return fonts;
}

std::vector<std::string> LinesOf(std::string_view text, const TextStyle& style, Vec2 box) {
  TextLayout layout(TestFonts(), text, style, box);
  std::vector<std::string> lines;
  for (size_t i = 0; i < layout.Lines().size(); ++i) {
    // A line ends where the next begins, and the last one at the end of the text, so the pieces
    // always add up to the whole source.
    size_t end = i + 1 < layout.Lines().size() ? layout.Lines()[i + 1].Byte : text.size();
    lines.emplace_back(text.substr(layout.Lines()[i].Byte, end - layout.Lines()[i].Byte));
  }
  return lines;
}

// The point is in the units of the outline and must lie within the field. Texels are stored row by
// row.
uint8_t TexelAt(const DistanceField& field, Vec2 point) {
  Vec2 texel = point - field.Min;
  return field.Texels[size_t(int(texel.y) * field.Width + int(texel.x))];
}

TEST(RichText, OnlyKnownTagsWithGoodValuesDisappear) {
  struct Row {
    const char *text, *shown;
    std::vector<std::optional<Color>> tints;
  };
  const Color red = Color::Hex(0xff5c45), half = Color::Hex(0x06fe00, 128 / 255.0f);
  // Closing the inner colour returns to the outer one, hence red twice. A tag with an unknown name
  // or a bad value stays as text, and so does one that isn't closed by a bracket.
  for (auto& [text, shown, tints] : std::initializer_list<Row>{
           {"a<color=red>b<color=#06FE0080>c</color>d</color>e", "a|b|c|d|e", {{}, red, half, red, {}}},
           {"<size=70%>small</size><size=12>tiny", "small|tiny", {{}, {}}},
           {"<성공> 1 < 2 <b>x</b> <<1.5>>", "<성공> 1 < 2 <b>x</b> <<1.5>>", {{}}},
           {"<color=nonsense>a</color><size=-3>b<color=red", "<color=nonsense>a|<size=-3>b<color=red", {{}, {}}}}) {
    std::string joined;
    std::vector<std::optional<Color>> found;
    for (auto& span : ParseRichText(text)) {
      // Spans are byte ranges of the source, so the tags that took effect are simply what lies
      // between them.
      joined += (joined.empty() ? "" : "|") + std::string(text).substr(span.First, span.End - span.First);
      found.push_back(span.Tint);
    }
    EXPECT_EQ(joined, shown);
    EXPECT_EQ(found, tints) << text;
  }
}

TEST(Text, LongNumbersAreDrawnAsPeopleReadThem) {
  struct Row {
    const char *text, *apart, *brief;
  };
  // Grouping begins at four digits and shortening at five. Shortening keeps three digits and cuts
  // the rest, so 999999 is 999K and not 1M. Dates, years before 年, decimals, numbers with a
  // leading zero and digits behind a word such as "Max" or behind a word joiner (U+2060) stay as
  // they are. A number already grouped can still be shortened.
  for (auto& [text, apart, brief] : std::initializer_list<Row>{
           {"12345", "12,345", "12.3K"},
           {"x1234567 / 10000", "x1,234,567 / 10,000", "x1.23M / 10K"},
           {"+15139588", "+15,139,588", "+15.1M"},
           {"-999999", "-999,999", "-999K"},
           {"9223372036854775", "9,223,372,036,854,775", "9.22Q"},
           {"레벨 20000<color=#123456>70000", "레벨 20,000<color=#123456>70,000", "레벨 20K<color=#123456>70K"},
           {"9999, 2027/01/31, 2027年", "9,999, 2027/01/31, 2027年", "9,999, 2027/01/31, 2027年"},
           {"Max12345 0.12345 1,234,567 #54321 01234567", "Max12345 0.12345 1,234,567 #54321 01234567",
            "Max12345 0.12345 1.23M #54321 01234567"},
           {"천사\u20601004 50000", "천사\u20601004 50,000", "천사\u20601004 50K"},
           {"+12,345.6%, 1234.5, 20000.", "+12,345.6%, 1,234.5, 20,000.", "+12.3K%, 1,234.5, 20K."},
           {"Lv.1500/1500 .5000", "Lv.1,500/1,500 .5000", "Lv.1,500/1,500 .5000"},
           {"5 < 60000", "5 < 60,000", "5 < 60K"}}) {
    EXPECT_EQ(WithThousandsApart(text), apart);
    EXPECT_EQ(WithNumbersShort(text), brief);
  }
}

TEST(Text, EveryLanguageShowsAllScriptsAndNothingBreaksOnOthers) {
  auto idsOf = [](std::string_view text, Font font) {
    std::vector<uint32_t> ids;
    for (auto& glyph : TestFonts().Shape(text, font).Glyphs) ids.push_back(glyph.Id);
    return ids;
  };
  for (std::string_view name : {"Eng", "Kor", "Jpn", "Chn"}) {
    for (bool bold : {false, true}) {
      const Font font = Font::Find(name, bold).value();
      // U+E123 is in the private use area, so its glyph stands for whatever the fonts don't have.
      const uint32_t missing = idsOf("\uE123", font)[0];
      for (std::string_view sign : {"A", "é", "ż", "강", "あ", "ア", "漢", "₩", "▶", "…", "🎉", "👍🏽"}) {
        // Looks at the first glyph only, which is enough to tell a known sign from the box.
        EXPECT_NE(idsOf(sign, font)[0], missing) << name << " " << sign;
        EXPECT_FALSE(TestFonts().MakeField(idsOf(sign, font)[0]).Texels.empty()) << sign;
      }
      EXPECT_FALSE(TestFonts().MakeField(missing).Texels.empty()) << "the box for a missing sign must be seen";
    }
  }
  EXPECT_FALSE(Font::Find("Es"));
  EXPECT_EQ(idsOf("a\xff\xe2\x82z", {}).size(), 5u) << "a replacement sign for each broken byte";
  // A zero width space must not add to the width.
  EXPECT_EQ(TextLayout::Measure(TestFonts(), "Kim\u200B", {}), TextLayout::Measure(TestFonts(), "Kim", {}));
}

TEST(Text, LinesBreakWhereReadersExpectIt) {
  struct Row {
    const char* text;
    float width;
    std::vector<std::string> lines;
  };
  // Spaces stay at the end of their line. Korean breaks between words, Japanese also within them,
  // but a closing bracket or full stop never begins a line and an opening bracket never ends one.
  // "5h 12m" holds together, as does a word with a tag inside. A final line break leaves an empty
  // line behind it, and an empty text still has one line.
  for (auto& [text, width, lines] :
       std::initializer_list<Row>{{"one two three", 170, {"one two ", "three"}},
                                  {"one\n\ntwo\n", 500, {"one\n", "\n", "two\n", ""}},
                                  {"강화 장비를 선택", 170, {"강화 ", "장비를 ", "선택"}},
                                  {"계정입니다. 이 기기에서", 330, {"계정입니다. ", "이 기기에서"}},
                                  {"The last 5h 12m are gone", 250, {"The last ", "5h 12m are ", "gone"}},
                                  {"装備する、そして「強化」。", 150, {"装備", "する、", "そして", "「強", "化」。"}},
                                  {"Lv.<color=red>45</color>+ is", 150, {"Lv.<color=red>45</color>+ ", "is"}},
                                  {"WWWWWW", 100, {"WW", "WW", "WW"}},
                                  {"", 100, {""}}}) {
    EXPECT_EQ(LinesOf(text, {.Size = 40}, {width, 500}), lines) << text;
  }
}

TEST(Text, JapaneseAndChineseLinesEndWherePhrasesDo) {
  struct Row {
    const char* text;
    float width;
    std::vector<std::string> lines;
  };
  // Each width would allow a break at a worse place. Expected are breaks after punctuation,
  // between the parts of a compound (プレミアム, スキル), and never between a word and the particle that
  // follows it (「猛毒」を) or a number and its unit (10秒).
  for (auto& [text, width, lines] : std::initializer_list<Row>{
           {"なのに衛兵は休暇中。全員そろってね。", 480, {"なのに衛兵は休暇中。", "全員そろってね。"}},
           {"登りましょう。初めてなら報酬です。", 500, {"登りましょう。", "初めてなら報酬です。"}},
           {"能力値が伸び、新しい技を覚えます。", 360, {"能力値が伸び、", "新しい技を", "覚えます。"}},
           {"報酬をすぐに受け取れます。", 330, {"報酬をすぐに", "受け取れます。"}},
           {"使わない装備を、より良い装備に。", 410, {"使わない装備を、", "より良い装備に。"}},
           {"ルーン「猛毒」を持ちます", 260, {"ルーン", "「猛毒」を", "持ちます"}},
           {"プレミアムスキル", 200, {"プレミアム", "スキル"}},
           {"ポイントがもらえます。", 370, {"ポイントが", "もらえます。"}},
           {"金币将重置，其余全部保留。", 330, {"金币将重置，", "其余全部保留。"}},
           {"金币、关卡、英雄等级和装备等级将重置，其余保留。",
            760,
            {"金币、关卡、英雄等级和装备等级将重置，", "其余保留。"}},
           {"网络和存储空间", 190, {"网络和", "存储空间"}},
           {"持续10秒", 150, {"持续", "10秒"}}}) {
    EXPECT_EQ(LinesOf(text, {.Size = 40, .Balanced = true}, {width, 500}), lines) << text;
  }
}

TEST(Text, BalancedLinesAreAsManyAsFullOnes) {
  TextStyle style{.Size = 40};
  const Vec2 box{420, 300};
  // Filled greedily, the lines have ten and four signs; balanced they have seven each, and their
  // number stays two.
  EXPECT_EQ(LinesOf("请检查网络连接后重新再试一次", style, box),
            (std::vector<std::string>{"请检查网络连接后重新", "再试一次"}));
  style.Balanced = true;
  EXPECT_EQ(LinesOf("请检查网络连接后重新再试一次", style, box),
            (std::vector<std::string>{"请检查网络连接", "后重新再试一次"}));
  EXPECT_EQ(LinesOf("One line", style, box).size(), 1u);
}

TEST(Text, BalancedLinesKeepSentencesWholeWhereTheyFit) {
  const TextStyle style{.Size = 40, .Balanced = true};
  const Vec2 box{520, 300};
  EXPECT_EQ(LinesOf("Quests show the way. Tap one.", style, box),
            (std::vector<std::string>{"Quests show the way. ", "Tap one."}));
  EXPECT_EQ(LinesOf("Go now. A longer sentence needs two lines.", style, box).size(), 2u);
  // The short first sentence doesn't get a line to itself here: the text has to stay within two
  // lines, and the longer sentence alone would need both.
  EXPECT_NE(LinesOf("Go now. A longer sentence needs two lines.", style, box).front(), "Go now. ");
}

TEST(Text, AutoSizeIsTheLargestThatFitsAndKeepsWordsWhole) {
  const TextStyle style{.Size = 60, .SmallestSize = 10};
  for (Vec2 box : {Vec2(300, 60), Vec2(300, 200), Vec2(90, 400)}) {
    const TextLayout layout(TestFonts(), "Sunforged Blade of Dawn", style, box);
    EXPECT_LE(layout.Area().Size.x, box.x + 0.1f);
    EXPECT_LE(layout.Area().Size.y, box.y + 0.1f);
    // The text has four words, so a fifth line could only come from a cut.
    EXPECT_LE(layout.Lines().size(), 4u) << "a word was cut";
    TextStyle larger = style;
    larger.Size = layout.Size() + 1.5f;
    const Vec2 size = TextLayout::Measure(TestFonts(), "Sunforged Blade of Dawn", larger, box.x);
    // Proves that the size is the largest: 1.5 more and the text is too high or too wide, or its
    // longest word no longer fits on a line. The word is measured by itself, as wrapping could
    // hide that it was cut.
    EXPECT_TRUE(size.y > box.y || size.x > box.x || TextLayout::Measure(TestFonts(), "Sunforged", larger).x > box.x);
  }
  // No size fits here, so the smallest one is used and the text runs over its box.
  EXPECT_EQ(TextLayout(TestFonts(), "Much too long", style, {20, 20}).Size(), 10);
}

TEST(Text, AWordIsCutOnlyWhereLegibleLettersDontKeepItWhole) {
  struct Row {
    const char* text;
    float room;  // in widths of its longest word
    bool shrinks;
  };
  const TextStyle style{.Size = 40};
  const float word = TextLayout::Measure(TestFonts(), "Mountainheart", style).x;
  // The letters may shrink from 40 down to 26 to keep a word whole. Room for 0.7 of the word asks
  // for about 28 and is granted; 0.5 would ask for 20, so the size stays 40 and the word is cut.
  for (auto& [text, room, shrinks] : {Row{"Mountainheart", 1.01f, false},
                                      {"Mountainheart", 0.9f, true},
                                      {"The Mountainheart", 0.7f, true},
                                      {"Mountainheart", 0.5f, false}}) {
    SCOPED_TRACE(room);
    const TextLayout layout(TestFonts(), text, style, {word * room, 400});
    EXPECT_EQ(layout.Size() < style.Size, shrinks);
    EXPECT_GE(layout.Size(), 26);
    // Measure must come to the same height as the layout, shrinking included, or boxes fitted to
    // their text would be wrong.
    EXPECT_EQ(layout.Area().Size.y, TextLayout::Measure(TestFonts(), text, style, word * room).y);
    EXPECT_EQ(LinesOf(text, style, {word * room, 400}).back() == "Mountainheart", room > 0.6f);
  }
  TextStyle typed = style;
  // Text taken as typed, without tags, keeps its size even where a word has to be cut.
  typed.Tags = false;
  EXPECT_EQ(TextLayout(TestFonts(), "Mountainheart", typed, {word * 0.9f, 400}).Size(), 40);
}

TEST(Text, ACaretComesBackToTheByteItWasSetTo) {
  const std::string_view text = "Hi <b> 강화!\nlong words wrap";
  const TextLayout layout(TestFonts(), text, {.Align = {0.5f, 0.5f}, .Tags = false}, {260, 400});
  // Runs one past the last byte, since a caret can stand behind the text; the length is tested
  // first so that nothing is read there.
  for (size_t byte = 0; byte <= text.size(); ++byte) {
    // Bytes of the form 10xxxxxx continue a character in UTF-8. Of the three bytes of 강 the last
    // two are skipped.
    if (byte < text.size() && (text[byte] & 0xC0) == 0x80) continue;  // inside a character
    const Rect caret = layout.CaretAt(byte);
    EXPECT_EQ(layout.ByteAt(caret.Center()), byte);
  }
}

TEST(DistanceField, PartsThatOverlapMakeOneShape) {
  Outline cross;
  // Two bars that cross. All points but the first lie on an edge of one bar and inside the other,
  // where a seam would show if the bars were kept apart.
  ASSERT_TRUE(cross.AddSvg("M0 20h60v20h-60z M20 0h20v60h-20z", 1, 60));
  const DistanceField field = DistanceField::Make(cross);
  for (Vec2 inside : {Vec2(30, 30), Vec2(20, 30), Vec2(40, 30), Vec2(30, 20), Vec2(30, 40)}) {
    EXPECT_EQ(TexelAt(field, inside), 255) << "a line of a part shows within the shape";
  }
  // Ten units away from both bars, in the corner between them.
  EXPECT_LT(TexelAt(field, {10, 10}), 130);
}

TEST(DistanceField, SvgPathsAreReadAsWritten) {
  struct Row {
    const char* path;
    Vec2 inside, outside;
  };
  // All within 64 × 64, y down in the path and up in the field.
  for (auto& [path, inside, outside] :
       std::initializer_list<Row>{{"M10 10H50V30H10Z", {30, 44}, {30, 24}},
                                  {"m10,10 40,0 0 20-40 0z", {30, 44}, {30, 24}},
                                  {"M12 32a20 20 0 1 0 40 0a20 20 0 1 0-40 0", {32, 32}, {16, 48}},
                                  {"M12 32a20 20 0 0140 0z", {32, 46}, {32, 20}},
                                  {"M10 50C10 10 30 10 30 50S50 90 50 50L50 60H10z", {20, 30}, {42, 30}},
                                  {"M8 56Q32-24 56 56T56 60z", {32, 40}, {8, 40}}}) {
    Outline outline;
    EXPECT_TRUE(outline.AddSvg(path, 1, 64)) << path;
    const DistanceField field = DistanceField::Make(outline);
    EXPECT_GT(TexelAt(field, inside), 200) << path;
    EXPECT_LT(TexelAt(field, outside), 200) << path;
  }
  Outline broken;
  // A line needs two numbers, so the path is refused.
  EXPECT_FALSE(broken.AddSvg("M10 10L20", 1, 64));
}

TEST(FieldAtlas, WhenFullForgetsOnlyWhatNoFrameUses) {
  DistanceField field;
  field.Width = field.Height = 512;  // 16 a page
  field.Texels.assign(512 * 512, 7);
  FieldAtlas atlas;
  // Key 0 is the one entry that is used in every frame below.
  atlas.Add(0, field);
  for (uint64_t key = 1; key < 200; ++key) {
    atlas.NextFrame();
    // Has to come before Add: looking it up marks it as used in the new frame, and Add may drop
    // what isn't.
    ASSERT_TRUE(atlas.Find(0)) << key;
    EXPECT_GE(atlas.Add(key, field).Page, 0);
    EXPECT_TRUE(atlas.Find(key));
  }
  // Nobody asked for it after its own frame, so its place was given away. All 200 fields would
  // take 13 pages.
  EXPECT_FALSE(atlas.Find(20));
  EXPECT_EQ(atlas.Pages().size(), size_t(FieldAtlas::MostPages));
}

}  // namespace
