#pragma once
#include "domain/data/companion/DataCompanion.h"
#include "master/companion/PetMaster.h"

extern template class DataCompanion<PetMaster>;

/// Follows a hero and shoots. Its attack speed, too, is a share of its owner's.
class DataCharacterPet : public DataCompanion<PetMaster> {
public:
  DataCharacterPet(const Ref<PetMaster>& master, int32_t level);

  int64_t Hp() const override { return _hp; }
  int64_t RecoveryHp() const override { return 0; }
  std::string Name() const override;
  std::string Desc() const;
  bool IsMaxLevel() const;

  void ApplyLevel(int32_t level) final;
  /// Links it to an owner.
  void SetMaster(int64_t ownerAtk, int32_t ownerAtkSpeed);
  void InitAtk();

private:
  void Recompute() override { InitAtk(); }

  int32_t _masterAtkSpeed = 0;
};
