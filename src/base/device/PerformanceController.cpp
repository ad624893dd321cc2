/*
 * Turns a `PerformanceType` into a profile and hands its parts to the clock, the renderer and the
 * listeners of the glow. Three profiles come wholly from the global config, `BatterySave` partly,
 * and `ScreenSaver` is fixed in code. After the profile, two corrections may still replace the
 * rates.
 */
#include "base/device/PerformanceController.h"

#include "engine/render/components/RenderWorld.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
constexpr int32_t fallbackRate = 30;

struct PerformanceProfile {
  int32_t FrameRate;
  float RenderScale;
  int32_t StepRate;  // of the physics, a second
  bool Glow = false;
};

std::optional<PerformanceProfile> ProfileOf(PerformanceType type) {
  using enum E_GlobalConfig;
  auto whole = [](E_GlobalConfig key) { return GlobalConfigMaster::GetInt(key); };
  auto real = [](E_GlobalConfig key) { return GlobalConfigMaster::GetFloat(key); };
  switch (type) {
    case PerformanceType::Default:
      return {{whole(DefaultFrameAnd), real(DefaultRenderScaleAnd), whole(DefaultFixedFrame), whole(GlowDefault) == 1}};
    case PerformanceType::HighQuality:
      return {{whole(HighFrameAnd), real(HighRenderScaleAnd), whole(HighFixedFrame), whole(GlowHigh) == 1}};
    case PerformanceType::LowQuality:
      return {{whole(LowFrameAnd), real(LowRenderScaleAnd), whole(LowFixedFrame), whole(GlowLow) == 1}};
    case PerformanceType::BatterySave: return {{whole(BatterySaveFrame), real(BatterySaveRenderScale), 30}};
    case PerformanceType::ScreenSaver: return {{12, 0.3f, 12}};
  }
  // A value outside the enum has no profile: the rates, scale and glow of before stay, though the
  // corrections in `UpdatePerformance` still run.
  return std::nullopt;
}

// Turns steps a second into the seconds of one step: 50 gives 0.02. Zero or less counts as 30,
// which also avoids dividing by zero.
void SetStepRate(int32_t steps) { Time::SetFixedStep(1.0f / float(steps > 0 ? steps : fallbackRate)); }
}  // namespace

void PerformanceController::UpdatePerformance(PerformanceType type) {
  if (auto profile = ProfileOf(type)) {
    Time::SetFrameRate(profile->FrameRate);
    SetRenderScale(profile->RenderScale);
    SetStepRate(profile->StepRate);
    _subjectGlow.Send(profile->Glow);
  }
  // With 0 in the config the physics steps as often as frames are drawn, whatever the profile
  // says. It must follow `SetFrameRate`, whose result it reads.
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::FixedDeltaModeAnd) == 0) SetStepRate(Time::FrameRate());
  // A frame rate of 0, as a config value may give, becomes 30 for frames and steps alike.
  if (Time::FrameRate() == 0) {
    Time::SetFrameRate(fallbackRate);
    SetStepRate(fallbackRate);
  }
  _currentType = type;
}

void PerformanceController::SetRenderScale(float scale) { RenderWorld::SetQuality({.Scale = scale}); }
