/*
 * Draws with real shaders, textures and buffers into a hidden display and reads the pixels back.
 * It also checks that these objects can be made before a display exists and outlive it, and that
 * pictures survive being saved as PNG.
 */
#include "engine/render/gpu/Display.h"

#include <gtest/gtest.h>
#include "engine/render/gpu/Geometry.h"
#include "engine/render/gpu/RenderTarget.h"
#include "engine/render/gpu/Shader.h"

namespace {

// Takes fractions of the picture, counted from below left, so that the same places serve for
// targets of different sizes. Both must stay below 1, since 1 would be a pixel past the edge.
Color Sample(const Bitmap& image, Vec2 at) { return image.At(int(at.x * image.Width), int(at.y * image.Height)); }

TEST(Gpu, DrawsInstancesWithATextureIntoATargetAndOntoTheScreen) {
  auto display = Display::Open({.Width = 64, .Height = 96, .Offscreen = true});
  ASSERT_TRUE(display) << display.error();

  const Shader shader("test",
                      "layout(location = 0) in vec2 corner; layout(location = 1) in vec4 place; out vec2 uv;"
                      "void main() { uv = corner; gl_Position = vec4(place.xy + corner * place.zw, 0, 1); }",
                      "uniform sampler2D picture; in vec2 uv; out vec4 color;"
                      "void main() { color = texture(picture, uv); }");
  ASSERT_TRUE(shader.IsValid());

  Bitmap picture(2, 2);  // red below, blue above
  for (int x : {0, 1}) picture.Set(x, 0, {1, 0, 0}), picture.Set(x, 1, {0, 0, 1});
  // Unsmoothed, so that each half keeps its pure colour and can be compared exactly.
  const Texture texture(picture, {.Smooth = false});

  // The first numbers are the locations in the shader above, the second how many floats each field
  // has.
  const VertexField corner{0, 2, 0}, place{1, 4, 0};
  Geometry quads(sizeof(Vec2), {&corner, 1}, sizeof(Vec4), {&place, 1});
  quads.SetVertices(std::span<const Vec2>({Vec2(0, 0), Vec2(1, 0), Vec2(1, 1), Vec2(0, 1)}));
  quads.SetIndices(std::vector<uint16_t>{0, 1, 2, 0, 2, 3});
  // Each holds the lower left corner and the size, in a picture that runs from -1 to 1. The first
  // lies outside and is skipped by the draw, the second fills the left half, the third the lower
  // right quarter.
  quads.SetInstances(std::span<const Vec4>({Vec4(9, 9, 1, 1), Vec4(-1, -1, 1, 2), Vec4(0, -1, 1, 1)}));

  const RenderTarget target({32, 32});
  // Null stands for the screen.
  for (const RenderTarget* place : {(const RenderTarget*)&target, (const RenderTarget*)nullptr}) {
    Gpu::Draw(place);
    Gpu::Clear(Color{0, 1, 0});
    Gpu::Set({});
    shader.Use();
    texture.Bind();
    quads.DrawInstances(0, 6, 2, 1);

    const Bitmap image = Gpu::Capture();
    EXPECT_EQ(image.Width, place ? 32 : 64);
    EXPECT_EQ(Sample(image, {0.25f, 0.25f}), Color(1, 0, 0));
    EXPECT_EQ(Sample(image, {0.25f, 0.75f}), Color(0, 0, 1));
    // The lower right quad ends at half the height, so 0.40 is at 0.8 of it, in the blue part of
    // the picture.
    EXPECT_EQ(Sample(image, {0.75f, 0.40f}), Color(0, 0, 1));
    // No quad reaches here, so the cleared colour shows.
    EXPECT_EQ(Sample(image, {0.75f, 0.75f}), Color(0, 1, 0));
  }
}

TEST(Gpu, WithoutADisplayNothingIsDrawnAndObjectsMayOutliveIt) {
  Texture texture(Bitmap(4, 4));
  const RenderTarget target({8, 8});
  Gpu::Draw(&target);
  EXPECT_TRUE(Gpu::Capture().Pixels.empty());
  EXPECT_EQ(texture.Size(), Int2(4, 4));

  auto display = Display::Open({.Width = 8, .Height = 8, .Offscreen = true});
  ASSERT_TRUE(display) << display.error();
  const Texture late(Bitmap(4, 4));
  // Closes the display while texture, target and late still exist. They are released later, with
  // no display open.
  display->reset();
  EXPECT_FALSE(Gpu::IsOpen());
  texture = Texture(Bitmap(2, 2));
}

TEST(Bitmap, PngKeepsPixelsAndRefusesOtherBytes) {
  Bitmap image(3, 2);
  // 0.2 is 51 / 255, which eight bits can hold exactly. The colour of a nearly clear pixel must
  // survive as well.
  image.Set(0, 0, {1, 0, 0, 0.2f});
  image.Set(2, 1, {0, 0, 1, 1});
  const std::string path = testing::TempDir() + "image.png";
  ASSERT_TRUE(image.Save(path));
  const auto read = Bitmap::Load(path);
  ASSERT_TRUE(read);
  EXPECT_EQ(read->Pixels, image.Pixels);
  EXPECT_FALSE(Bitmap::FromPng("no picture"));
  EXPECT_FALSE(image.Save("/no/such/folder/image.png"));
}

}  // namespace
