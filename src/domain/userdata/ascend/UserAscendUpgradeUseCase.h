#pragma once
#include "engine/core/List.h"

enum class E_AscendUpgradeType : int32_t;
class DataAscendStatus;
struct UserAscendStatusEntity;
class UserAscendStatusModel;
struct UserAscendUpgradeEntity;
class UserAscendUpgradeModel;
class UserAscendUpgradeRepository;

/// Reads and changes the levels bought with the two currencies of ascension. Stored levels without a row are passed
/// over and stay in the save.
class UserAscendUpgradeUseCase : public Object {
public:
  UserAscendUpgradeUseCase();

  /// Every row of the game, in the table's order; what was never bought is at level 0.
  List<Ref<UserAscendUpgradeModel>> GetAll() const;
  List<Ref<UserAscendStatusModel>> GetAllStatus() const;
  /// Null where the id has no row.
  Ref<UserAscendUpgradeModel> GetModel(int32_t id) const;
  Ref<UserAscendStatusModel> GetModelStatus(int32_t id) const;
  /// Null where no upgrade of this kind is stored.
  Ref<UserAscendUpgradeModel> GetModel(E_AscendUpgradeType upgradeType) const;

  /// Those above level 1, the highest first.
  List<Ref<UserAscendUpgradeModel>> GetUpgradeModels() const;
  List<Ref<UserAscendStatusModel>> GetStatusModels() const;
  /// Whether a status changes the hero now: most only make an upgrade stronger, which has to be bought first.
  bool Counts(const DataAscendStatus& status) const;
  /// What a reset of all statuses gives back.
  int64_t GetReturnStatusPoint() const;

  void Set(const Ref<UserAscendUpgradeEntity>& entity);
  void Set(const Ref<UserAscendStatusEntity>& entity);
  void Update(const Ref<UserAscendUpgradeModel>& model);
  void Update(const Ref<UserAscendStatusModel>& model);

private:
  Ref<UserAscendUpgradeRepository> _repository;
};
