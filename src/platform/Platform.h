#pragma once
#include "platform/CloudSettings.h"
#include "platform/PushMessages.h"
#include "platform/account/DeviceAccount.h"
#include "platform/adverts/LocalAdverts.h"
#include "platform/reports/Analytics.h"
#include "platform/reports/CrashReports.h"
#include "platform/store/LocalStore.h"

/// What a phone and its cloud offer the game, all in the form that works without either: files of this device and the
/// services behind one address. The game makes one at its start and hands on what its parts need.
struct Platform {
  struct Options {
    std::string Address;  ///< Of the services.
    std::string Folder;   ///< For what is kept on the device; clearing a cache must not reach it.
    std::function<int64_t(const std::string& productId)> Price;  ///< In won; 0 for what isn't sold.
    DeviceAccount::Question AskForAccount = nullptr;
  };
  explicit Platform(const Options& options);

  /// Makes the component classes of this library known to prefabs.
  static void RegisterTypes();

  /// Whether others can play on its server. Alone, nobody is asked for an account.
  bool IsForSeveral() const { return DeviceAccount->OpensElsewhere(); }

  std::string TimeAddress;  ///< Answers a GET with the date and time, in UTC.
  Ref<::CrashReports> CrashReports;
  Ref<::Analytics> Analytics;
  Ref<::DeviceAccount> DeviceAccount;
  Ref<::Account> Account;
  Ref<::Database> Database;
  Ref<CloudSettings> Settings;
  Ref<PushMessages> Push;
  Ref<AdvertNetwork> Adverts;
  Ref<::Store> Store;
};
