#pragma once
#include "engine/core/Fields.h"
#include "platform/database/DatabaseReference.h"

class SDKFirebaseDatabase;

// What the stores tell about purchases afterwards, under their own names. Times are Unix milliseconds.

struct StoreData : Record {
  int64_t appAppleId = 0;
  std::string bundleId, bundleVersion, consumptionRequestReason, environment, notificationType, signedTransactionInfo;
  FIELDS(appAppleId, bundleId, bundleVersion, consumptionRequestReason, environment, notificationType,
         signedTransactionInfo)

  std::string ToString() const;
};

struct StoreTransaction : Record {
  std::string bundleId, currency, environment, inAppOwnershipType;
  int64_t originalPurchaseDate = 0;
  std::string originalTransactionId;
  int32_t price = 0;
  std::string productId;
  int64_t purchaseDate = 0;
  int32_t quantity = 0;
  int64_t signedDate = 0;
  std::string storefront, storefrontId, transactionId, transactionReason, type;
  FIELDS(bundleId, currency, environment, inAppOwnershipType, originalPurchaseDate, originalTransactionId, price,
         productId, purchaseDate, quantity, signedDate, storefront, storefrontId, transactionId, transactionReason,
         type)

  /// Of the purchase, on the device's clock.
  std::string Time() const;
  std::string ToString() const;
};

struct AppStoreNotification : Record {
  std::string Key;
  Ref<StoreData> data;
  Ref<StoreTransaction> transaction;
  FIELDS(Key, data, transaction)
};

struct VoidedPurchaseEntity : Record {
  std::string orderId;
  int64_t purchaseTimeMillis = 0;
  std::string purchaseToken;
  int32_t voidedReason = 0;
  int64_t voidedTimeMillis = 0;
  FIELDS(orderId, purchaseTimeMillis, purchaseToken, voidedReason, voidedTimeMillis)
};

struct VoidedPurchaseList : Record {
  List<Ref<VoidedPurchaseEntity>> voidedPurchases;
  FIELDS(voidedPurchases)
};

/// The store's notifications, as they gather in the database. Only operators may read and remove them.
class DB_AppStoreNotification : public Object {
public:
  static constexpr const char* Collection = "appstore_notification";

  DB_AppStoreNotification();

  /// All but those of ordinary purchases. Throws where the read fails.
  Task<List<Ref<AppStoreNotification>>> LoadAllNotificationsAsync();
  Task<> RemoveAll();
  /// A failure goes unnoticed.
  static Task<> DeleteAll(DatabaseReference database, std::string path);

private:
  Ref<SDKFirebaseDatabase> _db;
};
