#pragma once
#include "engine/render/components/Camera.h"
#include "engine/render/components/HeightFog.h"
#include "engine/render/components/Volume.h"
#include "engine/render/gpu/Texture.h"
#include "engine/scene/Component.h"
#include "master/stage/StageEnvMaster.h"

/// Dresses a stage's scene as its row of `StageEnvMaster` says, and switches glow and colour grade. It stands beside
/// the presenter, below the scene's node that holds "Env".
class StageLook : public Component {
public:
  /// An empty key means clear air; one without a row leaves the scene as it was made.
  Task<> DressAsync(std::string envKey, Handle<Camera> worldCamera);
  /// The grade of the boss rush, or none.
  void SetGrade(bool isBossRush);
  void SetLut(bool on, Ref<Texture> texture);
  void SetGlow(bool enable);
  // For tuning.
  void SetGlowCustom(float intensity, float threshold);
  void SetGlowCustom(int32_t quality);

  const Handle<HeightFog>& Fog() const { return _fog; }

  FIELDS(_fog, _globalVolume)

protected:
  void Awake() override;

private:
  void TakeStageFog(Handle<Camera> worldCamera);
  void TintFog(const StageEnvMaster& env);
  void TintLights(const StageEnvMaster& env) const;
  Handle<GlowEffect> Glow() const;

  Handle<HeightFog> _fog;
  Maybe<Volume> _globalVolume;
  bool _lutMode = false;
};
