#pragma once
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "engine/core/Task.h"

enum class E_RecoveryBuyType : int32_t;
class IRepository;
class SceneHeaderViewModel;
class UserRecoveryModel;

/// Reads, spends and refills energy and the entries of the modes.
class UserRecoveryUseCase : public Object {
public:
  UserRecoveryUseCase();

  /// The one counter of this kind, until another save is loaded. One that was never used starts full.
  Ref<UserRecoveryModel> GetModel(E_RecoveryType type) const;
  void Update(const Ref<UserRecoveryModel>& model) const;
  /// The daily reset of the refills.
  void ResetCountWithoutEnergy() const;

  /// Takes points, for the save of what they pay for. False where there are too few, or the server's time isn't known.
  bool Take(const Ref<UserRecoveryModel>& model, int32_t point) const;
  /// Takes points and saves.
  Task<bool> UseAsync(Ref<UserRecoveryModel> model, int32_t point);
  /// Offers the player a refill; true where one was had.
  Task<bool> RecoveryProcessAsync(Ref<UserRecoveryModel> model);
  /// The header of the side scenes sells no refills: always false.
  Task<bool> ChargeAsync(Ref<SceneHeaderViewModel> header, E_RecoveryType type, E_RecoveryBuyType buyType);

private:
  Task<bool> BuyRefillAsync(Ref<UserRecoveryModel> model);

  Ref<IRepository> _stores;
};
