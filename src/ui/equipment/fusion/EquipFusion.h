#pragma once
#include "ui/equipment/EquipActions.h"
#include "ui/equipment/EquipListViewData.h"

class DataRewardItem;
class RewardUseCase;

/// One run of the fusion: each full group of the materials becomes a new piece; the rest of them stays.
class EquipFusion : public Object {
public:
  using Rewards = List<Ref<DataRewardItem>>;

  /// The materials of one group.
  static int32_t FusionCount();
  /// The most materials of one run.
  static int32_t MultiMaxCount();
  /// The pieces of a grade that the hero doesn't wear, locked ones too: by id, then the latest first.
  static EquipListViewData::Entries Candidates(int32_t grade);

  EquipFusion(int32_t grade, const EquipActions::Pieces& picked);

  /// False where a material is of too low a grade, which is logged, or is locked, worn or gone, or where the tables
  /// know no result.
  bool Check() const;
  /// Whether a result may be of a higher grade than the materials.
  bool CanImprove() const;
  int32_t MaterialCount() const { return _materials.Count(); }
  int32_t ResultCount() const { return _materials.Count() / FusionCount(); }
  int64_t ReturnRuby() const { return EquipActions::RubyRefund(_materials); }

  /// Takes the materials, grants what comes of them, and only then saves on the device. Answers what is to be shown.
  Rewards Fuse();
  /// Afterwards; it does nothing where the run isn't worth it.
  Task<> SaveToCloudAsync();

private:
  Rewards Exchange();
  Rewards GrantResults(RewardUseCase& rewards) const;
  Rewards GrantDrops(RewardUseCase& rewards) const;

  int32_t _grade;
  EquipActions::Pieces _materials;
  bool _hasDropped = false;
};
