#pragma once

class BattlePrefabCache;
class GoCharacterBase;
class PoolTransform;

/// Counts for each attacker how often in a row it has hit the same target, and marks that target.
class OverlapAttackManager : public Object {
public:
  OverlapAttackManager();
  ~OverlapAttackManager() override;

  Task<> InitializeAsync(Ref<BattlePrefabCache> prefabs);
  void Start();
  void Stop() { _dispose.Dispose(); }
  void Clear();

  // An attacker is known by the `InstanceId` of its node.
  /// Notes a hit. A pause of more than `clearTime` seconds ends a streak; an attacker's first hit settles that for
  /// good.
  void OveralAttack(int32_t attacker, const Handle<GoCharacterBase>& target, float clearTime);
  int32_t GetOverlapCount(int32_t attacker) const;
  bool CanOverlapAttack(int32_t attacker, const GoCharacterBase& character) const;

private:
  struct Streak : Object {
    Handle<GoCharacterBase> Target;
    Handle<Node> Marker;
    int32_t Count = 0;
    float SinceHit = 0, ClearTime = 0;

    void Process();
    void ShowMarker() const;
  };

  Map<int32_t, Ref<Streak>> _dic;
  Ref<PoolTransform> _pool;
  Subscription _dispose;
};
