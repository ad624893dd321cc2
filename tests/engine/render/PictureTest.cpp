/*
 * Fills one scene with a battle, effects, missiles, tiles, sprites and goblins in special
 * materials, lets it run for a moment and saves what the camera sees. Nothing but the saving is
 * checked, as the picture is meant for the eye. The scene and its frames come from ToyField.
 */
#include "engine/render/ToyField.h"

#include <gtest/gtest.h>
#include "engine/render/components/LineRenderer.h"
#include "engine/render/components/MeshRenderer.h"
#include "engine/ui/world/SpriteRenderer.h"
#include "engine/ui/world/TileMap.h"

namespace {

// Gathers the values once and gives them to all mesh renderers below the node, so that a toy of
// many parts changes as a whole.
void Dress(Handle<Node> toy, std::initializer_list<std::pair<const char*, Color>> colors,
           std::initializer_list<std::pair<const char*, float>> numbers) {
  MaterialValues values;
  for (auto& [name, color] : colors) values.SetColor(name, color);
  for (auto& [name, number] : numbers) values.SetFloat(name, number);
  for (auto& renderer : toy->GetAllBelow<MeshRenderer>()) renderer->SetValues(values);
}

/// Draws everything the world can show into a file, to be looked at after a change of the look:
///   build/dev/bin/tests --gtest_also_run_disabled_tests --gtest_filter='Picture.*'
TEST(Picture, DISABLED_OfAllThatTheWorldCanShow) {
  ToyField field({720, 1280});
  field.AddBattle();
  // Only the first entry spells out its type. The list takes it from there and the rest are
  // converted to it.
  for (auto& [effect, place] : {std::pair("HitEffect", Vec3(0.9f, 1.5f, 2)),
                                {"fx_dust", Vec3(-2.5f, 0.3f, 5)},
                                {"fx_fire", Vec3(4, 0.2f, 3)},
                                {"effect_heal", Vec3(0.4f, 1, -6)},
                                {"fx_leaves", Vec3(0, 3, 0)}})
    field.Add(std::string("Effect/") + effect, place);
  field.Add("Effect/BeamEffect", {-1.4f, 1.2f, -1.5f}, 30)
      ->Get<LineRenderer>()
      ->SetPoints(std::vector<Vec3>{{0, 0, 0}, {0, 0, 4}});
  // Orbs and arrows in turn, from x = -4 to 4 and fanned out from -30 to 30 degrees.
  for (int i = 0; i < 6; ++i) {
    auto missile = field.Add(i % 2 ? "Effect/ArrowMissile" : "Effect/OrbMissile", {float(i) * 1.6f - 4, 1, -4},
                             float(i) * 12 - 30);
    // Tied to the missile, which moves 0.2 forward in each frame, so that anything it trails has a
    // way to show.
    EveryFrame().Subscribe(missile.get(),
                           [=] { missile->SetPosition(missile->Position() + missile->Forward() * 0.2f); });
  }

  auto map = Node::Create("map")->Add<TileMap>();
  auto clover = New<Tile>();
  clover->Picture = New<Sprite>("clover", "clover", Ink{.Fill = Color::Hex(0x55AE4C)});
  // Three rows of eight, from {-4, -3} to {3, -1}.
  for (int i = 0; i < 24; ++i) map->SetTile({i % 8 - 4, i / 8 - 3}, clover);
  auto coins = Node::Create("coins");
  coins->SetPosition({-3, 0.6f, -8});
  coins->Add<SpriteRenderer>()->SetSprite(
      New<Sprite>("coins", "two-coins", Ink{.Fill = Color::Hex(0xF6AE2D), .Outline = 7}));

  // Four goblins for four looks: a slight rim, a full red one as after a hit, half transparent,
  // and iridescent.
  Dress(field.Add("Toy/ToyGoblin", {-4, 0, 1}, 160), {}, {{"_RimSize", 0.2f}});
  Dress(field.Add("Toy/ToyGoblin", {-2, 0, 1}, 160), {{"_RimColor", {1, 0, 0}}}, {{"_RimSize", 1}});
  Dress(field.Add("Toy/ToyGoblin", {-4, 0, -1.2f}, 160), {},
        {{"_TransparentEnabled", 1}, {"_Tweak_transparency", -0.5f}});
  Dress(field.Add("Toy/ToyGoblin", {3, 0, -8.5f}, 160), {{"_IridescenceColor", {0.8f, 0.8f, 1}}},
        {{"_IridescenceEnabled", 1}});

  // 12 frames of 0.02 make 0.24 seconds, enough for effects to unfold and for missiles to fly 2.4
  // units.
  field.Frames(12);
  const std::string file = testing::TempDir() + "world.png";
  ASSERT_TRUE(RenderWorld::Capture().Save(file));
  std::puts(file.c_str());
}

}  // namespace
