/*
 * Chooses an enemy's shadow, toggles its target mark and colours it when reinforced. A global
 * setting names the channel that carries the colour; setting, pulsing and resetting all ask for it
 * anew, so they match as long as it stays the same. ChooseShadowAsync leaves at most one of the
 * two shadow nodes active and records it in _shadow.
 */
#include "base/device/OptionSaveData.h"
#include "base/device/PerformanceController.h"
#include "battle/character/CharacterLook.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattlePrefabCache.h"
#include "domain/data/character/DataCharacterExtension.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/core/Color.h"
#include "engine/core/Tween.h"
#include "engine/physics/CapsuleCollider.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/stage/EnemyMaster.h"

namespace {
/// What carries the colour of a reinforcement.
enum class ColorChannel { Emission, Iridescence, Albedo, Rim };

// The setting is cast by position: 0 is Emission, 1 Iridescence, 2 Albedo and 3 Rim, so reordering
// the enum changes its meaning. Other numbers match no case and colour nothing.
ColorChannel ReinforceChannel() { return ColorChannel(GlobalConfigMaster::GetInt(E_GlobalConfig::ReinforceColorMode)); }

// Mode 1 forces the flat shadow and 2 rules it out. Other values leave it to the performance
// profile: flat on low quality, and on the default one where the setting is 0.
bool HasFlatShadow(const EnemyMaster& row) {
  if (row.ShadowMode == 1 || row.ShadowMode == 2) return row.ShadowMode == 1;
  auto profile = PerformanceType(OptionSaveData::Instance()->PerformanceTypeIndex);
  return profile == PerformanceType::LowQuality ||
         (profile == PerformanceType::Default &&
          GlobalConfigMaster::GetInt(E_GlobalConfig::PerformanceDefaultMeshShadow) == 0);
}
}  // namespace

/// Bosses and reinforced monsters keep the shadow of their figure.
Task<> GoCharacterEnemy::ChooseShadowAsync() {
  auto capsule = Get<CapsuleCollider>();
  auto& row = *_cachedDataEnemy->Master();
  // The flat shadow is sized by the capsule's radius, so an enemy without a capsule keeps its own
  // shadow too.
  bool chooses = capsule && !IsBoss() && !_cachedDataEnemy->IsReinforce(), isFlat = chooses && HasFlatShadow(row);
  _look->SetCastsShadow(chooses && !isFlat);
  if (chooses) CharacterRoot()->SetLayer(isFlat ? "Enemy_NoShadow" : "Enemy", true);

  // Loaded once and kept, so later choices reuse the same node.
  if (isFlat && !_meshShadow) {
    auto prefab = co_await BattleManager::Instance()->PrefabCache()->GetOrLoadAsync("ShadowMesh");
    _meshShadow = prefab->CopyTo(GetNode());
  }
  if (isFlat) {
    // Modes above 99 serve as the size; they don't decide whether the shadow is flat.
    float scale = row.ShadowMode > 99 ? DataCharacterExtension::ConvertIntToRate(row.ShadowMode)
                                      : GlobalConfigMaster::GetFloat(E_GlobalConfig::ShadowPlaneScaleDefault);
    _meshShadow->SetLocalScale(scale * capsule->Radius());
  }
  // Null means the figure casts its shadow itself, and the loop then turns both nodes off.
  _shadow = isFlat ? _meshShadow : chooses ? nullptr : _ownShadow;
  for (auto& shadow : {_meshShadow, _ownShadow}) {
    if (shadow) shadow->SetActive(shadow == _shadow);
  }
}

void GoCharacterEnemy::Targeting() {
  if (_targetMark) _targetMark->SetActive(true);
}

void GoCharacterEnemy::UnTargeting() {
  if (_targetMark) _targetMark->SetActive(false);
}

void GoCharacterEnemy::SetReinforceColor(Color colour) {
  switch (ReinforceChannel()) {
    case ColorChannel::Emission: return _look->SetGlow(colour);
    case ColorChannel::Albedo: return SetBaseColor(colour);
    case ColorChannel::Rim:
      return _look->SetRestingRim(GlobalConfigMaster::GetFloat(E_GlobalConfig::ReinforceColorRimSize), colour);
    case ColorChannel::Iridescence:
      _look->SetFloat("_IridescenceEnabled", 1);
      _look->SetColor("_IridescenceColor", colour);
      _look->SetFloat("_IridescenceSize", 0.5f);
  }
}

void GoCharacterEnemy::SetReinforceColorAnimation(Color colour) {
  // Two pulses at once would write to the same colour. The pulse changes only the alpha.
  if (_twReinforceColor) _twReinforceColor->Kill();
  _twReinforceColor = Tween(this, 0.5f, [this, colour](float t) {
                        SetReinforceColor({colour.R, colour.G, colour.B, t});
                      }).Loop(-1, true);
}

void GoCharacterEnemy::ResetReinforceColor() {
  // A pulse still running would overwrite the resting colour at its next step.
  if (_twReinforceColor) _twReinforceColor->Kill();
  if (_cachedDataEnemy->IsReinforceColor()) return SetReinforceColor(_cachedDataEnemy->ReinforceColor());
  switch (ReinforceChannel()) {
    case ColorChannel::Emission: return SetReinforceColor({0, 0, 0, 1});
    case ColorChannel::Iridescence: return _look->SetFloat("_IridescenceEnabled", 0);
    case ColorChannel::Albedo: return _look->ResetBaseColor();
    case ColorChannel::Rim: return _look->SetRestingRim(CharacterLook::PlainRimSize, {});
  }
}

void GoCharacterEnemy::ResetBaseColor() {
  // In the albedo channel the dye is the base colour itself, so a plain reset would wash it off.
  bool isDyed = ReinforceChannel() == ColorChannel::Albedo && _cachedDataEnemy->IsReinforceColor();
  SetBaseColor(isDyed ? _cachedDataEnemy->ReinforceColor() : Color{});
}
