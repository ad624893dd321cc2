/*
 * Draws pictures through the GPU and reads their pixels back to check two blur effects and the
 * camera capture. Halves supplies a picture with a sharp edge in the middle, and Read turns a
 * result into a Bitmap whose pixels can be compared. Each test makes its ToyField before the first
 * texture and keeps it to the end.
 */
#include "engine/render/ToyField.h"
#include "engine/render/components/MeshRenderer.h"
#include "framework/image/CameraCapture.h"
#include "framework/image/GaussianBlurTexture.h"
#include "framework/image/InnerBlurTexture.h"

#include <gtest/gtest.h>

namespace {
const Color white, black{0, 0, 0};

Bitmap Read(const Texture& picture) {
  RenderTarget copy(picture.Size(), RenderTarget::Parts::Color);
  RenderWorld::Copy(picture, copy);
  // Capture reads the current target, so the copy becomes that target for a moment and is released
  // again before it goes out of scope.
  Gpu::Draw(&copy);
  Bitmap pixels = Gpu::Capture();
  Gpu::Draw(nullptr);
  return pixels;
}

/// White on the left, black on the right.
std::shared_ptr<const Texture> Halves(int width, int height) {
  Bitmap image(width, height, black);
  for (int x = 0; x < width / 2; ++x)
    for (int y = 0; y < height; ++y) image.Set(x, y, white);
  return std::make_shared<Texture>(image);
}
}  // namespace

TEST(ImageTest, BlurSpreadsByItsStrengthAndStep) {
  for (auto [blur, middle, second] :
       {std::tuple{100.0f, 0.252f, 0.8187f}, {10.0f, 1.0f, 0.0f}, {1000.0f, 0.055f, 0.998f}}) {
    // At 100 the weights fall to 0.819, 0.449, 0.165, 0.041 and 0.007 of the middle one. Counted
    // on both sides they sum to 3.96, and 1 / 3.96 = 0.252.
    auto weights = GaussianBlurTexture::Weights(blur);
    EXPECT_NEAR(weights[0], middle, 0.002f) << blur;
    EXPECT_NEAR(weights[1] / weights[0], second, 0.001f) << blur;
  }

  ToyField field({200, 120});
  GaussianBlurTexture blur(Halves(1002, 600), 10);
  EXPECT_EQ(blur.BluredTexture().Size(), Int2(250, 150));
  // At a quarter of the size the edge lies near x = 125, so 130 is about 5 pixels into the black
  // and 140 about 15. An offset of 4 stretches nine steps to 36 pixels.
  auto light = [&](int x) { return Read(blur.BluredTexture()).At(x, 75).R; };
  EXPECT_NEAR(light(130), 0, 0.01f);
  auto sprite = blur.GetSprite();
  blur.SetBlur(5000);
  EXPECT_EQ(blur.Blur(), 1000);
  EXPECT_NEAR(light(130), 0.26f, 0.1f) << "nine steps of one pixel reach across the edge";
  EXPECT_NEAR(light(140), 0, 0.01f);
  blur.SetOffset(4);
  EXPECT_GT(light(140), 0.1f);
  EXPECT_NEAR(Read(*sprite->Picture).At(130, 75).R, 0, 0.01f) << "a sprite keeps what was";
}

TEST(ImageTest, InnerBlurDyesTheEdges) {
  ToyField field({200, 120});
  InnerBlurTexture inner(Halves(100, 100), {1, 0, 0}, 1);
  const Bitmap seen = Read(inner.BluredTexture());
  EXPECT_EQ(seen.At(40, 50), white);
  // Red shows in R on the black side, but on the white side just in the loss of G.
  EXPECT_GT(seen.At(99, 50).R, 0.9f);
  EXPECT_LT(seen.At(0, 50).G, 0.1f);
}

TEST(ImageTest, ACaptureShowsTheWorldAtItsOwnSize) {
  ToyField field({200, 120});
  auto node = Node::Create("camera");
  node->SetPosition({50, 0, -5});
  auto camera = node->Add<Camera>();
  camera->Background = {0, 0, 1};
  camera->Size = 1;
  node->SetActive(false);
  auto ball = Node::Create("ball");
  ball->SetPosition({50, 0, 0});
  auto mesh = ball->Add<MeshRenderer>();
  mesh->Color = {1, 0, 0};
  mesh->Outline = 0;

  auto capture = Node::Create("capture")->Add<CameraCapture>();
  // The cast from the untyped pointer is unchecked, so this type has to match the field's own
  // exactly.
  static_cast<std::vector<Maybe<Camera>>*>(FindField(*capture, "_renderCameras").Value)->push_back(camera.get());
  CameraCapture::Picture picture;
  ::Run([&]() -> Task<> { picture = co_await capture->CaptureAsync(0.5f); }).Forget();
  field.Frames(2);
  ASSERT_TRUE(picture);
  EXPECT_EQ(picture->Size(), Int2(100, 60));
  const Bitmap seen = Read(*picture);
  EXPECT_EQ(seen.At(2, 2), Color(0, 0, 1));
  EXPECT_GT(seen.At(50, 30).R, 0.3f);
  EXPECT_FALSE(node->IsSelfActive());
  EXPECT_FALSE(camera->Target());
}
