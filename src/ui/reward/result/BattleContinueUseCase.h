#pragma once
#include "engine/core/Task.h"

enum class E_PayType : int32_t;
class DataWorld;
class UserDataModel;

/// Offers a fallen squad to get up again, for gems, an item or an advert, and takes the price.
class BattleContinueUseCase : public Object {
public:
  /// The hit points to revive with, in thousandths; 0 where the player gives up or can't pay.
  Task<int32_t> ContinueAsync(Ref<DataWorld> dataWorld, Ref<UserDataModel> userDataModel, bool showAds,
                              int32_t playTime, int32_t remainSec);

  static int32_t GemPrice();
  /// In thousandths.
  static int32_t HpFor(E_PayType way);
};
