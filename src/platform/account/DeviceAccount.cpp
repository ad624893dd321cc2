/*
 * Keeps two entries in the keychain: the account that is signed in and the one the device made up.
 * Signing in takes a credential from the question or, without one, from the made-up entry, and
 * copies it to the signed-in entry, which later lookups read. Signing out deletes that copy alone,
 * so a device without a question comes back to the same made-up account.
 */
#include "platform/account/DeviceAccount.h"

#include "engine/core/TypedCode.h"
#include "engine/data/Ciphers.h"
#include "platform/device/DeviceSheet.h"

namespace {
constexpr const char* signedIn = "device account";
constexpr const char* madeUp = "device's own account";
constexpr const char* ownDomain = "@device.local";

JsonValue ToJson(const Credential& account) {
  return JsonValue::Members{{"provider", account.Provider}, {"email", account.Email}, {"secret", account.Secret}};
}

Credential FromJson(const JsonValue& json) {
  return {json["provider"].ToString(), json["email"].ToString(), json["secret"].ToString()};
}
}  // namespace

DeviceAccount::DeviceAccount(Ref<Keychain> keychain, Question ask)
    : _keychain(std::move(keychain)), _ask(std::move(ask)) {}

Task<std::optional<Credential>> DeviceAccount::AskPlayerAsync(std::string email) {
  auto reply = co_await DeviceSheet::AskAsync("Prefab/Platform/AccountSheet", email);
  email = TypedCode(reply.Entries.at(0));
  bool isComplete = !email.empty() && !reply.Entries.at(1).empty();
  if (reply.Answer != DeviceSheet::Answer::Yes || !isComplete) co_return std::nullopt;
  co_return Credential{Credential::Google, email, reply.Entries[1]};
}

Task<bool> DeviceAccount::SignInAsync() {
  // Made up once and then reused; the name is 8 random bytes as 16 hex digits before the domain.
  if (!_ask && !MadeUp()) {
    const std::string name = Ciphers::ToHex(Ciphers::RandomBytes(8)) + ownDomain;
    _keychain->Set(madeUp, ToJson({Credential::Google, name, Ciphers::ToHex(Ciphers::RandomBytes(16))}));
  }
  auto account = _ask ? co_await _ask(_email) : MadeUp();
  // Leaving before anything is stored keeps the earlier sign-in and address.
  if (!account) co_return false;
  _email = account->Email;
  _keychain->Set(signedIn, ToJson(*account));
  co_return true;
}

std::optional<Credential> DeviceAccount::GetCredential() const {
  const Credential account = FromJson(_keychain->Get(signedIn));
  // A made-up account stored earlier stops counting here as soon as there is a question.
  return account.Email.empty() || !IsGood(account.Email) ? std::nullopt : std::optional(account);
}

void DeviceAccount::SignOut() { _keychain->Set(signedIn, {}); }

bool DeviceAccount::IsGood(const std::string& email) const { return !_ask || !email.ends_with(ownDomain); }

std::optional<Credential> DeviceAccount::MadeUp() const {
  auto& account = _keychain->Get(madeUp);
  return account.IsNull() ? std::nullopt : std::optional(FromJson(account));
}
