/*
 * Brings master tables and content up to the versions that the remote config names, then settles
 * open purchases and claims and starts the cloud listeners. ProcessAsync runs detached from the
 * opening and turns the outcome of PrepareAsync into a battle, an error message or a return to the
 * title. The order inside PrepareAsync matters, because the shop keys and the download limit are
 * read from tables that must be current by then. Version numbers are stored only after their step
 * has succeeded, so a broken run is repeated next time. `_isLeft` tells the running work that the
 * scene is going away.
 */
#include "app/download/ScDownloadPresenter.h"

#include "app/battle/BattleStartUseCase.h"
#include "app/scene/SceneMove.h"
#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/PerformanceController.h"
#include "base/screen/UIExtension.h"
#include "battle/rules/BattleSaver.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/cloud/social/ChatManager.h"
#include "domain/cloud/social/ChatManagerSelector.h"
#include "domain/cloud/social/GiftManager.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/DeviceManager.h"
#include "domain/session/DoctorManager.h"
#include "domain/session/LoadedPlayer.h"
#include "domain/session/MasterUpdater.h"
#include "domain/session/NetworkErrorHandler.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/store/IAPManager.h"
#include "domain/store/PurchaseDelivery.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "framework/assets/ContentBundleBatchDownloader.h"
#include "framework/assets/ContentBundleManager.h"
#include "framework/assets/TextAsset.h"
#include "framework/fader/TipView.h"
#include "framework/master/MasterLoader.h"
#include "framework/save/SaveDataManager.h"
#include "framework/ui/values/EaseSlider.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/shop/ShopMaster.h"
#include "master/text/Localize.h"

namespace {
// Tables fill the bar from 0 to 0.1, content the rest up to 1.
constexpr float masterShare = 0.1f;  // of the bar
constexpr int32_t parallelBundles = 4;
constexpr int32_t firstLaunchStages = 4;
constexpr const char *masterVersionKey = "MasterVersion", *contentVersionKey = "AssetbundleVersion";
// The first key holds 1 while the bundled tables are being copied and 0 once they are complete.
constexpr const char *copyingKey = "AssetbundleMaster", *firstPerformanceKey = "FirstPerformance";
constexpr const char* bundledTables[] = {"MissileMaster", "MissileScriptMaster"};

// Looks for the table that the copy writes last.
bool LacksBundledTables() { return !Files::Exists(MasterLoader::PathOf("MissileScriptMaster")); }

/// Two tables travel with the content that they describe. A copy that was broken off is known by its mark.
Task<bool> CopyBundledTablesAsync() {
  // Carries the message out of the handler, since C++ allows no co_await inside a catch block.
  std::string failure;
  try {
    // Set before the first write. If the copy fails, the 1 stays, and DownloadBundlesAsync copies
    // again before it downloads anything.
    SaveDataManager::Store().SetInt(copyingKey, 1);
    co_await NextFrame();
    for (std::string table : bundledTables) {
      auto asset = co_await App::Loader()->LoadAsync<TextAsset>("Master/" + table);
      if (asset && !Files::Write(MasterLoader::PathOf(table), asset->Text)) throw DataError(table + " can't be stored");
    }
    // Tables already held in memory would otherwise hide the files just written.
    MasterLoader::ClearCacheAll();
    co_await NextFrame();
    SaveDataManager::Store().SetInt(copyingKey, 0);
    co_return true;
  } catch (const DataError& error) {
    failure = error.what();
  }
  co_await PopupExtension::ShowOkText(App::Popup(), Localize::GetWithArgs(E_Localize::SYSTEM_ERROR_UNKNOWN, failure));
  co_return false;
}

// Several shop rows may share a purchase key; each key is listed once. The shop table has to be up
// to date before this is called.
List<std::string> PurchaseKeys() {
  List<std::string> keys;
  for (auto& row : ShopMaster::GetList()) {
    if (row->pay_type == "Purchase" && !keys.Contains(row->GetPurchaseKey())) keys.Add(row->GetPurchaseKey());
  }
  return keys;
}

/// The purchase service gives the goods, saves and tells the player.
Task<> FinishPendingPurchasesAsync() {
  if (App::Firebase()->Remote()->IgnorePendingPurchase()) co_return App::IAP()->ForceConfirmPendingProduct();
  co_await App::IAP()->CheckPendingProductAsync();
}

/// The first battle saves in the cloud minutes later. Who went on elsewhere until then would have back what was paid.
Task<> FinishWhatWasOpenAsync(Task<bool> purchases) {
  bool isSaved = false;
  // Listens before anything is given, so that no local save from the steps below is missed. The
  // cloud upload at the end happens only if there was at least one.
  const Subscription saves = RepositoryStoreLocal::OnSaving().Subscribe([&] { isSaved = true; });
  PurchaseDelivery::GiveOwed();
  // If the purchase service doesn't come up, only the pending purchases are skipped; claims and
  // the upload still follow.
  if (co_await purchases) co_await FinishPendingPurchasesAsync();
  co_await LoadedPlayer::FinishOpenClaimsAsync();
  if (isSaved) co_await New<DB_UserDataUseCase>()->SendSavedAsync();
}

Task<> StartCloudListenersAsync() {
  auto database = App::Firebase()->Database();
  App::RaidNotifyChat()->Initialize(database, database->GetRaidRoot().Child("raid_notify"));
  auto server = App::Firebase()->Remote()->GetCurrentSever();
  // The prefix is set only where a server is known and has a raid path of its own.
  if (server && !server->RaidPath.empty()) App::RaidNotifyChat()->SetServerPrefix(database->Server());
  co_await App::Raid()->InitializeAsync(database);
  App::Gift()->Start();
  App::Device()->Start();
  App::Doctor()->Start();
}

void ChooseFirstPerformance() {
  if (SaveDataManager::Store().Has(firstPerformanceKey)) return;
  // Marked before the choice is looked at, so a player who has already chosen is not asked about
  // again at a later launch, even after going back to the default.
  SaveDataManager::Store().SetInt(firstPerformanceKey, 1);
  auto& options = OptionSaveData::Instance();
  if (PerformanceType(options->PerformanceTypeIndex) != PerformanceType::Default) return;  // chosen at the title
  options->PerformanceTypeIndex = GlobalConfigMaster::GetInt(E_GlobalConfig::StartPerformanceTypeAnd);
  options->Save();
  PerformanceController::UpdatePerformance(PerformanceType(options->PerformanceTypeIndex));
}
}  // namespace

Task<> ScDownloadPresenter::InitializeAsync(uint32_t, uint32_t) {
  _slider->SetImmediateValue(0);
  co_return;
}

Task<> ScDownloadPresenter::FinishOpenAsync() {
  co_await ScenePresenterBase::FinishOpenAsync();
  ProcessAsync().Forget();
}

Task<> ScDownloadPresenter::SceneOutStartAsync() {
  // Set before the base class begins to leave, so that work resumed during the move already sees
  // it.
  _isLeft = true;
  return ScenePresenterBase::SceneOutStartAsync();
}

Task<> ScDownloadPresenter::ProcessAsync() {
  // Three outcomes: empty means that an exception ended the work, false that the player goes back
  // without an error message, true that all is ready.
  std::optional<bool> isReady;
  try {
    isReady = co_await PrepareAsync();
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception& error) {
    LogWarning(std::string("The download has failed: ") + error.what());
  }
  if (_isLeft || IsDestroyed()) co_return;
  // This tests whether there is a value at all, not whether it is true. The next line sends both
  // empty and false to the title.
  if (!isReady) co_await NetworkErrorHandler::ShowDownloadErrorAsync();
  if (isReady != true) co_return SceneMove::ToTitle();

  if (!co_await BattleSaver::CheckServerAsync(PlaySession::CurrentUser())) co_return;
  if (App::Firebase()->Remote()->IsChatUnion())
    App::ChatUnion()->SetServerPrefix(App::Firebase()->Database()->Server());
  ChooseFirstPerformance();
  if (StartBattle) co_return StartBattle();
  New<BattleStartUseCase>()->BattleStartAsync(true, false, E_StartPanel::None).Forget();
}

Task<bool> ScDownloadPresenter::PrepareAsync() {
  UIExtension::Set(_tip, "");
  UIExtension::Set(_text, E_Localize::Loading);
  auto version = App::Firebase()->Remote()->Version()->GetVersion();
  co_await UpdateMasterAsync(version->MasterVersion);
  // Needs the new shop table, hence after the tables. The result is awaited only in
  // FinishWhatWasOpenAsync, once the content is there.
  auto purchases = App::IAP()->InitializeAsync(PurchaseKeys());
  if (!co_await UpdateContentAsync(version->AssetVersion)) co_return false;
  // The loaded player is fitted before goods are added to it below.
  LoadedPlayer::FitToTables();
  co_await FinishWhatWasOpenAsync(purchases);
  if (!SaveDataManager::Store().Flush()) LogWarning("The versions of the downloads can't be stored.");
  // ProcessAsync sees the same flag and stops without a move of its own; the listeners aren't
  // started for a scene that is going.
  if (_isLeft) co_return false;
  co_await StartCloudListenersAsync();
  co_return true;
}

Task<> ScDownloadPresenter::UpdateMasterAsync(int32_t version) {
  auto updater = App::MasterUpdater();
  // With 41 stored and 42 asked for, the old tables are cleared first. With equal numbers they
  // stay, but the updater still runs.
  if (version > SaveDataManager::Store().GetInt(masterVersionKey)) updater->ClearMaster();
  for (auto& chat : App::ChatSelector()->Chats()) chat->On();
  updater->OnProgress().Subscribe(this, [this](float part) { _slider->SetValue(masterShare * part); });
  co_await updater->UpdateAsync();
  DataWorld::ClearStageCount();
  App::Repository()->InPlay() = {};
  // Comes last: if the update throws, the old number remains and the next run clears and loads
  // again.
  SaveDataManager::Store().SetInt(masterVersionKey, version);
}

Task<bool> ScDownloadPresenter::UpdateContentAsync(int32_t version) {
  auto bundles = App::ContentBundle();
  if (SaveDataManager::Store().GetInt(contentVersionKey) < version) bundles->DeleteAssets();
  if (!co_await bundles->UpdateResourceListAsync()) throw DataError("the list of content can't be read");

  if (!bundles->NeedUpdateFiles().empty()) {
    // False comes from a declined download or a failed copy. The content version then stays
    // unstored.
    if (!co_await DownloadBundlesAsync()) co_return false;
  } else {
    _slider->SetValue(1);
    ShowTip();
    // Nothing needs downloading, yet the tables taken from the content may be missing from their
    // own place.
    if (LacksBundledTables() && !co_await CopyBundledTablesAsync()) co_return false;
    co_await DelayMs(250, Clock::Real);
  }
  SaveDataManager::Store().SetInt(contentVersionKey, version);
  co_return true;
}

Task<bool> ScDownloadPresenter::DownloadBundlesAsync() {
  // A copy of the list, because it is searched again after the download.
  const auto files = App::ContentBundle()->NeedUpdateFiles();
  if (SaveDataManager::Store().GetInt(copyingKey) == 1 && !co_await CopyBundledTablesAsync()) co_return false;
  UIExtension::Set(_tip, E_Localize::DownloadTip);
  ShowTip();

  auto batch = New<ContentBundleBatchDownloader>(App::ContentBundle(), parallelBundles);
  batch->OnCompleteSize().Subscribe(this, [this](float done, float all) {
    // With 30 of 120 done, the part is 0.25, the text gets 25 and the bar stands at 0.1 + 0.25 *
    // 0.9 = 0.325. A total of 0 counts as finished and avoids a division by zero.
    const float part = all > 0 ? done / all : 1;
    UIExtension::Set(_text, E_Localize::LoadingFormat, part * 100);
    _slider->SetValue(masterShare + part * (1 - masterShare));
  });

  // Summed in 64 bits, since 32 would overflow at 2 GB.
  int64_t bytes = 0;
  for (auto& file : files) bytes += file.Size;
  const float megabytes = ContentBundleBatchDownloader::ToMB(float(bytes));
  // Asks only above the limit: with 50 configured, 50 MB load without a question and 50.1 MB
  // don't.
  if (megabytes > float(GlobalConfigMaster::GetInt(E_GlobalConfig::AskAssetDownloadMB))) {
    co_await DelayMs(200, Clock::Real);
    if (!co_await PopupExtension::ShowYesNoText(App::Popup(),
                                                Localize::GetWithArgs(E_Localize::AskAssetDownload, megabytes)))
      co_return false;
  }
  // Thrown rather than answered with false, so that the player sees the download error; declining
  // above leads to the title quietly.
  if (!co_await batch->BatchDownloadAsync(files)) throw DataError("some content is missing");

  auto holdsTables = [](const ContentBundleManager::File& file) {
    return !std::ranges::search(file.Name, std::string_view("master"), {}, ::tolower).empty();
  };
  // Copies again if a file with "master" in its name, in any case, was among the downloads, or if
  // the table file is missing.
  if (std::ranges::any_of(files, holdsTables) || LacksBundledTables()) co_await CopyBundledTablesAsync();
  co_return true;
}

void ScDownloadPresenter::ShowTip() {
  // A best total of 3 still shows the "First" tips, 4 the "Common" ones.
  _tipview->Show(PlaySession::CurrentUser()->BestRecordStageTotal() < firstLaunchStages ? "First" : "Common");
}
