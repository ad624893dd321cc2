#include "battle/stage/StageBackgroundManager.h"
#include "battle/view/BattleCamera.h"
#include "domain/data/room/DataStageRoomBase.h"
#include "domain/data/world/DataWorld.h"
#include "engine/render/components/HeightFog.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "master/stage/StageEnvMaster.h"
#include "tools/gallery/Gallery.h"

namespace {
void DressStage(Node& top, const StageEnvMaster& env) {
  auto sun = top.Find("Lights")->GetBelow<Light>();
  sun->Color = Color::Parse(env.EnvLightColor).value();
  sun->Intensity = float(env.EnvLightPower) * 0.001f;

  auto fog = top.GetBelow<HeightFog>();
  fog->Start = Color::Parse(env.ColorStart).value();
  fog->End = Color::Parse(env.ColorEnd).value();
  fog->DistanceStart = env.FogDistanceStart;
  fog->DistanceEnd = env.FogDistanceEnd;
  fog->HeightStart = env.FogHeightStart;
  fog->HeightEnd = env.FogHeightEnd;

  if (!env.EnvPrefab.empty()) Prefab::Load("Prefab/Effect/" + env.EnvPrefab)->CopyTo(*top.Find("Env"));
}

/// As the player first sees it, or from so far away that all of it shows. Figures stand on its markers.
void ShowStage(Driver& game, const std::string& name, const std::string& envKey, bool isWhole) {
  Node& top = game.Await(Scenes::LoadAsync(name))->Top();
  if (auto env = StageEnvMaster::Get(envKey)) DressStage(top, *env);
  auto stage = New<StageBackgroundManager>();
  game.Await(stage->Create(nullptr, nullptr));

  auto stand = [&](const std::string& figure, Vec3 place) {
    auto copy = Prefab::Load(figure)->CopyTo(top);
    copy->SetPosition(place);
    copy->SetLocalAngles({0, 180, 0});
    return copy;
  };
  auto hero = stand("Prefab/Character/Garrick", stage->StartPosition());
  for (auto& marker : stage->MonsterPositions()) stand("Prefab/Monster/Goblin", marker->GetNode().Position());

  auto camera = top.GetBelow<BattleCamera>();
  camera->Initialize(isWhole ? 19 : 11);
  camera->Follow(isWhole ? stage->WorldRoot() : hero);
  game.Wait(5);  // the air fills with leaves or embers
}
}  // namespace

void AddStageShows(Gallery& gallery) {
  const std::pair<std::string, std::string> stages[] = {
      {"GreenHollow", "Day"},   {"HollowPond", "Day"},      {"HollowFarm", "Evening"}, {"HollowWoods", "Night"},
      {"GoblinCamp", "Day"},    {"HollowRuins", "Evening"}, {"OgreKeep", "Night"},     {"Arena", "Day"},
      {"TreasureCave", "Cave"}, {"Brambles", "Evening"},    {"TownGate", "Evening"},   {"UndyingHall", "Cave"},
      {"SunkenCrypt", "Cave"},  {"EmberForge", "Forge"},    {"Tower", "Night"},        {"AscendArena", ""},
      {"OpenField", "Day"},     {"GlowGrotto", "Cave"},     {"CrystalMine", "Cave"},   {"SilkNest", "Cave"},
      {"ReedBank", "Mist"},     {"SunkenPath", "Mist"},     {"WitchYard", "Mist"},     {"Oasis", "Heat"},
      {"BuriedRoad", "Heat"},   {"SunTomb", "Heat"},        {"ShellBeach", "Day"},     {"TidePools", "Day"},
      {"WreckDeck", "Day"},     {"SnowCamp", "Snow"},       {"FrozenLake", "Snow"},    {"IceHall", "Snow"},
      {"ClockSquare", "Dusk"},  {"GearWorks", "Dusk"},      {"TockWorkshop", "Dusk"},  {"AshField", "Forge"},
      {"LavaFord", "Forge"},    {"DragonRoost", "Forge"},   {"SkyMeadow", "Day"},      {"WindBridge", "Day"},
      {"ThunderCourt", "Day"},  {"StarShore", "Night"},     {"LostAvenue", "Night"},   {"DawnThrone", "Night"}};
  for (auto& [name, env] : stages) {
    gallery.Add("Stage" + name, [name, env](Driver& game) { ShowStage(game, name, env, false); }, Starts::Windows);
    gallery.Add(
        "Stage" + name + "-Whole", [name, env](Driver& game) { ShowStage(game, name, env, true); }, Starts::Windows);
  }
}
