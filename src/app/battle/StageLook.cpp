/*
 * Gives a battle scene its fog, surroundings, lights, glow and colour grade. DressAsync first
 * moves the values of the scene's own fog into the shared one, then lays the master row over them,
 * so whatever the row doesn't supply stays as the scene had it. Glow and grade sit on the same
 * global volume, and `_lutMode` remembers whether the grade still needs it when glow is switched
 * off.
 */
#include "app/battle/StageLook.h"

#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/PerformanceController.h"
#include "engine/core/Color.h"
#include "engine/render/components/Light.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/Path.h"

namespace {

// This light gives the fog its main light and is left out when the others are tinted.
constexpr std::string_view untintedLight = "BattleSceneRealtimeDirectionLight";

// A code that can't be parsed leaves the colour as it was.
void TakeColor(Color& color, const std::string& code) { color = Color::Parse(code).value_or(color); }

}  // namespace

void StageLook::Awake() {
  if (_globalVolume) _globalVolume->SetEnabled(false);  // until a profile or a grade asks for it
  PerformanceController::OnGlow().Subscribe(this, [this](bool glows) { SetGlow(glows); });
}

Task<> StageLook::DressAsync(std::string envKey, Handle<Camera> worldCamera) {
  TakeStageFog(worldCamera);
  if (envKey.empty()) co_return _fog->SetEnabled(false);
  const Ref<StageEnvMaster> env = StageEnvMaster::Get(envKey);
  if (!env) co_return;

  TintFog(*env);
  if (!env->EnvPrefab.empty()) {
    auto prefab = co_await App::Loader()->LoadAsync<Prefab>("Effect/" + env->EnvPrefab);
    // "Env" is looked up beside this node if it has a parent, otherwise below it. If there is
    // none, the copy goes directly below this node.
    Handle<Node> parent = GetNode().Parent() ? GetNode().Parent()->Child("Env") : GetNode().Child("Env");
    prefab->CopyTo(parent ? *parent : GetNode())->SetLocalPosition(Vec3(0));
  }
  // A negative power leaves the scene's lights alone.
  if (env->EnvLightPower >= 0) TintLights(*env);
}

void StageLook::TakeStageFog(Handle<Camera> worldCamera) {
  Node& scene = GetNode().GetScene()->Top();
  // Only the first fog other than `_fog` is taken over. It is switched off after the copy, so that
  // the two don't both act on the scene.
  for (auto& own : scene.GetAllBelow<HeightFog>()) {
    if (own == _fog) continue;
    for (auto color : {&HeightFog::Start, &HeightFog::End, &HeightFog::Directional}) (*_fog).*color = (*own).*color;
    for (auto length : {&HeightFog::DistanceStart, &HeightFog::DistanceEnd, &HeightFog::DistanceFalloff,
                        &HeightFog::HeightStart, &HeightFog::HeightEnd, &HeightFog::HeightFalloff}) {
      (*_fog).*length = (*own).*length;
    }
    own->GetNode().SetActive(false);
    break;
  }
  _fog->GetNode().SetActive(true);
  _fog->ManualPlace = true;
  _fog->MainCamera = &*worldCamera;
  if (auto light = scene.Child(untintedLight)) _fog->MainLight = light->Get<Light>().get();
}

// Colours can fall back on those taken from the stage's fog, but distances and heights are
// overwritten whatever the row holds.
void StageLook::TintFog(const StageEnvMaster& env) {
  TakeColor(_fog->Start, env.ColorStart);
  TakeColor(_fog->End, env.ColorEnd);
  TakeColor(_fog->Directional, env.DirectionalColor);
  _fog->DistanceStart = env.FogDistanceStart;
  _fog->DistanceEnd = env.FogDistanceEnd;
  _fog->DistanceFalloff = env.FogDistanceFalloff;
  _fog->HeightStart = env.FogHeightStart;
  _fog->HeightEnd = env.FogHeightEnd;
  _fog->HeightFalloff = env.FogHeightFalloff;
}

void StageLook::TintLights(const StageEnvMaster& env) const {
  const Scene& scene = *GetNode().GetScene();
  // The first root with "light" in its name, in upper or lower case, limits the search:
  // "StageLights" matches. Without one the whole scene is searched.
  auto group = std::ranges::find_if(scene.Roots(), [](auto& root) {
    return !std::ranges::search(root->Name(), std::string_view("light"), {}, ::tolower).empty();
  });
  for (auto& light : (group != scene.Roots().end() ? **group : scene.Top()).GetAllBelow<Light>(true)) {
    if (light->Kind != LightKind::Directional || light->GetNode().Name() == untintedLight) continue;
    if (env.EnvLightPower < 1) {
      light->GetNode().SetActive(false);
    } else {
      TakeColor(light->Color, env.EnvLightColor);
      // The power is in thousandths: 1500 gives an intensity of 1.5, while 0 has switched the
      // light off above.
      light->Intensity = float(env.EnvLightPower) * 0.001f;
    }
  }
}

void StageLook::SetGrade(bool isBossRush) {
  if (!isBossRush) return SetLut(false, nullptr);
  const std::string name = GlobalConfigMaster::GetString(E_GlobalConfig::AscendBattleLutTexture);
  SetLut(true, Texture::Load(Path::RES_LUT_TEXTURE + name));
}

void StageLook::SetLut(bool on, Ref<Texture> texture) {
  // The grade counts as on only if both the volume and the texture are there. Switching it off
  // doesn't disable the volume here, as glow may need it.
  _lutMode = on && _globalVolume && texture;
  if (_lutMode) _globalVolume->SetEnabled(true);
  if (auto lookup = _globalVolume ? _globalVolume->Get<ColorLookup>() : nullptr) {
    lookup->SetEnabled(_lutMode);
    // One config entry serves twice: its text names the texture in SetGrade, and its number has to
    // be 1 for the texture to be put in.
    if (texture && GlobalConfigMaster::GetInt(E_GlobalConfig::AscendBattleLutTexture) == 1) lookup->Strip = texture;
  }
  if (!on) PerformanceController::UpdatePerformance(PerformanceType(OptionSaveData::Instance()->PerformanceTypeIndex));
}

Handle<GlowEffect> StageLook::Glow() const { return _globalVolume ? _globalVolume->Get<GlowEffect>() : nullptr; }

void StageLook::SetGlow(bool enable) {
  // With glow off and the grade on, the volume stays enabled and only the glow effect below goes
  // off.
  if (_globalVolume) _globalVolume->SetEnabled(enable || _lutMode);
  if (!Glow()) return;
  Glow()->SetEnabled(enable);
  SetGlowCustom(GlobalConfigMaster::GetFloat(E_GlobalConfig::GlowQnIntensity),
                GlobalConfigMaster::GetFloat(E_GlobalConfig::GlowThreshold));
}

void StageLook::SetGlowCustom(float intensity, float threshold) {
  auto glow = Glow();
  if (!glow) return;
  // The entries for glow hold two values each. The whole number of GlowQnIntensity is the quality,
  // and that of GlowThreshold the upper threshold, so the arguments here set only the intensity
  // and the lower threshold.
  SetGlowCustom(GlobalConfigMaster::GetInt(E_GlobalConfig::GlowQnIntensity));
  glow->Intensity = intensity;
  glow->ThresholdLow = threshold;
  glow->ThresholdHigh = float(GlobalConfigMaster::GetInt(E_GlobalConfig::GlowThreshold));
}

void StageLook::SetGlowCustom(int32_t quality) {
  if (auto glow = Glow()) glow->Quality = quality;
}
