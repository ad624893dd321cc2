/*
 * Registers the device sheets. Each is asked for without waiting for its answer, so it stays open
 * for the show; the account sheet also gets an address typed in.
 */
#include "platform/device/DeviceSheet.h"
#include "tools/gallery/Gallery.h"

void AddDeviceShows(Gallery& gallery) {
  gallery.Add("AccountSheet", [](Driver& game) {
    DeviceSheet::AskAsync("Prefab/Platform/AccountSheet").Forget();
    game.Type("email", "ann@example.com");
  });
  gallery.Add("AdvertCard", [](Driver&) { DeviceSheet::AskAsync("Prefab/Platform/AdvertCard", "", 3).Forget(); });
  gallery.Add("StoreSheet", [](Driver&) { DeviceSheet::AskAsync("Prefab/Platform/StoreSheet", "₩119,000").Forget(); });
}
