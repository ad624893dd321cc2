#pragma once
#include <optional>

#include "engine/runtime/Engine.h"
#include "framework/save/TemporaryHome.h"
#include "services/Services.h"
#include "tools/field/FieldRun.h"

struct EquipSkillMaster;
struct WorldMaster;

/// A hero some weeks old, sent against bosses of any level.
class Veteran {
public:
  explicit Veteran(int32_t seed);
  ~Veteran();

  /// From now on it has this ability alone, at its highest level; null for none.
  void Learn(const EquipSkillMaster* ability);
  /// The highest level of enemies at which it beats the boss of this stage in time, the mean of so many tries.
  double Reach(int32_t world, int32_t stage, int32_t tries, int32_t difficulty = 0);
  /// The same in another mode.
  double Reach(const Ref<WorldMaster>& mode, int32_t tries);

private:
  double Reach(const FieldRun::Setup& setup, int32_t tries);
  double Reach(const FieldRun::Setup& setup);

  TemporaryHome _home;
  Engine _engine;
  std::optional<Services> _server;
  std::optional<FieldRun> _field;
};
