#pragma once
#include "engine/core/Task.h"
#include "platform/account/CloudUser.h"

enum class E_Auth : int32_t;
class Account;

/// Who plays: a guest, or somebody whose cloud user is linked to an account of the platform. Sign-ins throw where the
/// service refuses or doesn't answer.
class SDKFirebaseAuth : public Object {
public:
  void Initialize(Ref<Account> account) { _account = std::move(account); }

  /// Null where nobody is signed in.
  Ref<CloudUser> CurrentUser() const;
  bool IsSignIn() const { return bool(CurrentUser()); }
  bool IsPlatformLink() const;
  E_Auth GetLinkAuth() const;

  /// Whoever is signed in stays so.
  Task<Ref<CloudUser>> SignInGuest();
  /// In the way that the present user is linked.
  Task<bool> ReLoginAsync();
  /// Makes the user a guest again, with the same id. False where the link is still there.
  Task<bool> UnlinkAsync(bool showConfirm);
  void SignOut();

private:
  std::vector<std::string> LinkedProviders() const;

  Ref<Account> _account;
};
