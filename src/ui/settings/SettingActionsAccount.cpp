#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/UserAccount.h"
#include "battle/root/BattleManager.h"
#include "domain/cloud/account/AccountLink.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/database/SDKFirebaseDatabase.h"
#include "domain/cloud/ranking/DB_UserStageScoreUseCase.h"
#include "domain/cloud/report/SDKFirebaseEvent.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/ports/IScenes.h"
#include "domain/store/IAPManager.h"
#include "domain/userdata/log/UserLogRepository.h"
#include "engine/data/Preferences.h"
#include "engine/ui/paint/Sprite.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/save/SaveDataManager.h"
#include "master/PopupExtension.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "platform/PlatformError.h"
#include "platform/account/Account.h"
#include "platform/account/DeviceAccount.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/dialogs/SelectButtonPopup.h"
#include "ui/settings/SettingActions.h"

namespace {

/// False too where the device's account has led to somebody else, whom a reset must not reach.
Task<bool> ProveOwnershipAsync() {
  const auto auth = App::Firebase()->Auth();
  if (!auth->IsPlatformLink()) {
    co_await App::AccountLink()->RenewMadeUpAsync();
    co_return true;
  }
  const std::string owner = auth->CurrentUser()->Id;
  co_return co_await auth->ReLoginAsync() && auth->CurrentUser()->Id == owner;
}

/// All but the options, and what tells which tables and bundles lie in the cache. Without the mark of the first start
/// the title would put the device's language in place of the chosen one.
void ForgetThePlayer() {
  Preferences& store = SaveDataManager::Store();
  std::map<std::string, int32_t> kept;
  for (const char* key : {"MasterVersion", "AssetbundleVersion", "FirstOpen"}) {
    if (store.Has(key)) kept[key] = store.GetInt(key);
  }
  SaveDataManager::DeleteAll();
  for (auto& [key, value] : kept) store.SetInt(key, value);
  OptionSaveData::Instance()->Save();
  App::LogRepository()->Clear();
  App::IAP()->ClearAllPendingPurchase();
  App::ReadDeviceNotes();
  UserAccount::Refresh();
}

/// Throws at the first step that fails. The sign-in goes last, and the device's save only after it: until then the
/// account can still be entered.
Task<> DeleteAccountAsync() {
  const auto firebase = App::Firebase();
  if (!co_await New<DB_UserDataUseCase>()->DataResetAsync())
    throw PlatformError("the server hasn't taken the wish for a reset");
  co_await New<DB_UserStageScoreUseCase>()->RemoveAsync();
  co_await firebase->Auth()->UnlinkAsync(false);
  co_await App::Platform().Account->DeleteAsync();
  ForgetThePlayer();
  firebase->Auth()->SignOut();
}

/// What went wrong, for the player; empty where the account is gone.
Task<std::string> ResetAsync() {
  Connecting connecting;
  try {
    if (!co_await ProveOwnershipAsync()) co_return "System Error : ReAuth fail";
    co_await DeleteAccountAsync();
    co_return "";
  } catch (const Cancelled&) {
    throw;
  } catch (const std::exception&) {
    App::Firebase()->Report(std::current_exception());
    co_return Localize::Get("DataResetFail");
  }
}

/// What to tell the player; nothing where they have declined.
Task<std::optional<E_Localize>> LinkToGoogleAsync() {
  if (!co_await App::AccountLink()->CommonPlatformLoginAsync(E_Auth::Google, true)) co_return std::nullopt;
  const Connecting connecting;
  const auto account = App::Platform().Account;
  bool isTaken = false;
  try {
    auto credential = co_await App::AccountLink()->GetAuthCredential(E_Auth::Google);
    if (!credential) co_return E_Localize::AccountLinkFail;
    co_await App::AccountLink()->RenewMadeUpAsync();
    co_await account->LinkAsync(*credential);
    co_return E_Localize::AccountLinkComplete;
  } catch (const PlatformError& error) {
    isTaken = error.Code == "EMAIL_EXISTS";
  }
  try {
    co_await account->ReloadAsync();  // another device may have linked it
  } catch (const PlatformError&) {
    isTaken = false;
  }
  const bool isLinked = App::Firebase()->Auth()->IsPlatformLink();
  if (isLinked || !isTaken) App::Platform().DeviceAccount->SignOut();
  co_return isLinked || isTaken ? E_Localize::AlreadyLinked : E_Localize::AccountLinkFail;
}

/// Whoever has begun as a guest on a further device would never get to what they have linked on the first one: the
/// title offers a sign-in only where nobody is signed in. It goes on with the account that is signed in now. False
/// where the guest stays.
Task<bool> LeaveForLinkedAccountAsync() {
  if (!co_await PopupExtension::ShowYesNo(App::Popup(), "AskLinkedProgress") ||
      !co_await App::AccountLink()->GooglePlayLoginAsync()) {
    App::Platform().DeviceAccount->SignOut();
    co_return false;
  }
  IScenes::Current().LeaveBattle(Leaving::Discard);
  co_return true;
}

}  // namespace

Task<> SettingActions::ResetDataAsync() {
  if (!co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::AskDataReset)) co_return;
  if (!co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::AskDataResetMore)) co_return;
  if (auto& battle = BattleManager::Instance()) {
    battle->SaveRepositoryWithoutServer();  // for a reset that fails
    IScenes::Current().LeaveBattle(Leaving::Discard);
  }
  const std::string failure = co_await ResetAsync();
  if (failure.empty()) {
    App::Firebase()->Event()->DataReset();
  } else {
    co_await PopupExtension::ShowOkText(App::Popup(), failure);
  }
  GoToTitle();
}

Task<> SettingActions::LinkAsync(Ref<Sprite> googleSprite) {
  const auto auth = App::Firebase()->Auth();
  if (!_user || !auth->IsSignIn()) co_return co_await PopupExtension::ShowOk(App::Popup(), E_Localize::NeedToLogin);
  if (auth->IsPlatformLink()) co_return;
  const List<SelectButtonEntity> platforms{SelectButtonEntity{Localize::Get(E_Localize::GooglePlay), googleSprite}};
  if (co_await OpenWindow<SelectButtonPopup>(Localize::Get(E_Localize::LinkAccountSelectPopupTitle), platforms, -1) < 0)
    co_return;
  const auto result = co_await LinkToGoogleAsync();
  _subjectAccountChange.Send();
  // Who links is about to go on elsewhere, with what the cloud holds.
  if (result == E_Localize::AccountLinkComplete) {
    if (App::Session()) {
      co_await IBattleProgress::Current().SaveRepository(true, true, true);
    } else {
      co_await New<DB_UserDataUseCase>()->SendSavedAsync();  // a kill may have come before the last one
    }
  }
  if (result == E_Localize::AlreadyLinked && !auth->IsPlatformLink()) {
    if (co_await LeaveForLinkedAccountAsync()) GoToTitle();
  } else if (result && auth->IsPlatformLink()) {  // to this address: there may be a slip in it
    co_await App::Popup()->ShowOk(auth->CurrentUser()->Email, Localize::Get(*result));
  } else if (result) {
    co_await PopupExtension::ShowOk(App::Popup(), *result);
  }
}
