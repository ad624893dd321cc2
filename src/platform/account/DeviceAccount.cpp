#include "platform/account/DeviceAccount.h"

#include "engine/data/Ciphers.h"
#include "platform/device/DeviceSheet.h"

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

Task<std::optional<Credential>> DeviceAccount::AskPlayerAsync() {
  auto reply = co_await DeviceSheet::AskAsync("Prefab/Platform/AccountSheet");
  bool isComplete = !reply.Entries.at(0).empty() && !reply.Entries.at(1).empty();
  if (reply.Answer != DeviceSheet::Answer::Yes || !isComplete) co_return std::nullopt;
  co_return Credential{Credential::Google, reply.Entries[0], reply.Entries[1]};
}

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
    _keychain->Set(madeUp, ToJson({Credential::Google, name, Ciphers::ToHex(Ciphers::RandomBytes(16))}));
  }
  return FromJson(_keychain->Get(madeUp));
}
