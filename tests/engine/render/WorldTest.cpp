#include <chrono>
#include <ctime>

#include "engine/render/ToyField.h"
#include "engine/render/components/Light.h"
#include "engine/render/components/LineRenderer.h"
#include "engine/render/components/MeshRenderer.h"
#include "engine/render/components/Volume.h"

namespace {

void AddEffects(ToyField& field) {
  field.Add("effects/HitEffect", {0.9f, 1.5f, 2});
  field.Add("effects/PuffEffect", {-2.5f, 0.3f, 5});
  field.Add("effects/FlameEffect", {4, 0.2f, 3});
  field.Add("effects/HealEffect", {0.4f, 1, -6});
  field.Add("effects/LeavesEffect", {0, 3, 0});
  auto beam = field.Add("effects/BeamEffect", {-1.4f, 1.2f, -1.5f}, 30)->Get<LineRenderer>();
  beam->SetPoints(std::vector<Vec3>{{0, 0, 0}, {0, 0, 4}});
  for (int i = 0; i < 6; ++i) {
    auto missile = field.Add(i % 2 ? "effects/ArrowMissile" : "effects/OrbMissile", {float(i) * 1.6f - 4, 1, -4},
                             float(i) * 12 - 30);
    EveryFrame().Subscribe(missile.get(),
                           [=] { missile->SetPosition(missile->Position() + missile->Forward() * 0.2f); });
  }
  for (auto& renderer : field.Add("toys/ToyGoblin", {-4, 0, 1}, 160)->GetAllBelow<MeshRenderer>()) {
    MaterialValues values = renderer->Values();
    values.SetFloat("_RimSize", 0.2f);
    renderer->SetValues(values);
  }
  for (auto& renderer : field.Add("toys/ToyGoblin", {-2, 0, 1}, 160)->GetAllBelow<MeshRenderer>()) {
    MaterialValues values = renderer->Values();
    values.SetFloat("_RimSize", 1);
    values.SetColor("_RimColor", {1, 0, 0});
    renderer->SetValues(values);
  }
  for (auto& renderer : field.Add("toys/ToyGoblin", {-4, 0, -1.2f}, 160)->GetAllBelow<MeshRenderer>()) {
    MaterialValues values = renderer->Values();
    values.SetInt("_TransparentEnabled", 1);
    values.SetFloat("_Tweak_transparency", -0.5f);
    renderer->SetValues(values);
  }
  for (auto& renderer : field.Add("toys/ToyGoblin", {3, 0, -8.5f}, 160)->GetAllBelow<MeshRenderer>()) {
    MaterialValues values = renderer->Values();
    values.SetInt("_IridescenceEnabled", 1);
    values.SetColor("_IridescenceColor", {0.8f, 0.8f, 1});
    renderer->SetValues(values);
  }
}

TEST(World, DISABLED_Picture) {
  ToyField field(getenv("SMALL") ? Int2(72, 128) : Int2(720, 1280));
  field.AddBattle(getenv("MANY") ? 40 : 3);
  RenderWorld::SetQuality({.Smooth = getenv("SMOOTH") != nullptr});
  if (getenv("EFFECTS")) AddEffects(field);
  if (getenv("SHADOWS")) {
    auto sun = Scenes::FindFirst<Light>();
    sun->CastsShadows = true;
    sun->ShadowLayers = {};
    for (auto& node : Scenes::FindAll<MeshRenderer>())
      if (node->Shader == "Shadow") node->GetNode().SetActive(false);
  }
  if (getenv("GLOW")) {
    auto volume = Node::Create("volume");
    volume->Add<GlowEffect>();
    volume->Add<Volume>();
  }
  field.Frames(2);
  Gpu::Finish();
  const clock_t cpu = clock();
  const auto own = [] {
    timespec t;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
    return double(t.tv_sec) * 1e3 + double(t.tv_nsec) * 1e-6;
  };
  const double mine = own();
  const auto start = std::chrono::steady_clock::now();
  for (int i = 0; i < (getenv("EFFECTS") ? 12 : 30); ++i) {
    field.Frames(1);
    Gpu::Finish();
  }
  const std::chrono::duration<double, std::milli> time = std::chrono::steady_clock::now() - start;
  printf("%.2f ms a frame, this thread %.2f, all %.2f\n", time.count() / 30, (own() - mine) / 30,
         double(clock() - cpu) / CLOCKS_PER_SEC * 1000 / 30);
  ASSERT_TRUE(RenderWorld::Capture().Save("/tmp/world.png"));
}

}  // namespace
