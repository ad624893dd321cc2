/*
 * Signs in to the platform first, then trades its credential for a cloud user.
 * `CommonPlatformLoginAsync` is the first step of the Google and Game Center ways, and the
 * credential getters serve callers that need the credential itself. A refused platform login ends
 * in null before the cloud is asked.
 */
#include "domain/cloud/account/AccountLink.h"

#include "base/App.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/popup/PopupManager.h"
#include "master/PopupExtension.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "platform/PlatformError.h"

namespace {
void ShowLoginError(std::string text) { App::Popup()->ShowOk("Error", std::move(text)).Forget(); }
}  // namespace

Task<bool> AccountLink::CommonPlatformLoginAsync(E_Auth authType, bool forceLogin) {
  switch (authType) {
    case E_Auth::Google: {
      auto google = App::Platform().DeviceAccount;
      // With force, the kept sign-in is passed over and the platform asks again.
      if (!forceLogin && google->IsSignedIn()) co_return true;
      co_return co_await google->SignInAsync();
    }
    case E_Auth::Apple: co_return true;
    case E_Auth::GameCenter: ShowLoginError(Localize::Get(E_Localize::ErrorPlatformLogin)); co_return false;
    default: co_return false;
  }
}

Task<Ref<CloudUser>> AccountLink::GooglePlayLoginAsync() {
  if (!co_await CommonPlatformLoginAsync(E_Auth::Google, false)) co_return nullptr;
  try {
    auto google = App::Platform().DeviceAccount;
    if (!google->IsSignedIn()) co_await google->SignInAsync();
    auto credential = google->GetCredential();
    if (!credential) co_return nullptr;

    // Lives until the block is left, so it spans the cloud request but not the platform's own
    // sign-in.
    Connecting connecting;
    auto user = co_await App::Platform().Account->SignInAsync(*credential);
    if (!user) ShowLoginError(Localize::Get(E_Localize::ErrorPlatformLogin));
    co_return user;
  } catch (const Cancelled&) {
    // This handler comes first so that a cancelled task reaches the caller as such, without the
    // report and popup of a failed login.
    throw;
  } catch (const std::exception&) {
    App::Firebase()->Report(std::current_exception());
    PopupExtension::ShowOk(App::Popup(), E_Localize::ErrorPlatformLogin).Forget();
    co_return nullptr;
  }
}

Task<Ref<CloudUser>> AccountLink::GameCenterLoginAsync() {
  if (!co_await CommonPlatformLoginAsync(E_Auth::Apple, false)) co_return nullptr;
  try {
    Connecting connecting;
    // The credential is awaited before the sign-in can be called. As `GetGameCenterCredential`
    // fails with a `PlatformError`, control goes to the handler below, which reports it and
    // returns null without a popup.
    auto user = co_await App::Platform().Account->SignInAsync(co_await GetGameCenterCredential());
    if (!user) ShowLoginError("GameCenter Login Fail");
    co_return user;
  } catch (const PlatformError&) {
    App::Firebase()->Report(std::current_exception());
    co_return nullptr;
  }
}

Task<> AccountLink::RenewMadeUpAsync() {
  const auto user = App::Firebase()->Auth()->CurrentUser();
  const auto madeUp = App::Platform().DeviceAccount->MadeUp();
  // Signs in again just when the present user's email is that of the made-up account; with no
  // user, no such account or another email, nothing happens.
  if (user && madeUp && user->Email == madeUp->Email) co_await App::Platform().Account->SignInAsync(*madeUp);
}

Task<Credential> AccountLink::GetGoogleCredential() {
  auto credential = App::Platform().DeviceAccount->GetCredential();
  if (!credential) throw PlatformError("nobody is signed in to Google");
  co_return *credential;
}

Task<Credential> AccountLink::GetGameCenterCredential() {
  Completion<Credential> answer;
  answer.Fail(std::make_exception_ptr(PlatformError("this device has no Game Center")));
  return answer.Wait();
}

Task<std::optional<Credential>> AccountLink::GetAuthCredential(E_Auth auth) {
  // Other kinds give an empty result, whereas Google without a credential throws, so callers must
  // be ready for both.
  if (auth != E_Auth::Google) co_return std::nullopt;
  co_return co_await GetGoogleCredential();
}

Task<std::optional<Credential>> AccountLink::GetAuthCredential() {
  // A user without a link counts as a guest here and so gets an empty result.
  return GetAuthCredential(App::Firebase()->Auth()->GetLinkAuth());
}
