#include "platform/Platform.h"

#include "engine/core/TypeRegistry.h"
#include "platform/device/DeviceSheet.h"

Platform::Platform(const Options& options) {
  auto keychain = New<Keychain>(options.Folder + "/keychain");

  CrashReports = New<::CrashReports>(options.Folder + "/reports");
  Analytics = New<::Analytics>(options.Folder + "/reports");
  DeviceAccount = New<::DeviceAccount>(keychain, options.AskForAccount);
  Account = New<::Account>(options.Address + "/auth", keychain);
  // Nobody is asked again as long as the device has a sign-in: a slip of the finger would lock the player out for good.
  Account->OnWrongCredential().Subscribe(DeviceAccount.get(), [device = DeviceAccount.get()] { device->SignOut(); });
  Database = New<::Database>(options.Address + "/db", Account);
  Settings = New<CloudSettings>(options.Address + "/settings.json");
  Push = New<PushMessages>(Database, Account, options.Folder + "/push.json");
  Adverts = New<LocalAdverts>();
  Store = New<LocalStore>(options.Folder + "/receipts.json", options.Price);
}

void Platform::RegisterTypes() { TypeRegistry::Shared().Add<DeviceSheet>(); }
