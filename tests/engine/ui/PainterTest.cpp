/*
 * Paints into a render target of its own size and checks single pixels of the result. Paint wraps
 * each drawing in Begin and End and returns the captured bitmap, while the 8 by 8 display only has
 * to be open for the Gpu to work. The tests cover the order of gathered draws, clips and holes,
 * partial shapes, effects, soft edges of pictures and a whole window at two sizes. Points count y
 * upwards from the bottom. The last test reads sprite atlases from text and needs no display.
 */
#include "engine/ui/paint/Painter.h"

#include <gtest/gtest.h>

#include "SampleWindow.h"
#include "engine/core/Log.h"
#include "engine/render/gpu/Display.h"
#include "engine/render/gpu/Gpu.h"
#include "engine/render/gpu/RenderTarget.h"
#include "engine/render/gpu/Texture.h"
#include "engine/ui/KeepPicture.h"
#include "engine/ui/paint/SpriteAtlas.h"
#include "engine/ui/text/Fonts.h"

namespace {

constexpr Color red{1, 0, 0}, green{0, 1, 0}, blue{0, 0, 1}, white{1, 1, 1}, black{0, 0, 0};

struct PainterTest : testing::Test {
  // Declared first, so it is opened before the fonts and the painter and closed after them.
  std::unique_ptr<Display> Screen = Display::Open({.Width = 8, .Height = 8, .Offscreen = true}).value();
  Fonts Letters;
  Painter Brush{Letters};

  template <class Draw>
  Bitmap Paint(Draw draw, Int2 size = {100, 100}, float scale = 1) {
    const RenderTarget target(size);
    Gpu::Draw(&target);
    Gpu::Clear(black);
    Brush.Begin(size, scale);
    draw(Brush);
    Brush.End();
    return Gpu::Capture();
  }
};

TEST_F(PainterTest, WhatIsDrawnLaterLiesAboveThoughDrawsAreGathered) {
  const Texture picture(Bitmap(4, 4, blue));
  // Nine draws of three sorts by turns. Sent one by one they would take nine calls, so the limit
  // of four below holds only if draws are gathered.
  const Bitmap image = Paint([&](Painter& p) {
    for (float x : {0.f, 50.f}) {  // frame, picture and icon by turns, twice
      p.DrawFrame({{x, 0}, {40, 40}}, {.Fill = red});
      p.DrawPicture({{x + 10, 10}, {20, 20}}, picture);
      p.DrawFrame({{x + 15, 15}, {10, 10}}, {.Fill = green});
      p.DrawIcon({{x, 50}, {40, 40}}, "plain-square", {.Fill = white});
    }
    // Spans x from 35 to 55 and so lies over the end of the first frame and the start of the
    // second, across both rounds.
    p.DrawPicture({{35, 0}, {20, 5}}, picture);
  });
  for (int x : {0, 50}) {
    // From the outside in: the frame starts at 0, the picture at 10 and the green frame at 15, so
    // 7, 12 and 20 each hit a different layer.
    EXPECT_EQ(image.At(x + 7, 7), red);
    EXPECT_EQ(image.At(x + 12, 12), blue);
    EXPECT_EQ(image.At(x + 20, 20), green);
    EXPECT_EQ(image.At(x + 20, 70), white);
  }
  EXPECT_EQ(image.At(37, 2), blue);
  EXPECT_EQ(image.At(52, 2), blue);
  EXPECT_LE(Brush.LastFrame().Calls, 4);
}

TEST_F(PainterTest, ClipsHolesAndPartsCutWhatTheyShould) {
  const Rect all{{0, 0}, {100, 100}};
  const Frame fill{.Fill = white};
  struct Row {
    const char* name;
    std::function<void(Painter&)> draw;
    std::vector<Int2> shown, hidden;
  };
  const Row rows[] = {
      {"nested clips",
       [&](Painter& p) {
         // A radius of 40 on a side of 80 makes this a circle around (50, 50). The point (13, 13)
         // is about 52 away and so is cut, though it lies inside the rectangle. The second clip
         // ends at x = 50 and narrows the first rather than replacing it, so (5, 50) stays hidden.
         p.PushClip({{10, 10}, {80, 80}}, Vec4(40));
         p.PushClip({{0, 0}, {50, 100}});
         p.DrawFrame(all, fill);
         p.PopClip();
         p.PopClip();
       },
       {{45, 50}, {15, 50}},
       {{55, 50}, {13, 13}, {5, 50}}},
      {"a hole in a clip, and all again after them",
       [&](Painter& p) {
         p.PushClip({{0, 0}, {60, 60}});
         // The hole is a circle of radius 10 around (30, 30), so (21, 21), about 12.7 away, still
         // shows. It is ended by PopClip like a clip, which is why there are two pops.
         p.PushHole({{20, 20}, {20, 20}}, Vec4(10));
         p.DrawFrame(all, fill);
         p.PopClip();
         p.PopClip();
         p.DrawFrame({{90, 90}, {10, 10}}, fill);
       },
       {{10, 10}, {21, 21}, {95, 95}},
       {{30, 30}, {70, 30}}},
      {"a turned clip",
       [&](Painter& p) {
         // The clip keeps the transform it was pushed under, though the frame is drawn without
         // one. The square becomes a diamond whose corners reach 42.4 from the middle but whose
         // sides are only 30 away: (50, 88) at 38 shows, and (25, 25) at 35.4 is cut.
         p.SetTransform(Matrix2D::Make({50, 50}, 45));
         p.PushClip({{-30, -30}, {60, 60}});
         p.SetTransform({});
         p.DrawFrame(all, fill);
         p.PopClip();
       },
       {{50, 88}, {12, 50}},
       {{25, 25}, {75, 75}}},
      {"three quarters of a turn",
       [&](Painter& p) {
         // The turn starts at the top and runs clockwise, so the missing quarter is the upper
         // left.
         p.SetPart({PaintPart::Kind::Clockwise, 0.75f});
         p.DrawFrame(all, fill);
       },
       {{75, 75}, {75, 25}, {25, 25}},
       {{25, 75}}},
      {"a part from the right, and none where the amount is no number",
       [&](Painter& p) {
         // Covers x from 70 to 100, so 75 shows and 65 doesn't.
         p.SetPart({PaintPart::Kind::FromRight, 0.3f});
         p.DrawFrame(all, fill);
         p.SetPart({PaintPart::Kind::FromLeft, std::nanf("")});
         p.DrawFrame(all, fill);
       },
       {{75, 50}, {99, 1}},
       {{65, 50}, {1, 1}}},
      {"nothing at alpha 0 and scale 0",
       [&](Painter& p) {
         p.SetAlpha(0);
         p.DrawFrame(all, fill);
         // Back to 1, so that only the scale can hide the next frame.
         p.SetAlpha(1);
         p.SetTransform(Matrix2D::Make({50, 50}, 0, Vec2(0)));
         p.DrawFrame(all, fill);
         // Pushed at scale 0, this clip has no area, and so it hides even a frame drawn at full
         // size.
         p.PushClip(all);
         p.SetTransform({});
         p.DrawFrame(all, fill);
         p.PopClip();
       },
       {},
       {{50, 50}}},
  };
  for (auto& [name, draw, shown, hidden] : rows) {
    const Bitmap image = Paint(draw);
    for (Int2 at : shown) EXPECT_EQ(image.At(at.x, at.y), white) << name << " " << at.x << " " << at.y;
    for (Int2 at : hidden) EXPECT_EQ(image.At(at.x, at.y), black) << name << " " << at.x << " " << at.y;
  }
}

TEST_F(PainterTest, EffectsLeaveNoTraceAtTheirEnds) {
  const Texture picture(Bitmap(4, 4, red));
  auto draw = [&](const PaintEffect& effect) {
    return Paint([&](Painter& p) {
      p.SetEffect(effect);
      p.DrawFrame({{0, 0}, {50, 100}}, {.Fill = red});
      p.DrawPicture({{50, 0}, {50, 100}}, picture);
    });
  };
  const Rect all{{0, 0}, {100, 100}};
  const Bitmap plain = draw({});
  EXPECT_EQ(draw({.Shine = 0, .Area = all}).Pixels, plain.Pixels);
  EXPECT_EQ(draw({.Shine = 1, .Area = all}).Pixels, plain.Pixels);
  EXPECT_NE(draw({.Shine = 0.5f, .Area = all}).Pixels, plain.Pixels);
  // x = 25 lies in the frame and x = 75 in the picture, so each effect is checked on both sorts of
  // draw.
  for (int x : {25, 75}) {
    const Color grey = draw({.Grey = 1}).At(x, 50);
    // Pure red turns to a grey of about 0.3, its weight in brightness, and not to a third.
    EXPECT_NEAR(grey.R, 0.3f, 0.01f);
    EXPECT_EQ(grey.R, grey.B);
    EXPECT_EQ(draw({.Glow = white, .GlowAmount = 1}).At(x, 50), white);
  }
}

TEST_F(PainterTest, ACutOutPictureHasNoDarkRim) {
  Bitmap half(8, 8);  // red on the left, nothing on the right
  // i runs through 4 columns and 8 rows: i = 5 sets (1, 1).
  for (int i = 0; i < 32; ++i) half.Set(i % 4, i / 4, red);
  const std::string file = testing::TempDir() + "half.png";
  ASSERT_TRUE(half.Save(file));
  const Texture picture(Bitmap::Load(file).value());
  const Bitmap image = Paint([&](Painter& p) {
    p.DrawFrame({{0, 0}, {100, 100}}, {.Fill = white});
    p.DrawPicture({{0, 0}, {100, 100}}, picture);
  });
  // Red and white both have a full red channel, and so has each blend of the two. A dip along the
  // row could only come from dark colour in the empty half seeping in at the edge.
  for (int x = 0; x < 100; ++x) EXPECT_GT(image.At(x, 50).R, 0.99f) << x;
  EXPECT_EQ(image.At(10, 50), red);
  EXPECT_EQ(image.At(90, 50), white);
}

TEST_F(PainterTest, AWindowIsDrawnInFewCallsAtAnySize) {
  for (int width : {360, 1080}) {
    const float scale = float(width) / 1080;
    const Bitmap image = Paint([&](Painter& p) { DrawSampleWindow(p, Letters); }, {width, width * 16 / 9}, scale);
    // Takes points of the 1080 by 1920 design with y from the top, and turns y over for the
    // bitmap. At width 360, (300, 300) becomes pixel (100, 540).
    auto at = [&](float x, float y) { return image.At(int(x * scale), int((1920 - y) * scale)); };

    EXPECT_EQ(at(300, 300), Color::Hex(0x5B3A8C)) << "head";
    EXPECT_EQ(at(540, 640), Color::Hex(0xFFF3DA)) << "panel";
    EXPECT_EQ(at(400, 553), Color::Hex(0x5FBF45)) << "filled gauge";
    EXPECT_EQ(at(900, 553), Color::Hex(0x4A3552)) << "empty gauge";
    EXPECT_EQ(at(109, 500), Color::Hex(0x2B1B33)) << "outline";
    EXPECT_LE(Brush.LastFrame().Calls, 25);
    KeepPicture(image, "window" + std::to_string(width));
  }
}

TEST(SpriteAtlas, ReportsWhatItCannotReadAndKeepsTheRest) {
  std::string errors;
  LogListener listener([&](LogLevel level, std::string_view line) {
    if (level == LogLevel::Error) errors += std::string(line) + "\n";
  });
  const auto atlas = SpriteAtlas::Read(
      "<Atlas>\n"
      "  <Icon name='sword' icon='broadsword' color='#FF0000'/>\n"
      "  <Icon name='shield' icon='shield' color='reddish'/>\n"
      "  <Sprite name='coin' area='0 0 8 8'/>\n"
      "  <Icon name='gem' icon='cut-diamond'/>\n",  // the end is missing
      "items.xml");
  EXPECT_EQ(atlas->Find("sword")->Look.Fill, red);
  EXPECT_TRUE(atlas->Find("gem"));

  const auto icons = SpriteAtlas::Read(
      "<Atlas><AnyIcon outline='5'/><Icon name='coin' icon='two-coins' color='#FF0000'/></Atlas>", "icons.xml");
  EXPECT_EQ(icons->Find("chest")->Icon, "chest");
  EXPECT_EQ(icons->Find("coin")->Icon, "two-coins");
  EXPECT_EQ(icons->Find("coin")->Look.Outline, 5);
  // This atlas has no AnyIcon, so a name without a valid entry finds nothing, whereas "icons"
  // above answers "chest" with the icon of that name.
  for (auto name : {"shield", "coin", "", "none"}) EXPECT_FALSE(atlas->Find(name)) << name;
  for (auto place : {"items.xml:3: ", "items.xml:4: "}) EXPECT_NE(errors.find(place), errors.npos) << errors;
}

}  // namespace
