#include "platform/account/DeviceAccount.h"

#include "engine/data/Ciphers.h"

namespace {
constexpr const char* signedIn = "device account";
constexpr const char* madeUp = "device's own account";

JsonValue ToJson(const Credential& account) {
  return JsonValue::Members{{"provider", account.Provider}, {"email", account.Email}, {"secret", account.Secret}};
}

Credential FromJson(const JsonValue& json) {
  return {json["provider"].ToString(), json["email"].ToString(), json["secret"].ToString()};
}
}  // namespace

DeviceAccount::DeviceAccount(Ref<Keychain> keychain, Question ask)
    : _keychain(std::move(keychain)), _ask(std::move(ask)) {}

Task<bool> DeviceAccount::SignInAsync() {
  auto account = _ask ? co_await _ask() : std::optional(OwnAccount());
  if (account) _keychain->Set(signedIn, ToJson(*account));
  co_return account.has_value();
}

std::optional<Credential> DeviceAccount::GetCredential() const {
  auto& account = _keychain->Get(signedIn);
  return account.IsNull() ? std::nullopt : std::optional(FromJson(account));
}

void DeviceAccount::SignOut() { _keychain->Set(signedIn, {}); }

Credential DeviceAccount::OwnAccount() {
  if (_keychain->Get(madeUp).IsNull()) {
    std::string name = Ciphers::ToHex(Ciphers::RandomBytes(8)) + "@device.local";
    _keychain->Set(madeUp, ToJson({"google.com", name, Ciphers::ToHex(Ciphers::RandomBytes(16))}));
  }
  return FromJson(_keychain->Get(madeUp));
}
