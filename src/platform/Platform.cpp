#include "platform/Platform.h"

#include "engine/core/TypeRegistry.h"
#include "platform/device/DeviceSheet.h"

Platform::Platform(const Options& options) {
  std::string address = options.Address;
  while (address.ends_with('/')) address.pop_back();  // as people type it
  TimeAddress = address + "/time";
  auto keychain = New<Keychain>(options.Folder + "/keychain");

  CrashReports = New<::CrashReports>(options.Folder + "/reports");
  Analytics = New<::Analytics>(options.Folder + "/reports");
  DeviceAccount = New<::DeviceAccount>(keychain, options.AskForAccount);
  Account = New<::Account>(address + "/auth", keychain);
  // Nobody is asked again as long as the device has a sign-in: a slip of the finger would lock the player out for good.
  Account->OnWrongCredential().Subscribe(DeviceAccount.get(), [device = DeviceAccount.get()] { device->SignOut(); });
  Database = New<::Database>(address + "/db", Account, 15.0f, true);
  Settings = New<CloudSettings>(address + "/settings.json");
  Push = New<PushMessages>(Database, Account, options.Folder + "/push.json");
  Adverts = New<LocalAdverts>();
  Store = New<LocalStore>(options.Folder + "/receipts.json", options.Price);
}

void Platform::RegisterTypes() { TypeRegistry::Shared().Add<DeviceSheet>(); }
