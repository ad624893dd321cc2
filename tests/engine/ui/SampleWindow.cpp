/*
 * Draws one complete game window with fixed numbers, and keeps no state of its own between calls.
 * Positions are given from the top of the screen, and At turns them into the painter's
 * coordinates, which count from below. Text, Cell, Button, Row and Tab are the building blocks;
 * Window, Head, Materials and Question put them together. Later calls paint over earlier ones, so
 * the order of the calls is part of the picture.
 */
#include "SampleWindow.h"

#include "engine/ui/paint/Painter.h"
#include "engine/ui/text/TextLayout.h"

namespace {
constexpr Color plum = Color::Hex(0x2B1B33), cream = Color::Hex(0xFFF3DA), sand = Color::Hex(0xF3E2BD),
                closed = Color::Hex(0xD9C7A6), violet = Color::Hex(0x5B3A8C), soft = Color::Hex(0x6E5661);
constexpr Vec2 middle{0.5f, 0.5f}, left{0, 0.5f}, right{1, 0.5f};

// The result holds the lower left corner. At(60, 250, 960, 1400) begins at 1920 - 250 - 1400 = 270
// from below.
Rect At(float x, float y, float width, float height) { return {{x, 1920 - y - height}, {width, height}}; }

// Holds references only, so the painter and the fonts must outlive it.
struct Sketch {
  Painter& painter;
  Fonts& fonts;

  // The area serves twice: its size is the box in which lines wrap and align, its corner is where
  // that box is drawn.
  void Text(Rect area, std::string_view text, float size, Ink ink, Vec2 align = middle, bool bold = true) {
    TextStyle style{.Face = {0, bold}, .Size = size, .Align = align};
    painter.DrawText(area.Min, TextLayout(fonts, text, style, area.Size), ink);
  }

  // The icon is scaled from the cell and centred: a cell of 150 with 0.66 gets an icon of 99.
  // Since y counts upwards, the amount lands at the lower right and the level at the upper left.
  // Cells wider than 200, like the one in Head, get the deeper lip of 10.
  void Cell(Rect area, Color grade, const char* icon, const char* amount, const char* level = "",
            float iconSize = 0.66f) {
    painter.DrawFrame(
        area, {.Fill = grade, .Radii = Vec4(24), .Outline = 6, .Edge = 6, .Lip = area.Size.x > 200 ? 10.f : 8.f});
    Vec2 size = area.Size * iconSize;
    painter.DrawIcon({area.Center() - size / 2.0f, size}, icon, {.Fill = {1, 1, 1}, .Outline = 3});
    Ink ink{.Fill = {1, 1, 1}, .Outline = 4.5f};
    Text({area.Min + Vec2(0, 9), {area.Size.x - 13, 40}}, amount, 30, ink, right);
    Text({area.Min + Vec2(14, area.Size.y - 45), {area.Size.x, 40}}, level, 26, ink, left);
  }

  void Button(Rect area, Color color, std::string_view text, const char* icon = nullptr) {
    painter.DrawFrame(area, {.Fill = color, .Radii = Vec4(28), .Outline = 6, .Edge = 6, .Lip = 12, .Drop = 6});
    // A copy, so that moving the caption leaves the frame where it is.
    Rect face = area;
    if (icon) {
      // Placed before `face` moves, since its centre is used here. The icon spans 96 to 44 units
      // left of the middle, and the caption is then centred 32 to the right of it.
      painter.DrawIcon({face.Center() - Vec2(96, 26), {52, 52}}, icon, {.Fill = Color::Hex(0xFFE27A), .Outline = 2});
      face.Min.x += 32;
    }
    Text(face, text, 38, {.Fill = {1, 1, 1}, .Drop = 3, .Shadow = plum.WithAlpha(0.7f)});
  }

  // `valueRight` is where the value ends and must lie beyond 500, where its area begins. `more`
  // ends at 955, so a row that has one needs a smaller `valueRight`: 861 with "+310", 939 without.
  void Row(float y, const char* icon, const char* name, const char* value, float valueRight, const char* more = "") {
    painter.DrawFrame(At(106, y, 868, 80), {.Fill = sand, .Radii = Vec4(20)});
    painter.DrawIcon(At(126, y + 16, 48, 48), icon, {.Fill = violet});
    Text(At(192, y, 500, 80), name, 38, {.Fill = plum}, left, false);
    Text(At(500, y, valueRight - 500, 80), value, 36, {.Fill = plum}, right);
    Text(At(700, y, 255, 80), more, 36, {.Fill = Color::Hex(0x3E9C2F)}, right);
  }

  void Tab(float x, const char* name, bool open) {
    // The upper corners alone are round. Open or closed, a tab ends at 1066, six units inside the
    // panel that Materials begins at 1060.
    Frame frame{.Fill = open ? cream : closed, .Radii = {26, 26, 0, 0}, .Outline = 6};
    painter.DrawFrame(At(x, open ? 960 : 958, 284, open ? 106 : 108), frame);
    Text(At(x, 962, 284, 104), name, 36, {.Fill = open ? plum : soft});
  }

  void Window() {
    painter.DrawFrame(At(60, 250, 960, 1400), {.Fill = cream,
                                               .Radii = Vec4(36),
                                               .Outline = 6,
                                               .Rim = 6,
                                               .Light = {1, 1, 1, 0.7f},
                                               .Drop = 10,
                                               .Shadow = plum.WithAlpha(0.6f)});
    // Has the same place, width and upper radius as the window, so that the corners coincide.
    painter.DrawFrame(At(60, 250, 960, 112), {.Fill = violet, .Radii = {36, 36, 0, 0}, .Outline = 6});
    Text(At(60, 250, 960, 112), "Sunforged Blade", 54, {.Fill = cream, .Drop = 4});
    // Reaches 16 units past the right edge of the window and 20 above it, so it has to come after
    // both frames.
    Rect close = At(932, 230, 104, 104);
    painter.DrawFrame(close,
                      {.Fill = Color::Hex(0xE2543F), .Radii = Vec4(52), .Outline = 6, .Edge = 6, .Lip = 12, .Drop = 6});
    Text({close.Min + Vec2(0, 7), close.Size}, "×", 84, {.Fill = {1, 1, 1}, .Drop = 3, .Shadow = plum.WithAlpha(0.7f)});
  }

  void Head() {
    Cell(At(106, 401, 220, 220), Color::Hex(0xF2A11E), "broadsword", "+12", "Lv 45", 0.64f);
    Text(At(358, 395, 600, 60), "Legendary · Sword", 34, {.Fill = Color::Hex(0xF2A11E)}, left);
    // The colour in the tag is `soft` written out; a change to one needs the other.
    Text(At(358, 450, 600, 80), "12,480 <size=34><color=#6E5661>power</color></size>", 58, {.Fill = plum}, left);

    Rect gauge = At(358, 531, 616, 34);
    painter.DrawFrame(gauge, {.Fill = Color::Hex(0x4A3552), .Radii = Vec4(17), .Outline = 5});
    // Cuts what is drawn next to its left 45 %: of the 606 units inside the gauge about 273
    // remain. The part stays set until it is replaced, so without the reset below the text that
    // follows would be cut as well. 0.45 also has to agree with "Level 45 of 100".
    painter.SetPart({PaintPart::Kind::FromLeft, 0.45f});
    painter.DrawFrame({gauge.Min + 5.0f, gauge.Size - 10.0f},
                      {.Fill = Color::Hex(0x5FBF45), .Radii = Vec4(12), .Edge = 8});
    painter.SetPart({});
    Text(At(358, 570, 600, 54), "Level 45 of 100", 30, {.Fill = soft}, left, false);
  }

  void Materials() {
    painter.DrawFrame(At(106, 1060, 868, 390), {.Fill = cream, .Radii = {0, 0, 26, 26}, .Outline = 6});
    // Neighbouring tabs overlap by two units, so the open one comes last and lies on top.
    Tab(398, "강화", false);
    Tab(680, "継承", false);
    Tab(116, "Materials", true);
    // Paints over the line between the open tab and the panel, so that they look like one piece.
    // It leaves six units free on either side of the tab, which spans 116 to 400, to keep its
    // outline.
    painter.DrawFrame(At(122, 1054, 272, 12), {.Fill = cream});

    struct {
      unsigned grade;
      const char *icon, *amount, *level;
    } cells[] = {{0x69B84E, "minerals", "24", ""},      {0x3E8FDE, "cut-diamond", "3", ""},
                 {0x9A5CDB, "feather", "1", ""},        {0xF2A11E, "two-coins", "9k", ""},
                 {0xB9B2A6, "pestle-mortar", "12", ""}, {0xDE4638, "bull-horns", "1", ""},
                 {0x1B7F7B, "sea-dragon", "1", "Lv 9"}, {0xB9B2A6, "battle-gear", "", ""}};
    for (int i = 0; i < 8; ++i) {
      auto& cell = cells[i];
      // Cells stand 176 apart both ways, 150 and a gap of 26. The first four fill the upper row
      // and the others the row at 1269.
      Cell(At(201 + 176.f * float(i % 4), i < 4 ? 1093 : 1269, 150, 150), Color::Hex(cell.grade), cell.icon,
           cell.amount, cell.level);
    }
  }

  void Question() {
    // Begins at 1618, while the window ends at 1650, so it overlaps the window and must be drawn
    // after it.
    painter.DrawFrame(At(150, 1618, 780, 300),
                      {.Fill = cream, .Radii = Vec4(36), .Outline = 6, .Rim = 6, .Light = {1, 1, 1, 0.7f}});
    Text(At(150, 1650, 780, 92), "Sell this blade for 4,200 coins?", 40, {.Fill = plum}, middle, false);
    Button(At(196, 1771, 331, 103), Color::Hex(0xE2543F), "No");
    Button(At(553, 1771, 331, 103), Color::Hex(0x5FBF45), "Yes");
  }
};
}  // namespace

// Window comes first, as everything else lies on it, and Question last. The three rows are 93
// apart with a height of 80, which leaves 13 between them.
void DrawSampleWindow(Painter& painter, Fonts& fonts) {
  Sketch sketch{painter, fonts};
  sketch.Window();
  sketch.Head();
  sketch.Row(657, "broadsword", "Attack", "8,240", 861, "+310");
  sketch.Row(750, "lightning-storm", "Critical rate", "18.5 %", 939);
  sketch.Row(843, "fire-ring", "Burns what it hits", "Lv 3", 939);
  sketch.Materials();
  sketch.Button(At(106, 1492, 362, 104), Color::Hex(0x3E9BDC), "Equip");
  sketch.Button(At(495, 1488, 479, 113), Color::Hex(0xF6AE2D), "12,500", "two-coins");
  sketch.Question();
}
