/*
 * Empties the game-wide service slots at the end, and serves those accessors that do more than
 * hand out a slot.
 */
#include "base/App.h"

#include "base/device/OptionSaveData.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "framework/config/AppInfo.h"
#include "framework/time/UnixTime.h"
#include "master/ProjectUtil.h"

void App::Close() {
  // Services() is already empty while the old services are destroyed, which happens as this local
  // leaves scope, after the resets below.
  Slots closed = std::exchange(Services(), {});
  OptionSaveData::Refresh();
  UserAccount::Refresh();
  UnixTime::Forget();
}

Platform& App::Platform() {
  if (!Services().Platform) ThrowNull();
  return *Services().Platform;
}

void App::StampLogin() { Services().LoginTs = Ntp()->UnixTimeMs(); }

void App::SetUrl(Ref<IUrl> url) { Services().Url = std::move(url); }

int32_t App::AppVersion() { return ProjectUtil::GetVersionToInt(AppInfo::Version); }
