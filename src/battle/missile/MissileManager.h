#pragma once
#include <optional>
#include <unordered_map>

#include "base/scene/PoolTransform.h"
#include "battle/root/BattlePrefabCache.h"
#include "domain/data/attack/DataMissile.h"
#include "domain/data/attack/DataMissileScript.h"
#include "engine/core/Vector.h"

enum class E_Team : int32_t;
class DamageParameter;
class GoMissileBase;
class MissileEffects;
class MissileFactory;

/// Hands out the missiles of one battle, knows which are on the field, and takes each back when its flight ends.
class MissileManager : public Object {
public:
  explicit MissileManager(Ref<BattlePrefabCache> prefabCache);
  ~MissileManager() override;

  /// Fails without the prefab "ForwardOnlyCheckBox".
  Task<> InitializeAsync();
  /// Makes the objects for one volley of each.
  Task<> PreloadAsync(List<Ref<DataMissileScript::DataEntity>> entries);

  /// Initialised and still hidden; empty where its prefab is missing.
  Task<Handle<GoMissileBase>> GetAsync(E_Team team, Ref<DataMissile> data, Ref<DamageParameter> damageParameter,
                                       std::optional<Vec3> targetPos, int32_t inheritCount);
  /// The same without a wait, once the factory has loaded the prefab.
  GoMissileBase* Get(E_Team team, const Ref<DataMissile>& data, Ref<DamageParameter> damageParameter,
                     std::optional<Vec3> targetPos, int32_t inheritCount);
  void OnDestroyMissileEvent(GoMissileBase& missile);
  /// Ends all flights, without their effects and volleys.
  void ClearFieldMissile();
  void Clear() { ClearFieldMissile(); }

  bool IsExistMissile() const { return !_fieldMissiles.empty(); }
  /// In no order. It changes with each shot and each end.
  const std::vector<Handle<GoMissileBase>>& FieldMissiles() const { return _fieldMissiles; }

  // ---- For the missiles
  MissileFactory& Factory() const { return *_factory; }
  MissileEffects& Effects() const { return *_effects; }
  const Ref<PoolTransform>& ForwardOnlyBoxPool() const { return _forwardOnlyBoxPool; }
  /// The script of a missile's children. All share it, so it is only read.
  const Ref<DataMissileScript>& Script(const std::string& id);
  /// Null while there is no stage.
  const Bounds* WorldBounds() const;
  /// How many pets of this id have been summoned by missiles and are still there.
  int32_t& SummonedPets(int32_t petId) { return _summonedPets[petId]; }

private:
  std::vector<Handle<GoMissileBase>> _fieldMissiles;
  Ref<MissileFactory> _factory;
  Ref<MissileEffects> _effects;
  Ref<PoolTransform> _forwardOnlyBoxPool;
  std::unordered_map<std::string, Ref<DataMissileScript>> _scripts;
  std::unordered_map<int32_t, int32_t> _summonedPets;
};
