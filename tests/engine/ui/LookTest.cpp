/*
 * Draws interface nodes and prefabs offscreen and compares the captured pixels. Picture clears the
 * display, runs one frame and returns what was drawn, so a test can hold one picture against
 * another or look at single points. The comparisons are exact, which works because a scene without
 * changes must give the same pixels again. Other tests load assets from a temporary package
 * folder, open a second display under a loaded picture, and load a shared window while watching
 * the list of errors.
 */
#include "Folder.h"
#include "engine/data/Files.h"
#include "engine/render/gpu/Display.h"
#include "engine/render/gpu/Gpu.h"
#include "engine/render/gpu/Texture.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/InterfaceFixture.h"
#include "engine/ui/KeepPicture.h"
#include "engine/ui/paint/Sprite.h"
#include "engine/ui/widgets/Effect.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/ParticleImage.h"
#include "engine/ui/widgets/RawImage.h"
#include "engine/ui/widgets/Text.h"
#include "framework/Framework.h"

/// Draws shared prefabs.
struct LookTest : InterfaceTest {
  std::unique_ptr<Display> display = Display::Open({.Width = 1080, .Height = 1920, .Offscreen = true}).value();

  // Moves the scene on by a frame, so effects that play go on between two pictures.
  Bitmap Picture(const char* name) {
    Gpu::Draw(nullptr);
    Gpu::Clear(Color::Hex(0x37502F));
    Frames(1);
    Bitmap picture = Gpu::Capture();
    KeepPicture(picture, name);
    return picture;
  }
};

/// As when a chest opens, in a window over a battle that stands still.
TEST_F(LookTest, ParticlesPlayAtEachActivationBetweenTheirSiblings) {
  // Game time stands still for the whole test, yet the stars must appear and fade.
  Time::SetScale(0);
  auto ground = Add<Image>(*canvas, {{0, 0}, {1080, 1920}});
  auto stars = Node::Create("Stars", *canvas);
  stars->SetActive(false);
  auto effect = stars->Add<ParticleImage>();
  effect->Looping = false;
  // With no steady rate and no looping, the burst is the only source of stars, so the picture can
  // become empty again.
  effect->Rate = 0;
  effect->Bursts = *LifeCurve::Parse("0:40");
  effect->Shape = EmitterShape::Circle;
  effect->Spin = 360;
  effect->Form = ParticleForm::Star;
  effect->Colors = *LifeColors::Parse("#FFC83C");
  // Made after the stars and so drawn over them; it covers the half from x = 540, where no pixel
  // may change.
  auto cover = Add<Image>(*canvas, {{540, 0}, {540, 1920}});
  Frames(1);
  const Bitmap still = Picture("stars-before");

  // The second round shows that activating the node again starts an effect that doesn't loop
  // afresh.
  for (int showing = 0; showing < 2; ++showing) {
    stars->SetActive(true);
    Frames(4);
    const Bitmap shown = Picture("stars");
    int left = 0, right = 0, low = 0, high = 0;
    for (int y = 0; y < 1920; ++y) {
      for (int x = 0; x < 1080; ++x) {
        // Only pixels that differ from the picture without stars count as stars.
        if (shown.At(x, y) == still.At(x, y)) continue;
        ++(x < 540 ? left : right);
        ++(y < 960 ? low : high);
      }
    }
    EXPECT_GT(std::min(low, high), 300);  // how they scatter depends on the effects before them
    EXPECT_EQ(right, 0);
    Frames(10);
    // Once the burst has died out, the scene must match the first picture to the pixel.
    EXPECT_TRUE(Picture("stars-after").Pixels == still.Pixels);
    stars->SetActive(false);
  }
}

/// What hasn't changed is drawn again as it was, so every change must be noticed.
TEST_F(LookTest, EveryChangeShows) {
  // A quarter of the usual width and height, which makes the many captures and comparisons
  // cheaper.
  display->SetSize({270, 480});
  Interface::SetScreenSize({270, 480});
  auto group = Add<CanvasGroup>(*canvas, {{100, 100}, {800, 800}});
  auto image = Add<Image>(group->GetNode(), {{0, 0}, {200, 200}});
  // Overlaps the image from 150 to 200 in both directions; without that, the change of order
  // further down would show nothing.
  auto above = Add<Image>(group->GetNode(), {{150, 150}, {200, 200}});
  above->SetColor({1, 0, 0});
  auto text = Add<Text>(group->GetNode(), {{400, 400}, {400, 100}});
  text->SetText("Attack");
  // Draws nothing itself. Moving or hiding it shows only through its child.
  auto plain = Node::Create("Plain", group->GetNode());
  auto inner = Add<Image>(*plain, {{0, 300}, {100, 100}});
  auto effect = image->GetNode().Add<Effect>();

  struct Row {
    const char* name;
    std::function<void()> change;
  };
  // The rows build on each other, so their order matters: the glow must be on before switching its
  // component off can show, and "above" is moved, turned and widened before it is destroyed.
  // Switching the canvas off comes last, since nothing after it could be seen.
  Row rows[] = {
      {"colour", [&] { image->SetColor({0, 0, 1}); }},
      {"effect", [&] { effect->SetGlow({0, 1, 0}, 1); }},
      {"component off", [&] { effect->SetEnabled(false); }},
      {"order", [&] { image->GetNode().SetAsLastSibling(); }},
      {"fill", [&] { image->SetFillAmount(0.5f); }},
      {"place", [&] { above->GetNode().SetPosition({125, 225, 0}); }},
      {"turn", [&] { above->GetNode().SetLocalAngles({0, 0, 30}); }},
      {"size", [&] { above->GetBox().SetWidth(300); }},
      {"text", [&] { text->SetText("Defence"); }},
      {"place of a plain node", [&] { plain->SetLocalPosition({50, 0, 0}); }},
      {"hidden", [&] { plain->SetActive(false); }},
      {"destroyed", [&] { above->GetNode().Destroy(); }},
      {"group", [&] { group->SetAlpha(0.5f); }},
      {"canvas off", [&] { canvas->Get<Canvas>()->SetEnabled(false); }},
  };
  Frames(1);
  Bitmap before = Picture("change");
  for (auto& row : rows) {
    // A second picture without a change must equal the last one; otherwise the difference found
    // below could come from something other than the row's change.
    EXPECT_TRUE(Picture("change").Pixels == before.Pixels) << "before " << row.name;
    row.change();
    Bitmap after = Picture("change");
    EXPECT_FALSE(after.Pixels == before.Pixels) << row.name;
    before = std::move(after);
  }
}

TEST_F(LookTest, PrefabsNameSpritesAndPictures) {
  Folder folder;
  const std::string package = Files::PackageFolder();
  const Bitmap red(2, 2, {1, 0, 0});
  ASSERT_TRUE(
      Files::Write(folder / "art/Frames.xml", R"(<Atlas picture="Red"><Sprite name="alarm" area="0 0 2 2"/></Atlas>)"));
  ASSERT_TRUE(red.Save(folder / "art/Red.png"));
  ASSERT_TRUE(Files::Write(folder / "Pictures.xml", R"(<Row anchor="BottomLeft">
    <Image size="100 100" sprite="art/Frames/alarm"/><Image size="100 100" sprite="art/Red"/>
    <RawImage size="100 100" picture="art/Red" id="fog"/><Image size="100 100" sprite="art/Frames/calm"/></Row>)"));
  // Paths resolve against the temporary folder only while the prefab is loaded and copied. Then
  // the real folder returns, and the cache is cleared so that no later load gets a prefab from
  // here.
  Files::SetPackageFolder(folder / "");
  auto row = Prefab::Load("Pictures")->CopyTo(*canvas);
  Files::SetPackageFolder(package);
  Prefab::ClearCache();
  EXPECT_EQ(errors,
            std::vector<std::string>{"Pictures.xml:3: <Image> has no sprite that could be \"art/Frames/calm\""});

  const Bitmap shown = Picture("pictures");
  // Three pictures 100 wide stand side by side from the left edge, so their middles are at 50, 150
  // and 250.
  for (int x : {50, 150, 250}) EXPECT_EQ(shown.At(x, 50), red.At(0, 0)) << x;
  MaterialValues clear;
  clear.SetFloat("_FogIntensity", 0);
  row->Child("fog")->Get<RawImage>()->SetValues(clear);
  // At intensity 0 the raw image leaves the background as it is, and (900, 900) is a point where
  // nothing was drawn.
  EXPECT_EQ(Picture("pictures").At(250, 50), shown.At(900, 900));
}

TEST_F(LookTest, AnAtlasShowsItsPictureOnTheNextDisplayToo) {
  const auto flag = Sprite::Load("SpriteTable/LanguageIconTable/Kor")->Picture;
  for (int time = 0; time < 2; ++time) {
    flag->Bind();
    EXPECT_TRUE(flag->IsValid()) << time;
    // Closed first, because assigning alone would open the new display while the old one still
    // exists.
    display.reset();
    display = Display::Open({.Width = 8, .Height = 8, .Offscreen = true}).value();
  }
}

TEST_F(LookTest, SharedPrefabsLoadWithoutAFault) {
  Framework::RegisterTypes();
  auto sample = Prefab::Load("Prefab/Gallery/SampleWindow");
  ASSERT_TRUE(sample);
  sample->CopyTo(*canvas);
  Picture("window");
  // Checked after the picture, so errors raised while drawing count as well as those from loading.
  EXPECT_EQ(errors, std::vector<std::string>());
}
