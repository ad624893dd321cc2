#pragma once
#include "base/scene/PlainBehaviour.h"
#include "engine/core/Map.h"

enum class E_Team : int32_t;

/// Sets the speed of the game and of each team from what is asked for: the slowest wish wins. All returns to normal
/// when the host is destroyed.
class BattleTimeScaleController : public Object {
public:
  explicit BattleTimeScaleController(Handle<PlainBehaviour> parent);

  // Wishes for one team, each known by the key that it answers. The neutral team never changes its speed.
  /// Ends after `lifeTime` real seconds.
  int32_t SetTimeScale(E_Team team, float timescale, float lifeTime);
  int32_t SetTimeScale(E_Team team, float timescale);
  void RemoveTimeScale(int32_t key);
  void UpdateTimeScale();
  void UpdateTimeScale(E_Team team);

  // Named layers of the whole game's speed.
  void SetGlobalTimeScale(const std::string& key, float scale);
  void RestoreGlobalTimeScale(const std::string& key);
  /// A short slow-down of everything.
  void PlayerDamage();

  void Clear();

private:
  struct Request {
    E_Team team;
    float scale;
    Link end;
  };
  void ApplyGlobal() const;

  Handle<PlainBehaviour> _parent;
  Map<int32_t, Request> _dicReq;
  Map<std::string, float> _dicGlobalTimeScale;
  int32_t _lastKey = 0;
  Subscription _damageDispose;
};
