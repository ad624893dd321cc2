#pragma once
#include "domain/userdata/recovery/UserRecoveryEntity.h"
#include "engine/core/Task.h"
#include "master/define/ShopEnums.h"

class SceneHeaderViewModel;
class UserRecoveryModel;
class UserRecoveryRepository;

/// Reads, spends and refills energy and the entries of the modes.
class UserRecoveryUseCase : public Object {
public:
  UserRecoveryUseCase();

  /// A new working copy; a counter that was never used starts full. `addMax` is the account's bonus on energy.
  Ref<UserRecoveryModel> GetModel(E_RecoveryType type, int32_t addMax = 0) const;
  void Update(const Ref<UserRecoveryModel>& model) const;
  /// The daily reset of the refills. Those of energy are reset on the model that the screen shows.
  void ResetCountWithoutEnergy() const;

  /// Spends points and saves. False where there are too few, or the server's time isn't known.
  Task<bool> UseAsync(Ref<UserRecoveryModel> model, int32_t point);
  /// Offers the player a refill; true where one was had.
  Task<bool> RecoveryProcessAsync(Ref<UserRecoveryModel> model);
  /// The header of the side scenes sells no refills: always false.
  Task<bool> ChargeAsync(Ref<SceneHeaderViewModel> header, E_RecoveryType type, E_RecoveryBuyType buyType);

private:
  Task<bool> BuyRefillAsync(Ref<UserRecoveryModel> model);

  Ref<UserRecoveryRepository> _repository;
};
