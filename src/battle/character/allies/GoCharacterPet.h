/*
 * Declares a companion without a gauge that holds on to its typed data, its body collider and the
 * subscription that times the collider's hits.
 */
#pragma once
#include "battle/character/allies/GoCharacterCompanion.h"

class DataCharacterPet;

/// A companion that nothing can hurt. Some hurt what they touch.
class GoCharacterPet : public GoCharacterCompanion {
public:
  const Ref<DataCharacterPet>& DataPet() const { return _cachedData; }

  Task<> InitializeAsync(Ref<DataCharacter> data, Handle<MissileManager> missileManager) override;
  void UpdateMaster(Handle<GoCharacterHero> hero) override;

private:
  Handle<HpGaugeBar> CreateHpBar(Ref<DataCharacter>) override { return nullptr; }
  Task<> OnStartedAsync() override;
  int64_t BodyAttack() const;

  Ref<DataCharacterPet> _cachedData;
  // Null until OnStartedAsync has built it, and for good where the row has no body attack.
  Handle<Node> _bodyCollider;
  Subscription _disposableBodyAttack;
};
