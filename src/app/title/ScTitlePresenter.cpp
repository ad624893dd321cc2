/*
 * Runs the title screen, from the first checks with the server to the move into the game. Opening
 * the scene starts `StartUpAsync`, which restores a known account where it can and then offers
 * either the touch to start or the ways to sign in. Both lead through the choice of a server to
 * `LoginAsync`, the one place that sets `_hasEntered`. Sign-in, start and server choice run as
 * steps of `AttemptAsync`, which locks the buttons meanwhile and handles failures.
 */
#include "app/title/ScTitlePresenter.h"

#include "app/scene/SceneMove.h"
#include "base/App.h"
#include "base/device/OptionSaveData.h"
#include "base/device/UserAccount.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "domain/cloud/account/AccountLink.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/DataRemoteServer.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/session/MasterUpdater.h"
#include "domain/session/NetworkErrorHandler.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "engine/core/Tween.h"
#include "engine/core/Waits.h"
#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/render/components/RenderWorld.h"
#include "engine/runtime/Engine.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/Keys.h"
#include "engine/ui/widgets/InputField.h"
#include "framework/assets/ContentBundleManager.h"
#include "framework/config/AppInfo.h"
#include "framework/fader/ScreenFader.h"
#include "framework/network/RequestRecords.h"
#include "framework/save/SaveDataManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "platform/account/CloudUser.h"
#include "platform/account/DeviceAccount.h"
#include "ui/kit/OpenWindow.h"
#include "ui/settings/SettingPopup.h"
#include "ui/settings/account/ServerButton.h"

namespace {
// Only the key's presence counts; the stored 1 is never read here.
constexpr const char* firstOpenKey = "FirstOpen";

Task<> AskToQuitAsync() {
  if (co_await PopupExtension::ShowYesNo(App::Popup(), E_Localize::AskAppQuit)) Engine::Quit();
}

// Without user data on the device `user` stays null, and the window opens without a player.
Task<> OpenSettingsAsync() {
  Ref<UserDataModel> user;
  if (auto saved = RepositoryStoreLocal::Load(); saved->UserData) {
    App::Repository()->Set(saved);  // whole, since who has played last may have done so on another server
    user = New<UserDataUseCase>()->GetModel();
  }
  co_await OpenWindow<SettingPopup>(user, true);
}

// The key is set before the greeting itself, so if one of the later calls throws, the next call
// still returns at once.
void GreetFirstStart() {
  if (SaveDataManager::Store().Has(firstOpenKey)) return;
  SaveDataManager::Store().SetInt(firstOpenKey, 1);
  OptionSaveData::Instance()->FirstSetting();
  App::Platform().Analytics->Send("af_pre_registration");
}
}  // namespace

// Hides what depends on the account or server until that is known, and holds the animation at its
// first frame until `StartUpAsync` plays it.
void ScTitlePresenter::Awake() {
  _touchButton->GetNode().SetActive(false);
  _serverButton->GetNode().SetActive(false);
  _serverNew->SetActive(false);
  _buttonRoot->SetAlpha(0);
  _animation->SetNormalizedTime(0);
  _animation->Pause();

  OnBack().Subscribe(this, AskToQuitAsync);
  ButtonClickEventHelper::OnClickEvent(_setting).Subscribe(
      this, [] { return App::Firebase()->Reported(OpenSettingsAsync()); });
  _checks->OnServersChanged().Subscribe(this, [this] { UpdateServerButton(); });
  _account->OnServerChanged().Subscribe(this, [this] { UpdateServerButton(); });
  _serverButton->OnClick().Subscribe(this, [this] {
    _serverNew->SetActive(false);
    // The choice's result is dropped: picking a server here doesn't log in, which is left to the
    // touch.
    return AttemptAsync(Kept([account = _account]() -> Task<> { co_await account->SelectServerAsync(); }));
  });
  ButtonClickEventHelper::OnClickEvent(_touchButton).Subscribe(this, [this] {
    return AttemptAsync([this] { return StartByTouchAsync(); });
  });
}

void ScTitlePresenter::Start() {
  Guard(GreetFirstStart);
  UIExtension::Set(_txtTap, E_Localize::TouchToStart);
  UIExtension::Set(_txtGuest, E_Localize::Guest);
  UIExtension::Set(_txtGameCenter, E_Localize::GameCenter);
  const bool isAskedFor = App::Platform().DeviceAccount->OpensElsewhere();
  UIExtension::Set(_txtGoogle, Localize::Get(isAskedFor ? "GooglePlay" : "DeviceAccount"));
}

// The index goes up even where writing fails, so the numbers of the files can have gaps.
void ScTitlePresenter::Update() {
  if (!Keys::CameUp("Z") || InputField::Edited()) return;
  const std::string file = Format("{0}/screenshot_{1}.png", Files::HomeFolder(), _screenshotIndex++);
  if (!RenderWorld::Capture().Save(file)) LogWarning(file + " can't be written.");
}

Task<> ScTitlePresenter::InitializeAsync() {
  _view->Initialize(AppInfo::Version, uint32_t(App::ContentBundle()->GetVersion()), App::MasterUpdater()->GetVersion());
  co_return;
}

// The start-up isn't awaited, so opening the scene doesn't wait for the server or for a player's
// answer.
Task<> ScTitlePresenter::FinishOpenAsync() {
  co_await ScenePresenterBase::FinishOpenAsync();
  App::ScreenFader()->FadeOut().Forget();  // whoever was sent here in the middle of a scene move
  StartUpAsync().Forget();
}

Task<> ScTitlePresenter::StartUpAsync() {
  App::Sound()->StopBgm();  // that of a battle; the title's own comes once the server has answered
  if (!co_await _checks->FetchRemoteAsync()) co_return Engine::Quit();
  co_await _checks->InitializeRemote();
  // A failed restore ends inside `AttemptAsync` and start-up goes on; a `Cancelled` passes through
  // and ends it.
  if (TitleAccount::CanRestore()) co_await AttemptAsync([this] { return _account->RestoreAsync(); });
  TitleAccount::CanRestore() ? OfferStart() : OfferSignIn();  // the server may know the account no more
  co_await DelayMs(500, Clock::Real);
  // Set before playing, so that sounds at the very start of the clip pass the check in
  // `OnAnimationEventSe`.
  _isStartAnimation = true;
  _animation->PlayAsync().Forget();
  App::Sound()->PlayBGM("bgm_openning");
}

void ScTitlePresenter::OfferStart() {
  auto account = UserAccount::Load();
  UIExtension::Set(_userid, account->UserOpenId);
  // Servers count from 1. With 0 nothing is set, and `StartByTouchAsync` settles the server later.
  if (account->Server >= 1) _account->SetServer(account->Server);
  _serverNew->SetActive(TitleAccount::HasUnseenServer());
  _touchButton->GetNode().SetActive(true);
}

void ScTitlePresenter::OfferSignIn() {
  _gameCenter->GetNode().SetActive(false);
  _google->GetNode().SetActive(App::Firebase()->Remote()->GlobalInt()->DisableLinkAuth != 1);
  FadeTo(_buttonRoot, 1, 0.5f);

  // Takes the sign-in as a member pointer, so that it begins at the press, inside the step and
  // with the buttons locked, rather than when subscribing.
  auto signInBy = [this](Handle<Button> button, Task<Ref<CloudUser>> (AccountLink::*signIn)()) {
    ButtonClickEventHelper::OnClickEvent(button).Subscribe(
        this, [=, this] { return AttemptAsync([=, this] { return SaveWithLogin((*App::AccountLink().*signIn)()); }); });
  };
  signInBy(_gameCenter, &AccountLink::AppleLoginAsync);
  signInBy(_google, &AccountLink::GooglePlayLoginAsync);
  ButtonClickEventHelper::OnClickEvent(_guest).Subscribe(
      this, [this] { return AttemptAsync([this] { return SignInAsGuestAsync(); }); });
}

// Runs one step at a time from the player's view: buttons are locked before it and released after
// it, also when it failed. `Cancelled` goes on to the caller and skips the release.
Task<> ScTitlePresenter::AttemptAsync(std::function<Task<>()> step) {
  SetButtonEnable(false);
  // C++ allows no `co_await` in a catch block, so the failure is noted here and told afterwards. A
  // destroyed presenter shows no dialog.
  bool isUntold = false;
  try {
    co_await step();
  } catch (const Cancelled&) {
    throw;
  } catch (const CompletedException&) {  // the request's own dialog is up
  } catch (const std::exception& error) {
    LogWarning(std::string("The way into the game has failed: ") + error.what());
    isUntold = !IsDestroyed();
  }
  if (isUntold) co_await NetworkErrorHandler::ShowDownloadErrorAsync();
  // After entering they stay locked, so a further touch can't start a second login during the
  // scene move.
  SetButtonEnable(!_hasEntered);
}

Task<> ScTitlePresenter::SignInAsGuestAsync() {
  const bool canLink = App::Platform().DeviceAccount->OpensElsewhere();
  if (!co_await PopupExtension::ShowYesNo(App::Popup(), Localize::Get(E_Localize::WarningPopupTitle),
                                          Localize::Get(canLink ? "WarningGuestMode" : "WarningGuestAlone"),
                                          Localize::Get(E_Localize::SYSTEM_POPUP_YES),
                                          Localize::Get(E_Localize::SYSTEM_POPUP_NO)))
    co_return;
  auto auth = App::Firebase()->Auth();
  if (auth->IsSignIn()) auth->SignOut();
  auto signingIn = auth->SignInGuest();
  // A failed guest sign-in is told here, since `SaveWithLogin` returns silently on a null user.
  // The finished task is then awaited a second time there.
  if (!co_await signingIn) co_return App::Popup()->ShowOk("Error", "System Error.").Forget();
  co_await SaveWithLogin(signingIn);
}

Task<> ScTitlePresenter::SaveWithLogin(Task<Ref<CloudUser>> signingIn) {
  auto user = co_await signingIn;
  if (!user) co_return;
  // A fade from `OfferSignIn` may still run, and would raise the alpha again after it is set to 0.
  Tween::KillAll(_buttonRoot.get());
  _buttonRoot->SetAlpha(0);
  TitleAccount::AccountSave(user->Id);
  _touchButton->GetNode().SetActive(true);
  // A negative result means no server was chosen. The account is already saved and the touch
  // button shown, so the player can go on from there.
  if (co_await _account->SelectServerAsync() >= 0) co_await LoginAsync();
}

Task<> ScTitlePresenter::StartByTouchAsync() {
  App::Sound()->PlaySe(SE::se_title_start);
  const int32_t saved = UserAccount::Load()->Server;
  // A saved 3 is used as it is. With 0 saved, a single server gives 1, while two or more make the
  // player choose.
  if (saved > 0 || TitleAccount::ServerCount() < 2) {
    _account->SetServer(saved > 0 ? saved : 1);
  } else if (co_await _account->SelectServerAsync() < 0) {
    co_return;
  }
  co_await LoginAsync();
}

// Needs the server to be set beforehand. Where the check fails without quitting, or the login ends
// neither paused nor entered, the player stays on the title and `AttemptAsync` frees the buttons.
Task<> ScTitlePresenter::LoginAsync() {
  if (!co_await _checks->CheckServer()) {
    if (GlobalConfigMaster::GetInt(E_GlobalConfig::TitleToQuit) == 1) Engine::Quit();
    co_return;
  }
  const auto end = co_await _account->LoginAsync();
  if (end == TitleAccount::LoginEnd::Paused) Engine::Quit();
  _hasEntered = end == TitleAccount::LoginEnd::Entered;
  if (_hasEntered) SceneMove::ToDownload(0, 0);
}

// Hidden buttons are included, because `SaveWithLogin` shows `_touchButton` while its step still
// runs.
void ScTitlePresenter::SetButtonEnable(bool enable) {
  for (auto& button : {_guest, _gameCenter, _google, _touchButton, _setting, _serverButton->Button()})
    button->SetInteractable(enable);
}

/// Whoever has chosen a server may choose another one at once: theirs may be in maintenance, or a slip.
void ScTitlePresenter::UpdateServerButton() {
  const int32_t number = UserAccount::Instance()->Server;
  // Number 2 of three servers shows the button; number 0, or a single server, hides it.
  _serverButton->GetNode().SetActive(number >= 1 && TitleAccount::ServerCount() >= 2);
  auto server = TitleChecks::ChosenServer();
  // A server that isn't found gets status 0 and counts as in maintenance.
  _serverButton->Initialize(number, Localize::Get(Format("Server_{0}", number), ""), server ? server->Status : 0,
                            !server || server->IsMaintenance());
}

void ScTitleView::Initialize(const std::string& versionText, uint32_t resource, uint32_t master) {
  UIExtension::Set(_textVersion, "Version " + versionText);
  // Resource 12 and master 345 give "R.12.345".
  UIExtension::Set(_textResourceVersion, Format("R.{0}.{1}", resource, master));
}

// Drops the clip's sounds until `StartUpAsync` has started the animation.
void ScTitleAnimationEvent::OnAnimationEventSe(std::string sound) {
  if (_presenter->IsStartAnimation()) App::Sound()->PlaySe(sound, 0.2f);
}
