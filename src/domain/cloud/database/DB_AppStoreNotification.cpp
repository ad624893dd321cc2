/*
 * Reads the stores' purchase notifications from one collection above all game servers, and clears
 * it on request. Loading decodes child by child, leaves out what is no record and what is a
 * one-time charge, and gives each record its database key.
 */
#include "domain/cloud/database/DB_AppStoreNotification.h"

#include "base/App.h"
#include "base/time/ProjectUtilTime.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "engine/core/Format.h"
#include "framework/network/ConnectingCounter.h"

std::string StoreData::ToString() const {
  return Format("[Data] bundleId={0}, version={1}, type={2}, reason={3}, env={4}", bundleId, bundleVersion,
                notificationType, consumptionRequestReason, environment);
}

std::string StoreTransaction::Time() const {
  return ProjectUtil::GetTimeFormatFull(DateTime::FromUnixMs(purchaseDate).ToLocal());
}

std::string StoreTransaction::ToString() const {
  // The date is in UTC here, while Time gives the device's local time, so the two can differ by
  // hours for one purchase.
  return Format("[Tx] id={0}, product={1}, price={2}, date={3:yyyy-MM-dd HH:mm:ss} UTC, currency={4}", transactionId,
                productId, price, DateTime::FromUnixMs(purchaseDate), currency);
}

DB_AppStoreNotification::DB_AppStoreNotification() : _db(App::Firebase()->Database()) {}

Task<List<Ref<AppStoreNotification>>> DB_AppStoreNotification::LoadAllNotificationsAsync() {
  DatabaseSnapshot node = co_await _db->ReadAsync(_db->Root().Child(Collection));
  List<Ref<AppStoreNotification>> notifications;
  for (auto& child : node.Children()) {
    auto notification = SDKFirebaseDatabase::Decode<AppStoreNotification>(child);
    // A notification without data is kept, since its type can't be told.
    if (!notification || (notification->data && notification->data->notificationType == "ONE_TIME_CHARGE")) continue;
    notification->Key = child.Key();
    notifications.Add(notification);
  }
  co_return notifications;
}

Task<> DB_AppStoreNotification::RemoveAll() { return DeleteAll(_db->Root(), Collection); }

Task<> DB_AppStoreNotification::DeleteAll(DatabaseReference database, std::string path) {
  // Held until the removal has ended, which keeps the indicator up: the reference is used
  // directly, without SDKFirebaseDatabase to show it.
  Connecting connecting;
  co_await database.Child(path).RemoveAsync();
}
