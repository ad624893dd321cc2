#pragma once
#include <cstdint>
#include <memory>

#include "engine/core/Handle.h"

class AccountLink;
class AdManager;
class ChatManager;
class ChatManagerSelector;
class ContentBundleAssetLoader;
class ContentBundleManager;
class DefaultInputBlocker;
class DeviceManager;
class DoctorManager;
class Formula;
class GiftManager;
class GoAppWatcher;
class IAPManager;
class IAssetLoader;
class IRepository;
class MasterUpdater;
class NTP;
class OfflineRewardManager;
class PlaySession;
class PopupManager;
class RaidManager;
class RankManager;
class SDKFirebase;
class ScreenFader;
class ScreenSaverView;
class SoundManager;
class SystemTextCanvas;
class UnionLevelTableManager;
class UserLogRepository;
struct FlashMemory;
struct IUrl;
struct NewFlagSaveData;
struct Platform;

/// The services that live as long as the game: `App::Ntp()->UtcNow()`. This header names them and includes none, so a
/// caller reaches only those whose own header its layer may include. Access through an empty slot throws.
namespace App {

struct Slots {
  std::shared_ptr<::Platform> Platform;  // first, so that it goes last

  // Screen
  Handle<::ScreenFader> ScreenFader;
  Ref<PopupManager> Popup;
  Handle<DefaultInputBlocker> InputBlocker;
  Handle<ScreenSaverView> ScreenSaver;
  Handle<::SystemTextCanvas> SystemTextCanvas;
  Ref<SoundManager> Sound;

  // Content
  Ref<IAssetLoader> Loader;  ///< What came with the app first, then content bundles.
  Ref<IAssetLoader> BuiltinLoader;
  Ref<ContentBundleManager> ContentBundle;
  Ref<ContentBundleAssetLoader> ContentBundleLoader;
  Ref<::MasterUpdater> MasterUpdater;
  Ref<IUrl> Url;

  // Device
  Ref<NTP> Ntp;
  Handle<GoAppWatcher> Watcher;
  Ref<::FlashMemory> FlashMemory;

  // The player and the rules
  Ref<IRepository> Repository;
  Ref<UserLogRepository> LogRepository;
  Ref<NewFlagSaveData> NewFlag;
  Ref<UnionLevelTableManager> LevelTable;
  Ref<::Formula> Formula;
  Ref<OfflineRewardManager> OfflineReward;
  Ref<IAPManager> IAP;
  Ref<AdManager> Ads;
  Handle<PlaySession> Session;  ///< Of the running battle; empty in the title and download scenes.

  // Cloud
  Ref<SDKFirebase> Firebase;
  Ref<ChatManager> Chat;
  Ref<ChatManager> ChatUnion;
  Ref<ChatManager> RaidNotifyChat;
  Ref<ChatManagerSelector> ChatSelector;
  Ref<::AccountLink> AccountLink;
  Ref<GiftManager> Gift;
  Ref<RaidManager> Raid;
  Ref<RankManager> Rank;
  Ref<DeviceManager> Device;
  Ref<DoctorManager> Doctor;
  int64_t LoginTs = 0;  ///< Unix milliseconds; 0 before the first login.
};

/// Start-up and test fixtures fill it.
inline Slots& Services() {
  static Slots slots;
  return slots;
}
/// Empties every slot. Call it after the engine has gone, since what the engine destroys may still ask for a service.
void Close();

::Platform& Platform();

inline const Handle<::ScreenFader>& ScreenFader() { return Services().ScreenFader; }
inline const Ref<PopupManager>& Popup() { return Services().Popup; }
inline const Handle<DefaultInputBlocker>& InputBlocker() { return Services().InputBlocker; }
inline const Handle<ScreenSaverView>& ScreenSaver() { return Services().ScreenSaver; }
inline const Handle<::SystemTextCanvas>& SystemTextCanvas() { return Services().SystemTextCanvas; }
inline const Ref<SoundManager>& Sound() { return Services().Sound; }

inline const Ref<IAssetLoader>& Loader() { return Services().Loader; }
inline const Ref<IAssetLoader>& BuiltinLoader() { return Services().BuiltinLoader; }
inline const Ref<ContentBundleManager>& ContentBundle() { return Services().ContentBundle; }
inline const Ref<ContentBundleAssetLoader>& ContentBundleLoader() { return Services().ContentBundleLoader; }
inline const Ref<::MasterUpdater>& MasterUpdater() { return Services().MasterUpdater; }
inline const Ref<IUrl>& Url() { return Services().Url; }

inline const Ref<NTP>& Ntp() { return Services().Ntp; }
inline const Handle<GoAppWatcher>& Watcher() { return Services().Watcher; }
inline const Ref<::FlashMemory>& FlashMemory() { return Services().FlashMemory; }

inline const Ref<IRepository>& Repository() { return Services().Repository; }
inline const Ref<UserLogRepository>& LogRepository() { return Services().LogRepository; }
inline const Ref<NewFlagSaveData>& NewFlag() { return Services().NewFlag; }
inline const Ref<UnionLevelTableManager>& LevelTable() { return Services().LevelTable; }
inline const Ref<::Formula>& Formula() { return Services().Formula; }
inline const Ref<OfflineRewardManager>& OfflineReward() { return Services().OfflineReward; }
inline const Ref<IAPManager>& IAP() { return Services().IAP; }
inline const Ref<AdManager>& Ads() { return Services().Ads; }
inline const Handle<PlaySession>& Session() { return Services().Session; }

inline const Ref<SDKFirebase>& Firebase() { return Services().Firebase; }
inline const Ref<ChatManager>& Chat() { return Services().Chat; }
inline const Ref<ChatManager>& ChatUnion() { return Services().ChatUnion; }
inline const Ref<ChatManager>& RaidNotifyChat() { return Services().RaidNotifyChat; }
inline const Ref<ChatManagerSelector>& ChatSelector() { return Services().ChatSelector; }
inline const Ref<::AccountLink>& AccountLink() { return Services().AccountLink; }
inline const Ref<GiftManager>& Gift() { return Services().Gift; }
inline const Ref<RaidManager>& Raid() { return Services().Raid; }
inline const Ref<RankManager>& Rank() { return Services().Rank; }
inline const Ref<DeviceManager>& Device() { return Services().Device; }
inline const Ref<DoctorManager>& Doctor() { return Services().Doctor; }

inline int64_t LoginTs() { return Services().LoginTs; }
/// Notes that a login has ended just now.
void StampLogin();
void SetUrl(Ref<IUrl> url);
/// In the form of `ProjectUtil::GetVersionToInt`.
int32_t AppVersion();

}  // namespace App
