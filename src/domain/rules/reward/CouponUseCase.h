#pragma once
#include <string>
#include <vector>

#include "engine/core/List.h"
#include "engine/core/Task.h"

class DataRewardItem;

/// Turns coupons into gems. The server strikes a code off before the player has the gems, so the device remembers each
/// attempt: one that is repeated gets the same answer. The save tells of which it holds the gems.
class CouponUseCase : public Object {
public:
  struct Payment {
    std::string Code;
    Ref<DataRewardItem> Gems;  ///< Saved already.
  };

  /// What it has brought, behind all that is still owed from earlier ones. Where the server refuses this one, the
  /// player has been told.
  Task<std::vector<Payment>> RedeemAsync(std::string code);
  /// Brings the gems of attempts that a kill or a lost answer has broken off.
  Task<> FinishAsync();
  /// The player goes on without a save that holds these gifts. `FinishAsync` pays the coupons among them once more.
  static void Owe(const List<std::string>& gifts);
  /// Those of another device, as its save tells them.
  static void Owe(const std::string& claims);

private:
  Task<Ref<DataRewardItem>> ConnectAsync(std::string claim, bool isQuiet);
};
