#include <cstdlib>

#include "engine/render/gpu/Display.h"
#include "engine/render/gpu/Gpu.h"
#include "framework/popup/PopupFixture.h"

/// Windows as a player sees them. PICTURES=folder keeps the pictures, to look at.
struct PopupLookTest : PopupTest {
  std::unique_ptr<Display> display = Display::Open({.Width = 1080, .Height = 1920, .Offscreen = true}).value();

  Bitmap Picture(const char* name, double seconds = 1 / 60.0) {
    Gpu::Draw(nullptr);
    Gpu::Clear(Color::Hex(0x7DBB5C));
    Frames(1, seconds);
    Bitmap picture = Gpu::Capture();
    if (const char* folder = std::getenv("PICTURES")) {
      EXPECT_TRUE(picture.Save(std::string(folder) + "/" + name + ".png"));
    }
    return picture;
  }
};

TEST_F(PopupLookTest, MessageBox) {
  Prefab::Load("prefabs/samples/SampleWindow")->CopyTo(*canvas);
  Picture("popup-before");
  popups->ShowOk("Notice", "The connection to the server was lost. Please look after your network and try again.")
      .Forget();
  for (int i = 0; i < 12; ++i) Picture(("popup-opening-" + std::to_string(i)).c_str());
  Picture("popup-open", 1);
  popups->ShowOk("Notice", "The second").Forget();
  Picture("popup-2", 1);
  Picture("popup-2", 1);
}
