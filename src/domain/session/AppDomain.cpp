/*
 * Builds the services of the game into the slots of `App` and takes them down again.
 * `CreateDomain` sets up saves, language and base services, then fills the slots in groups:
 * content, cloud, player. The order matters, because later services are handed earlier ones or
 * reach them through `Services()`. `ClearCache` and `ReadDeviceNotes` renew some of the slots
 * while the game runs.
 */
#include "domain/session/AppDomain.h"

#include "base/BaseServices.h"
#include "base/device/FlashMemory.h"
#include "base/device/OptionSaveData.h"
#include "base/sound/SoundManager.h"
#include "base/time/NTP.h"
#include "base/util/JsonSerializerForNetwork.h"
#include "domain/cloud/account/AccountLink.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/ranking/RankManager.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/cloud/social/ChatManagerSelector.h"
#include "domain/cloud/social/GiftManager.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/ports/IRuleWindows.h"
#include "domain/ports/IScenes.h"
#include "domain/ports/ISkillPower.h"
#include "domain/rules/growth/UnionLevelTableManager.h"
#include "domain/rules/score/Formula.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/DoctorManager.h"
#include "domain/session/LoadedPlayer.h"
#include "domain/session/MasterUpdater.h"
#include "domain/store/AdManager.h"
#include "domain/store/IAPManager.h"
#include "domain/userdata/log/UserLogRepository.h"
#include "domain/userdata/save/CommonLocalCacheSaveData.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "domain/userdata/save/RepositoryMain.h"
#include "framework/assets/ContentBundleAssetLoader.h"
#include "framework/assets/MultiAssetLoader.h"
#include "framework/assets/ResourcesAssetLoader.h"
#include "framework/config/Config.h"
#include "framework/network/Request.h"
#include "framework/popup/PopupManager.h"
#include "master/define/E_Localize.h"
#include "master/url/FixedUrls.h"
#include "platform/Platform.h"

namespace {
// Key, serializer and prefix decide how a save is found and read, so they are set before
// `CreateDomain` touches any saved data.
void SetUpSaves() {
  auto config = Config::Instance();
  SaveDataManager::SetCrypto(config->SaveDataCryptoKeyLive, config->DefaultCryptoOption);
  SaveDataManager::SetSerializer(New<JsonUtilitySerializer>());
  SaveDataManager::SetSaveKeyPrefix("LIVE");
}

void CreateContentServices(App::Slots& app) {
  app.Url = New<Url_Live>();
  app.ContentBundle = New<ContentBundleManager>(Config::Instance()->ContentBundlesLocalStorePath());
  app.MasterUpdater = New<MasterUpdater>();
  app.BuiltinLoader = New<ResourcesAssetLoader>();
  // Takes the bundle manager from its slot, which must be filled by now; the combined loader below
  // in turn needs both loaders.
  app.ContentBundleLoader = New<ContentBundleAssetLoader>(app.ContentBundle, New<ContentBundleCache>());
  app.Loader = New<MultiAssetLoader>(std::vector<Ref<IAssetLoader>>{app.BuiltinLoader, app.ContentBundleLoader});
}

void CreateCloudServices(App::Slots& app) {
  app.Firebase = New<SDKFirebase>();
  app.Chat = New<ChatManager>(E_Localize::ChannelNormal, true);
  app.ChatUnion = New<ChatManager>(E_Localize::ChannelUnion, true);
  app.RaidNotifyChat = New<ChatManager>(E_Localize::ChannelRaid, true);
  // The selector gets the three chats made above, in an order of its own: union, normal, raid.
  App::InitChatSelector({app.ChatUnion, app.Chat, app.RaidNotifyChat});
  app.Gift = New<GiftManager>();
  app.Rank = New<RankManager>();
  app.Raid = New<RaidManager>();
  app.Device = New<DeviceManager>();
  app.Doctor = New<DoctorManager>();
  app.AccountLink = New<AccountLink>();
  Request::SetSerializer(New<JsonSerializerForNetwork>());
}

void CreatePlayerServices(App::Slots& app) {
  app.LevelTable = New<UnionLevelTableManager>();
  app.Formula = New<Formula>();
  app.FlashMemory = New<FlashMemory>();
  // Fills its slot through `Services()`, which is the same object as `app` here.
  App::ReadDeviceNotes();
  app.Repository = New<RepositoryMain>();
  // Needs the clock from `CreateDomain` and the repository from the line above, which is also the
  // owner of the subscription.
  app.Ntp->OnSetBack().Subscribe(&*app.Repository, LoadedPlayer::ForgetFuture);
  app.LogRepository = New<UserLogRepository>();
  // The store belongs to the platform, so the platform's slot has to be filled before this.
  app.IAP = New<IAPManager>(app.Platform->Store);
  app.Ads = New<AdManager>();
}
}  // namespace

void App::CreateDomain(std::shared_ptr<::Platform> platform) {
  SetUpSaves();
  OptionSaveData::Instance()->ApplyLanguage();
  GameServices::Set(New<BaseServices>());

  Slots& app = Services();
  // The pointer is moved, so the parameter is empty from here on; use `app.Platform` instead.
  app.Platform = std::move(platform);
  app.Ntp = New<NTP>();
  app.Popup = New<PopupManager>();
  app.Sound = New<SoundManager>();
  CreateContentServices(app);
  CreateCloudServices(app);
  CreatePlayerServices(app);
}

// The ports and the session giver are set outside the slots and are reset one by one, before the
// slots are emptied. A port added later needs its own line here.
void App::CloseDomain() {
  IBattleProgress::Set(nullptr);
  IRuleWindows::Set(nullptr);
  IScenes::Set(nullptr);
  ISkillPower::Set(nullptr);
  GameServices::Set(nullptr);
  Request::SetSessionGiver(nullptr);
  Close();
}

void App::ClearCache() {
  // The loader is emptied, not replaced, because `MultiAssetLoader` was given this very object.
  ContentBundleLoader()->Cache()->ClearAll();
  ContentBundle()->Reload();
  // These two are new objects afterwards, so a reference taken earlier still points to the old
  // tables.
  Services().MasterUpdater = New<::MasterUpdater>();
  Services().LevelTable = New<UnionLevelTableManager>();
}

void App::ReadDeviceNotes() {
  Services().NewFlag = NewFlagSaveData::Load();
  // Marks of new events start empty after each read, whatever the save held; the other marks stay
  // as loaded.
  NewFlag()->NewEvent = {};
  CommonLocalCacheSaveData::Refresh();
}

void App::InitChatSelector(List<Ref<ChatManager>> chats) {
  // A further call replaces the selector, and the list is moved into the new one.
  Services().ChatSelector = New<ChatManagerSelector>(std::move(chats));
}
