#include <cstdlib>

#include "engine/data/Files.h"
#include "engine/render/gpu/Display.h"
#include "engine/render/gpu/Gpu.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/InterfaceFixture.h"
#include "engine/ui/text/PackageFiles.h"

/// Draws shared prefabs. PICTURES=folder keeps the pictures, to look at.
struct LookTest : InterfaceTest {
  std::unique_ptr<Display> display = Display::Open({.Width = 1080, .Height = 1920, .Offscreen = true}).value();
  std::string oldFolder = Files::PackageFolder();

  LookTest() {
    Files::SetPackageFolder(FindPackageFile("content"));
    Prefab::ClearCache();
  }
  ~LookTest() override {
    Prefab::ClearCache();
    Files::SetPackageFolder(oldFolder);
  }
  Bitmap Picture(const char* name) {
    Gpu::Draw(nullptr);
    Gpu::Clear(Color::Hex(0x37502F));
    Frames(1);
    Bitmap picture = Gpu::Capture();
    if (const char* folder = std::getenv("PICTURES")) {
      EXPECT_TRUE(picture.Save(std::string(folder) + "/" + name + ".png"));
    }
    return picture;
  }
};

TEST_F(LookTest, Window) {
  auto window = Prefab::Load("prefabs/samples/SampleWindow");
  ASSERT_TRUE(window);
  window->CopyTo(*canvas);
  Picture("look");
  EXPECT_EQ(errors, std::vector<std::string>());
}
