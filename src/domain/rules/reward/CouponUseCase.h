#pragma once
#include "engine/core/Task.h"

class DataRewardItem;

/// Turns coupons into gems. The server strikes a code off before the player has the gems, so the device remembers the
/// attempt: one that is repeated gets the same answer. The save tells whether it holds the gems.
class CouponUseCase : public Object {
public:
  /// What the coupon has brought, saved already. Null where the server refuses it or doesn't answer, which the player
  /// has been told.
  Task<Ref<DataRewardItem>> RedeemAsync(std::string code);
  /// Brings the gems of an attempt that a kill or a lost answer has broken off.
  Task<> FinishAsync();

private:
  Task<Ref<DataRewardItem>> ConnectAsync(std::string claim, bool isQuiet);
};
