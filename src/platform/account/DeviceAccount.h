#pragma once
#include <functional>
#include <optional>

#include "engine/core/Task.h"
#include "platform/account/Credential.h"
#include "platform/account/Keychain.h"

/// The player's account with the maker of the device, by which the cloud knows them again on another one. Where nobody
/// asks for it, the device makes one up for itself. That one opens nowhere else: once the player can be asked, it
/// counts no more.
class DeviceAccount : public Object {
public:
  /// Asks the player, who may have given this address before; nothing where they decline.
  using Question = std::function<Task<std::optional<Credential>>(std::string email)>;

  explicit DeviceAccount(Ref<Keychain> keychain, Question ask = nullptr);

  /// Asks for an address and a password: for servers that several devices use.
  static Task<std::optional<Credential>> AskPlayerAsync(std::string email);

  /// A sign-in that can be used without asking.
  bool IsSignedIn() const { return GetCredential().has_value(); }
  /// Asks, also where there is a sign-in already. False where the player declines; the old one then stays.
  Task<bool> SignInAsync();
  std::optional<Credential> GetCredential() const;
  void SignOut();
  /// Whether it opens the player's account on other devices.
  bool OpensElsewhere() const { return bool(_ask); }
  /// Whether an account with this address can be entered from where the player is asked for it.
  bool IsGood(const std::string& email) const;
  /// Nothing where the device has never made one up.
  std::optional<Credential> MadeUp() const;

private:
  Ref<Keychain> _keychain;
  Question _ask;
  std::string _email;  // as given last, also where the password was wrong
};
