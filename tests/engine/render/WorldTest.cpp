/*
 * Checks the drawn world by its pixels: small scenes are set up before a camera, a frame is run
 * and the colour at a place of the world is compared. The background is pure green and the things
 * mostly pure red or blue, so a colour tells at once what covers a place. At runs a frame of its
 * own on each call, so time goes on between two checks. The tests at the end use ToyField without
 * a display, or only files, to show that hits, materials and bounds don't depend on drawing.
 */
#include <gmock/gmock.h>

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/physics/Physics.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/ToyField.h"
#include "engine/render/components/Light.h"
#include "engine/render/components/MeshRenderer.h"
#include "engine/render/components/ParticleSystem.h"
#include "engine/render/components/TrailRenderer.h"
#include "engine/render/components/Volume.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/world/SpriteRenderer.h"

namespace {

/// Single things in front of a camera, drawn small.
struct WorldTest : testing::Test {
  // The order of the members matters: the display is opened before the world that draws with it
  // and closed after it, and the camera needs the scenes.
  std::unique_ptr<Display> screen = *Display::Open({.Width = 60, .Height = 60, .Offscreen = true});
  FrameLoop loop;
  Scenes scenes{loop};
  RenderWorld world{loop};
  Handle<Camera> camera = AddCamera();

  // Hard edges keep colours pure up to the border, so they can be compared exactly.
  WorldTest() { RenderWorld::SetQuality({.Smooth = false}); }

  Handle<Camera> AddCamera() {
    auto node = Node::Create("camera");
    node->SetPosition({0, 0, -10});
    auto added = node->Add<Camera>();
    // Shows 6 units on 60 pixels, so 10 pixels a unit, from -3 to 3 both ways.
    added->Size = 3;
    added->Background = Green;
    return added;
  }

  Handle<MeshRenderer> AddBall(Vec3 place, Color color = {}, float size = 1.6f) {
    auto node = Node::Create("ball");
    node->SetPosition(place);
    auto ball = node->Add<MeshRenderer>();
    ball->Size = Vec3(size);
    ball->Color = color;
    // No line around it, so that its edge is where its size says.
    ball->Outline = 0;
    return ball;
  }

  /// The picture after a frame, at a place of the world.
  Color At(Vec3 place) {
    loop.Step(0.02);
    return Seen(RenderWorld::Capture(), place);
  }
  Color Seen(const Bitmap& picture, Vec3 place) {
    // Uses the camera as it stands now, so it must not be moved between the capture and this. The
    // place must lie in the picture.
    const Vec3 pixel = camera->WorldToScreen(place);
    return picture.At(int(pixel.x), int(pixel.y));
  }

  static constexpr Color Green{0, 1, 0}, Red{1, 0, 0}, Blue{0, 0, 1}, White{};
};

void Change(const Handle<MeshRenderer>& renderer, std::string_view name, float value) {
  // Starts from the values the renderer has, so that earlier changes stay in force.
  MaterialValues values = renderer->Values();
  values.SetFloat(name, value);
  renderer->SetValues(values);
}

// The ball is first drawn tiny, when a coarse mesh will do, and then at full size. Its radius is
// 2.5 and the check lies at 2.35: a mesh left with eight sides would reach only 2.31 in the middle
// of a side and let the green through.
TEST_F(WorldTest, WhatGrowsFromAPointBecomesAsRoundAsWhatIsLarge) {
  auto ball = AddBall({0, 0, 0}, Red, 5);
  ball->GetNode().SetLocalScale(0.01f);
  loop.Step(0.02);
  ball->GetNode().SetLocalScale(1);
  for (float angle = 0; angle < 360; angle += 15)
    EXPECT_EQ(At(Rotate(Euler({0, 0, angle}), {2.35f, 0, 0})).G, 0) << angle;
}

TEST_F(WorldTest, ARenderersOwnValuesChangeItAlone) {
  AddBall({-1.5f, 0, 0}, Red);
  auto other = AddBall({1.5f, 0, 0}, Red);
  Change(other, "_RimSize", 0.2f);
  EXPECT_EQ(At({-1.5f, 0, 0}), Red);
  EXPECT_EQ(At({1.5f, 0, 0}), White);  // the flash of a hit covers all of it

  Change(other, "_RimSize", 5);
  Change(other, "_Tweak_transparency", -0.6f);
  EXPECT_EQ(At({1.5f, 0, 0}), Red);  // counts only where transparency is enabled
  Change(other, "_TransparentEnabled", 1);
  // A tweak of -0.6 leaves 0.4 of the ball, so 0.6 of the green behind it comes through.
  EXPECT_NEAR(At({1.5f, 0, 0}).G, 0.6f, 0.01f);
  Change(other, "_Tweak_transparency", -1);
  EXPECT_EQ(At({1.5f, 0, 0}), Green);

  // Only the renderer's own material glows, so the other ball must stay red below. Blue added to
  // red gives {1, 0, 1}.
  other->OwnMaterial()->Values.SetColor("_EmissionColor", Blue);
  Change(other, "_TransparentEnabled", 0);
  other->FieldsChanged();  // as an animation says in every frame
  EXPECT_EQ(At({1.5f, 0, 0}), Color(1, 0, 1));
  EXPECT_EQ(At({-1.5f, 0, 0}), Red);

  auto shared = New<Material>();
  other->SetMaterial(0, shared);
  // A material set from outside may serve others too, so the renderer must answer with one of its
  // own instead of handing this out for changes.
  EXPECT_NE(other->OwnMaterial(), shared);
}

TEST_F(WorldTest, OutlinesRunAroundFormsAndNotAcrossThem) {
  for (MeshKind kind : {MeshKind::Sphere, MeshKind::Ring, MeshKind::Star}) {
    SCOPED_TRACE(ToText(kind));
    auto toy = AddBall({0, 0, 0}, Red, 4);
    toy->Shape = kind;
    // Flat and, further down, tilted, so that front, rim and back all come into view, where stray
    // lines could appear.
    toy->Size.z = 0.6f;
    toy->Round = 0.3f;
    toy->Outline = 60;
    toy->GetNode().SetLocalAngles({20, 0, 0});
    camera->GetNode().SetPosition({0, 0, -10});
    loop.Step(0.02);
    const Bitmap picture = RenderWorld::Capture();

    // From the middle outwards there are the form, once, then its line, then nothing.
    for (int degrees = 0; degrees < 360; degrees += 36) {
      std::string seen;
      // 0.05 is half a pixel, so no pixel on the way is left out, and 2.8 is still within the
      // picture.
      for (float away = 0.2f; away < 2.8f; away += 0.05f) {
        const Color color = Seen(picture, Rotate(AngleAxis(float(degrees), Forward), Up) * away);
        // Green is the background, red the form, and what is neither counts as the line.
        const char what = color.G > 0.9f ? ' ' : color.R > 0.5f ? 'o' : '#';
        // Notes only changes, so the text gives the order of what is met, however wide each part
        // is.
        if (seen.empty() || seen.back() != what) seen += what;
      }
      // A ring begins with its hole, so it has a line on its inner side as well.
      EXPECT_EQ(seen, kind == MeshKind::Ring ? " #o# " : "o# ") << degrees << " degrees";
    }
    // Else the next form would be drawn together with this one.
    toy->GetNode().Destroy();
  }
}

TEST_F(WorldTest, ANearnessShowsAThingBeforeWhatCoversIt) {
  AddBall({0, 0, 0}, Blue);
  auto behind = AddBall({0.3f, 0, 2}, Red);
  EXPECT_EQ(At({0.3f, 0, 0}), Blue);
  // The red ball lies 2 behind the blue one, so 3 brings it to the front.
  Change(behind, "_Nearness", 3);
  EXPECT_EQ(At({0.3f, 0, 0}), Red);
  // The red ball begins at x = -0.5, so this place belongs to the blue one alone.
  EXPECT_EQ(At({-0.7f, 0, 0}), Blue);  // it stays where it was in the picture
}

// Moves an effect while it is off, as a pool does when it hands one out again. Trail and spark
// would both live for 9 seconds, so whatever is still seen of the first use was not cleared.
TEST_F(WorldTest, AnEffectThatIsUsedAgainStartsAnewAndLeavesNoStreak) {
  auto node = Node::Create("missile");
  auto trail = node->Add<TrailRenderer>();
  trail->Lifetime = 9;
  trail->StartWidth = trail->EndWidth = 1;
  auto sparks = node->Add<ParticleSystem>();
  sparks->Looping = false;
  sparks->Duration = 0.01f;
  sparks->Rate = 0;
  sparks->Bursts = *LifeCurve::Parse("0:1");
  sparks->Lifetime = 9;
  sparks->Speed = 0;
  sparks->Size = 2;
  node->SetPosition({-2, 2, 0});
  EXPECT_NE(At({-2, 2, 0}), Green);
  node->SetPosition({2, 2, 0});
  // Halfway between the two places, where only the trail can reach.
  EXPECT_NE(At({0, 2, 0}), Green);

  node->SetActive(false);
  node->SetPosition({2, -2, 0});
  node->SetActive(true);
  EXPECT_NE(At({2, -2, 0}), Green);
  // The first spark's place, the middle of the old streak, and the middle of the way from the old
  // place to the new one, where a streak would run if the trail went on.
  for (Vec3 before : {Vec3(-2, 2, 0), Vec3(0, 2, 0), Vec3(2, 0, 0)}) EXPECT_EQ(At(before), Green);
}

TEST_F(WorldTest, LayersDecideWhatCamerasDrawAndLightsReach) {
  auto hidden = AddBall({-1.5f, 0, 0}, Red), dark = AddBall({1.5f, 0, 0}, Red);
  hidden->GetNode().SetLayer("Hidden");
  dark->GetNode().SetLayer("Dark");
  // All layers but one: the mask is turned around.
  camera->Layers.Bits = ~Layers::Mask({"Hidden"});
  auto sun = Node::Create("sun")->Add<Light>();
  sun->Layers.Bits = ~Layers::Mask({"Dark"});

  EXPECT_EQ(At({-1.5f, 0, 0}), Green);
  // Without the sun the ball is darker but not black.
  EXPECT_NEAR(At({1.5f, 0, 0}).R, 0.46f, 0.01f);
  camera->Layers = {};
  EXPECT_EQ(At({-1.5f, 0, 0}), Red);
}

TEST_F(WorldTest, WhatReachesIntoThePictureIsDrawn) {
  // With a radius of 1.5 it reaches to x = -2.8, just over the picture's edge at -3. A check of
  // the middle alone would leave it out.
  AddBall({-4.3f, 0, 0}, Red, 3);  // its middle lies outside
  EXPECT_EQ(At({-2.95f, 0, 0}).G, 0);
}

TEST_F(WorldTest, ShadowsThatOverlapDarkenOnce) {
  camera->GetNode().SetLocalAngles({90, 0, 0});
  camera->GetNode().SetPosition({0, 10, 0});
  // Each has a radius of 0.8, so they share the strip from -0.3 to 0.3, while x = -1 lies in the
  // left one only.
  for (float x : {-0.5f, 0.5f}) {
    auto shadow = AddBall({x, 0, 0}, Blue.WithAlpha(0.5f));
    shadow->Shape = MeshKind::Disc;
    shadow->Shader = "Shadow";
  }
  const Color one = At({-1, 0, 0}), both = At({0, 0, 0});
  // Half blue over green. Blended twice, the middle would have 0.75.
  EXPECT_NEAR(one.B, 0.5f, 0.01f);
  EXPECT_EQ(one, both);
}

TEST_F(WorldTest, TheHighestOfMarksOnTheGroundShows) {
  camera->GetNode().SetLocalAngles({90, 0, 0});
  camera->GetNode().SetPosition({0, 10, 0});
  // Seen from above, so that height alone decides which mark lies on top.
  const auto mark = [&](float x, float height, Color color, MeshKind shape) {
    auto disc = AddBall({x, height, 0}, color);
    disc->Shape = shape;
    disc->Shader = "Shadow";
  };
  // Blue marks of both shapes lie under a red one, which takes first the one shape and then the
  // other. Were marks drawn shape by shape, a blue one would cover the red in one of the passes.
  for (MeshKind shape : {MeshKind::Disc, MeshKind::Plane}) {  // below the other, and above it
    // Another place for the second pass, as the marks of the first are still there.
    const float x = shape == MeshKind::Disc ? -1.5f : 1.5f;
    mark(x, 0, Blue, MeshKind::Disc);
    mark(x, 0.01f, Red, shape);
    mark(x, 0, Blue, MeshKind::Plane);
    EXPECT_EQ(At({x, 0, 0}), Red);
  }
}

TEST_F(WorldTest, CamerasDrawIntoTargetsOnlyWhileActiveAndOverlaysKeepThePicture) {
  AddBall({0, 0, 0}, Red);
  auto other = AddCamera();
  other->Background = Blue;
  other->SetTarget(New<RenderTarget>(Int2(40, 40)));
  // Runs a frame, then makes the camera's target the current one, so that Capture reads it and not
  // the screen.
  const auto target = [&] {
    loop.Step(0.02);
    Gpu::Draw(other->Target().get());
    return Gpu::Capture();
  };
  EXPECT_EQ(target().At(2, 2), Blue);
  EXPECT_EQ(target().At(20, 20), Red);
  EXPECT_EQ(At({2, 2, 0}), Green);

  other->GetNode().SetActive(false);
  other->Background = Red;
  // Still the old blue: had the camera drawn, its new red background would be here.
  EXPECT_EQ(target().At(2, 2), Blue);
  other->Render();  // on demand all the same
  Gpu::Draw(other->Target().get());
  EXPECT_EQ(Gpu::Capture().At(2, 2), Red);

  other->SetTarget(nullptr);
  other->Overlay = true;
  // The right half of the screen, whose middle is at x = 1.5 for the main camera.
  other->Viewport = {0.5f, 0, 0.5f, 1};
  other->GetNode().SetActive(true);
  // The corner lies in the overlay's half, yet keeps the main camera's green: an overlay doesn't
  // clear to its own background, which is red by now.
  EXPECT_EQ(At({2.8f, 2, 0}), Green);
  // The main camera's ball ends at 0.8, so this one was drawn by the overlay.
  EXPECT_EQ(At({1.5f, 0, 0}), Red);
}

TEST_F(WorldTest, PicturesPassThroughLookupsAndImageMaterials) {
  AddBall({0, 0, 0}, Red);
  // A strip that swaps red and blue.
  Bitmap strip(256, 16);
  // Sixteen squares side by side: blue picks the square, red the column in it and green the row.
  // Pure red reads x = 15, y = 0, where blue is 15 / 15 and red 0.
  for (int x = 0; x < 256; ++x)
    for (int y = 0; y < 16; ++y) strip.Set(x, y, {float(x / 16) / 15, float(y) / 15, float(x % 16) / 15});
  auto volume = Node::Create("volume");
  auto lookup = volume->Add<ColorLookup>();
  lookup->Strip = New<Texture>(strip);
  volume->Add<Volume>();
  EXPECT_EQ(At({0, 0, 0}), Blue);
  EXPECT_EQ(At({2.5f, 0, 0}), Green);
  lookup->SetEnabled(false);
  EXPECT_EQ(At({0, 0, 0}), Red);

  // Nearly all the weight lies one step to the right of each pixel.
  auto blur = New<Material>("Custom/BlurEffect");
  float weights[10] = {0, 0.5f};
  blur->Values.SetFloats("_Weights", weights);
  // Offsets are shares of the picture, which is 6 units wide, so this one reaches 1.8 units.
  blur->Values.SetVector("_Offsets", {1.8f / 6, 0, 0, 0});
  camera->SetImageMaterial(blur);
  EXPECT_NEAR(At({1.8f, 0, 0}).R, 0.5f, 0.01f);
  // The pixel's own weight is 0, and 1.8 to the side the ball, with a radius of 0.8, has long
  // ended.
  EXPECT_EQ(At({0, 0, 0}), Green);
}

TEST_F(WorldTest, WhatIsBrightGlowsBeyondItsEdgeWhereThatIsOn) {
  // On black, any green at all must come from the glow.
  camera->Background = {0, 0, 0};
  AddBall({0, 0, 0}, White);
  auto volume = Node::Create("volume");
  auto glow = volume->Add<GlowEffect>();
  volume->Add<Volume>();
  // 0.3 beyond the ball's edge.
  EXPECT_GT(At({1.1f, 0, 0}).G, 0);
  glow->SetEnabled(false);
  EXPECT_EQ(At({1.1f, 0, 0}).G, 0);
}

// Notes the effect of each hit in order. It can also switch the effect off from within the report,
// while its particles are still being moved.
struct Target : Component, ParticleHitListener {
  std::vector<Node*> Effects;
  bool SwitchesOff = false;
  void OnParticleHit(Node& effect) override {
    Effects.push_back(&effect);
    if (SwitchesOff) effect.SetActive(false);
  }
};

TEST_F(WorldTest, SpritesShowTheirPartOfAPictureUpright) {
  Bitmap atlas(200, 100, Blue);  // the sprite is the right half: red below, white above
  for (int x = 100; x < 200; ++x)
    for (int y = 0; y < 100; ++y) atlas.Set(x, y, y < 50 ? Red : White);
  auto node = Node::Create("sprite");
  auto renderer = node->Add<SpriteRenderer>();
  // The rectangle is given by its corner and size in pixels: the right half of the atlas. Its 100
  // pixels make one unit in the world, hence bounds of 0.5 on each side.
  renderer->SetSprite(New<Sprite>("half", std::make_shared<Texture>(atlas), Rect{{100, 0}, {100, 100}}));
  EXPECT_EQ(renderer->WorldBounds().Max, Vec3(0.5f, 0.5f, 0));

  EXPECT_EQ(At({0.4f, -0.3f, 0}), Red);
  EXPECT_EQ(At({-0.4f, 0.3f, 0}), White);
  EXPECT_EQ(At({0.7f, 0, 0}), Green);
  node->SetLocalAngles({0, 90, 0});
  EXPECT_EQ(At({0.4f, -0.3f, 0}), Red);  // faces the camera whatever the node does
  renderer->Facing = SpriteFacing::Node;
  // Turned by 90 degrees the flat sprite is seen from its edge and covers nothing.
  EXPECT_EQ(At({0.4f, -0.3f, 0}), Green);
}

TEST(World, ParticlesReportWhatTheyHitAlsoWithoutADisplay) {
  ToyField field({0, 0});
  // ToyField has no physics of its own. It must share the field's loop to be stepped along with
  // it.
  Physics physics(field.Loop);
  auto wall = Node::Create("wall");
  wall->SetPosition({0, 0, 3});
  wall->SetLayer("Wall");
  wall->Add<SphereCollider>();
  auto target = wall->Add<Target>();

  auto effect = Node::Create("effect")->Add<ParticleSystem>();
  effect->Looping = false;
  effect->Rate = 0;
  effect->Speed = 10;
  // With neither spread nor extent the three sparks fly along one line, so all of them meet the
  // wall.
  effect->Spread = 0;
  effect->Extent = Vec3(0);
  effect->Bursts = *LifeCurve::Parse("0:3");
  effect->HitLayers.Bits = Layers::Mask({"Wall"});
  // Half a second at speed 10 makes 5 units, past the wall at 3.
  field.Frames(10, 0.05);
  EXPECT_EQ(target->Effects, std::vector<Node*>(3, &effect->GetNode()));

  target->SwitchesOff = true;
  effect->Play();
  field.Frames(10, 0.05);
  // The first hit switches the effect off, so the other two sparks report nothing: 3 + 1.
  EXPECT_EQ(target->Effects.size(), 4u);
}

TEST(Material, AFileNamesShaderAndValuesAndItsFaultsAreReported) {
  // The package folder is shared by the whole program, so the old one is kept and put back at the
  // end.
  const std::string old = Files::PackageFolder(), folder = testing::TempDir() + "Material";
  Files::SetPackageFolder(folder);
  ASSERT_TRUE(Files::Write(folder + "/Cloth.xml", R"(<Material shader="Unlit" _RimSize="2.5" _RimColor="#FF0000"
                                                      _Offsets="1 2" _Bad="x" picture="none"/>)"));
  std::string errors;
  // Must listen before the file is loaded, since faults are told while it is read. They don't keep
  // the good values from being taken.
  LogListener listener([&](LogLevel, std::string_view line) { errors += std::string(line) + "\n"; });
  const Ref<Material> cloth = Material::Load("Cloth");
  ASSERT_TRUE(cloth);
  EXPECT_EQ(cloth->GetKind(), Material::Kind::Unlit);
  EXPECT_EQ(cloth->Values.Float("_RimSize"), 2.5f);
  EXPECT_EQ(cloth->Values.GetColor("_RimColor"), Color(1, 0, 0));
  // Numbers left out are 0.
  EXPECT_EQ(cloth->Values.Vector("_Offsets"), Vec4(1, 2, 0, 0));
  EXPECT_THAT(errors, testing::HasSubstr("_Bad"));
  EXPECT_THAT(errors, testing::HasSubstr("picture"));
  // A second load gives the same object, so whoever changes it changes it for all who loaded it.
  EXPECT_EQ(Material::Load("Cloth"), cloth);
  EXPECT_FALSE(Material::Load("Missing"));
  Files::SetPackageFolder(old);
}

TEST(World, RunsWithoutADisplay) {
  ToyField field({0, 0});
  field.AddBattle();
  auto effect = field.Add("Effect/HitEffect", {0, 0, 0})->Get<ParticleSystem>();
  // Three frames are 0.06 seconds, well within the effect's 0.4. After 30 more, at 0.66, its
  // particles must be gone too.
  field.Frames(3);
  EXPECT_TRUE(RenderWorld::Capture().Pixels.empty());
  EXPECT_FLOAT_EQ(effect->Duration, 0.4f);
  EXPECT_TRUE(effect->IsPlaying());
  field.Frames(30);
  EXPECT_FALSE(effect->IsAlive());
  // The origin lies in the middle, here of a screen taken as 1080 by 1920, and 40 before the
  // camera.
  EXPECT_EQ(field.Eye->WorldToScreen({0, 0, 0}), Vec3(540, 960, 40));

  // The head point is read from renderers that were never active.
  auto toy = Prefab::Load("Prefab/Toy/ToyMage")->Copy();
  Bounds bounds;
  // The copy was put into no scene, so the search has to include what is inactive.
  for (auto& renderer : toy->GetAllBelow<Renderer>(true)) bounds.Add(renderer->WorldBounds());
  EXPECT_NEAR(bounds.Max.y, 3.4f, 0.3f);
  EXPECT_NEAR(bounds.Min.y, 0, 0.01f);
}

}  // namespace
