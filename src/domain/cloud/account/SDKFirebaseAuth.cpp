/*
 * Answers who is signed in and how, and carries out guest login, renewed login and unlinking.
 * `LinkedProviders` is the base of it: `IsPlatformLink`, `GetLinkAuth` and `UnlinkAsync` rest on
 * its list, so they agree on what counts as a link. `SignInGuest` waits for the account from
 * `Initialize`, while the plain queries treat its absence as nobody signed in.
 */
#include "domain/cloud/account/SDKFirebaseAuth.h"

#include <algorithm>

#include "base/App.h"
#include "domain/cloud/account/AccountLink.h"
#include "engine/core/Waits.h"
#include "framework/network/ConnectingCounter.h"
#include "master/PopupExtension.h"
#include "master/define/AppEnums.h"
#include "master/define/E_Localize.h"
#include "platform/Platform.h"
#include "platform/PlatformError.h"
#include "platform/account/Account.h"

Ref<CloudUser> SDKFirebaseAuth::CurrentUser() const { return _account ? _account->CurrentUser() : nullptr; }

std::vector<std::string> SDKFirebaseAuth::LinkedProviders() const {
  auto user = CurrentUser();
  // Links count just while the device's account accepts the user's email; otherwise the user is
  // treated as a guest.
  if (!user || !App::Platform().DeviceAccount->IsGood(user->Email)) return {};
  auto providers = user->Providers;
  std::erase(providers, CloudUser::OwnProvider);
  return providers;
}

bool SDKFirebaseAuth::IsPlatformLink() const { return !LinkedProviders().empty(); }

E_Auth SDKFirebaseAuth::GetLinkAuth() const {
  auto providers = LinkedProviders();
  if (providers.empty()) return E_Auth::Guest;
  // `id` is a copy, so lowering its case leaves the list alone. The `unsigned char` matters
  // because `std::tolower` is undefined for negative values.
  bool isGoogle = std::ranges::any_of(providers, [](std::string id) {
    std::ranges::transform(id, id.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    return id.contains("google");
  });
  // One Google link among several decides for Google; a list without it counts as Apple, whose
  // login yields null, so `ReLoginAsync` then returns false.
  return isGoogle ? E_Auth::Google : E_Auth::Apple;
}

Task<Ref<CloudUser>> SDKFirebaseAuth::SignInGuest() {
  while (!_account) co_await NextFrame();
  if (IsSignIn()) co_return CurrentUser();
  Connecting connecting;
  co_return co_await _account->SignInGuestAsync();
}

Task<bool> SDKFirebaseAuth::ReLoginAsync() {
  switch (GetLinkAuth()) {
    case E_Auth::Guest: co_return bool(co_await SignInGuest());
    case E_Auth::Google: co_return bool(co_await App::AccountLink()->GooglePlayLoginAsync());
    default: co_return bool(co_await App::AccountLink()->AppleLoginAsync());
  }
}

Task<bool> SDKFirebaseAuth::UnlinkAsync(bool showConfirm) {
  if (!IsPlatformLink()) co_return true;
  Connecting connecting;
  try {
    // The loop runs over its own copy of the list, so unlinking can't disturb it. If a later
    // provider fails, those before it stay unlinked although the result is false.
    for (auto& provider : LinkedProviders()) co_await _account->UnlinkAsync(provider);
  } catch (const PlatformError&) {
    co_return false;
  }
  if (showConfirm) PopupExtension::ShowOk(App::Popup(), E_Localize::CompleteUnlink).Forget();
  co_return true;
}

void SDKFirebaseAuth::SignOut() {
  if (_account) _account->SignOut();
}
