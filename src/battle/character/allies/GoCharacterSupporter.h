#pragma once
#include "battle/character/allies/GoCharacterCompanion.h"

class DataCharacterSupporter;

/// A companion with hit points of its own: it can fall and stand up again, may throw damage back, and comes when it is
/// called.
class GoCharacterSupporter : public GoCharacterCompanion {
public:
  const Ref<DataCharacterSupporter>& DataSupporter() const { return _cachedData; }
  /// Seconds since it fell.
  float CurrentReviveCooltime() const { return _curReviveCool; }

  Task<> InitializeAsync(Ref<DataCharacter> data, Handle<MissileManager> missileManager) override;
  void UpdateMaster(Handle<GoCharacterHero> hero) override;
  void SetCustomRange(float range) { _customRange = range; }
  float AttackRange() const override { return _customRange.value_or(GoCharacterBase::AttackRange()); }
  /// In thousandths: a share of each hit on top of its row's, and factors for bosses and heroes where those are higher.
  void SetThorns(int32_t thorns, int32_t boss, int32_t player);

  float RecoveryHpTime() const override;
  void ApplyRecveryHp() override;
  /// With all its hit points, bound to its master as before.
  Task<> ReviveAsync();

  /// Not on its way to whoever has called it.
  void ResumeLogic() override;

  // Its tree rests until it is there.
  void MoveTo(Vec3 position);
  /// It follows until the character has stood still for a moment.
  void MoveTo(Handle<GoCharacterBase> character);

  /// Hides the bar, which stays its own.
  void ReleaseHpBar() override;
  /// Gives the bar back.
  void ReleaseForDestroy();

private:
  struct Thorns {
    int32_t Share, Boss, Player;
  };

  bool CanRevive() const override { return true; }
  const SupporterMaster* SupporterRow() const override;
  Handle<HpGaugeBar> CreateHpBar(Ref<DataCharacter> data) override;
  void OnBound(GoCharacterHero& hero) override;
  void OnShootEvent(Handle<Node> bone) override;
  void Tick(float seconds) override;

  void UseThorns(Thorns thorns);
  void ThrowBack(const DamageInfo& hit, Thorns thorns);
  void StartWalk(Routine walk);
  Routine WalkTo(Vec3 position);
  Routine Follow(Handle<GoCharacterBase> character);

  Ref<DataCharacterSupporter> _cachedData;
  std::optional<float> _customRange;
  float _curReviveCool = 0;
  Handle<Routine::State> _coPathMove;
  Subscription _disposeThorns;
};
