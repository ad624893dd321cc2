#pragma once
#include <string>

#include "engine/core/List.h"
#include "engine/core/Task.h"

class DataRewardItem;
struct PurchaseLog;
struct ShopMaster;
struct UserDataEntity;

/// Hands over what was bought for real money. The goods and the note of their transaction enter the save together,
/// so the save itself tells whether a transaction is still owed.
struct PurchaseDelivery {
  static bool IsGiven(const std::string& transactionId);
  /// Whether the next purchase of this row brings what the shop promises for the first.
  static bool BringsFirstReward(const ShopMaster& row);
  /// Gives the rewards and mileage of the row that sells this product now, gems as paid ones, and tells what they were.
  /// The first purchase brings what the shop promised for it, also when it was left pending. Throws where no row sells
  /// the product.
  static List<Ref<DataRewardItem>> Give(const std::string& productId, const std::string& transactionId,
                                        bool wasPending);
  /// Gives what comes at once with the monthly pass that this row sells, if it sells one. `Give` ends with it.
  static List<Ref<DataRewardItem>> GivePassPresents(const ShopMaster& row);

  /// Notes in the save whether a purchase has yet to be given: the player may go on with another device, whose store
  /// knows nothing of it. `Give` ends with the note.
  static void NoteOpen(const std::string& productId, const std::string& transactionId, bool isOpen);

  // A player who goes on with one of two saves has paid for what the other one has brought, too.

  /// What only the first has brought, or owes, from this `PlayTime` on: a start gives what is owed before a second has
  /// passed. What is older has been in both, and an operator has taken it from the second.
  static List<Ref<PurchaseLog>> OnlyIn(const UserDataEntity& save, const UserDataEntity& than, int32_t since = 0);
  /// They enter the save that goes on, which isn't in the stores yet.
  static void Owe(UserDataEntity& save, const List<Ref<PurchaseLog>>& purchases);
  /// The same for what the other save knows as open: only the device that was paid with would still offer it.
  static void TakeOpen(UserDataEntity& save, const UserDataEntity& from);
  /// Gives and saves what is owed to the player's save. It needs the tables.
  static void GiveOwed();

  /// On the device, then in the cloud; whether both have it.
  static Task<bool> SaveAsync();
};
