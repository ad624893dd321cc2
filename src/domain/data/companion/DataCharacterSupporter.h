#pragma once
#include "domain/data/companion/DataCompanion.h"
#include "master/companion/SupporterMaster.h"

extern template class DataCompanion<SupporterMaster>;

/// An ally that can fall. Its hit points, too, are a share of its owner's.
class DataCharacterSupporter : public DataCompanion<SupporterMaster> {
public:
  DataCharacterSupporter(const Ref<SupporterMaster>& master, int32_t level);

  int64_t Hp() const override { return _cacheHp; }
  int64_t RecoveryHp() const override { return _cacheHpRecovery; }
  std::string Name() const override;
  std::string Desc() const;
  bool IsMaxLevel() const;
  /// Seconds; at 0 or less it doesn't come back.
  int32_t ReviveTime() const { return _master->ReviveCooltime; }

  void ApplyLevel(int32_t level) final;
  /// Links it to an owner.
  void SetMaster(int64_t ownerAtk, int64_t ownerHp);
  void InitStatus();

private:
  void Recompute() override { InitStatus(); }

  int64_t _masterHp = 0, _cacheHp = 0, _cacheHpRecovery = 0;
};
