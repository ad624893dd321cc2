/*
 * Keeps one user signed in through a web service and the keychain. Signing in goes through
 * `EnterAsync`, which replaces the user only after an answer with an id and a refresh token;
 * linking, unlinking and renewing keep the user and pass new tokens to `SetTokens`. These calls,
 * like reloading and deleting, remember `_user` before they wait and leave the state alone if it
 * has changed meanwhile. `Save` writes what outlives the app. The short-lived token isn't part of
 * that, so the first `TokenAsync` after a start renews it.
 */
#include "platform/account/Account.h"

#include <algorithm>

#include "engine/core/Calendar.h"
#include "engine/data/DataError.h"
#include "engine/net/HttpRequest.h"
#include "platform/PlatformError.h"
#include "platform/account/Keychain.h"

using namespace std::chrono_literals;

namespace {
// Two entries of the keychain: the current sign-in, and the last user whom the service no longer
// knew, kept for `LinkAgainAsync` and for `Former`.
constexpr const char *secretName = "sign-in", *forgottenName = "forgotten user";
constexpr float timeout = 10;
constexpr std::string_view passingRefusals[] = {"", "INTERNAL_ERROR", "TOO_MANY_ATTEMPTS_TRY_LATER"};  // "": no answer
constexpr std::string_view endsOfUsers[] = {"USER_NOT_FOUND", "USER_DISABLED", "TOKEN_EXPIRED",
                                            "INVALID_REFRESH_TOKEN"};
constexpr std::string_view signsOfOblivion[] = {"USER_NOT_FOUND", "INVALID_REFRESH_TOKEN"};
constexpr std::string_view wrongCredentials[] = {"EMAIL_EXISTS", "INVALID_EMAIL", "WEAK_PASSWORD"};
constexpr auto reserve = 60s;  // a token is renewed this long before its end, and not within this time of its making

JsonValue Proof(const Credential& account) {
  return JsonValue::Members{{"email", account.Email}, {"password", account.Secret}, {"returnSecureToken", true}};
}

/// Services write numbers as texts, too.
int64_t ToSeconds(const JsonValue& value) {
  auto* text = value.As<std::string>();
  return text ? std::atoll(text->c_str()) : value.ToInteger();
}
// Throws unless the answer succeeded and holds readable JSON. The code of the error is the
// service's own message; it stays empty where the body has none, and `passingRefusals` takes that
// for no answer.
JsonValue ReadAnswer(const HttpResponse& answer) {
  JsonValue content;
  try {
    content = JsonValue::Read(answer.Body);
  } catch (const DataError&) {  // no answer, or one of something in between
  }
  if (answer.Succeeded() && !content.IsNull()) return content;
  throw PlatformError("the sign-in service failed: " + answer.Error, content["error"]["message"].ToString());
}
}  // namespace

Account::Account(std::string address, Ref<Keychain> keychain)
    : _address(std::move(address)), _keychain(std::move(keychain)) {
  while (_address.ends_with('/')) _address.pop_back();

  auto& saved = _keychain->Get(secretName);
  if (saved.IsNull()) return;
  _user = New<CloudUser>();
  _user->Id = saved["id"].ToString();
  _user->Email = saved["email"].ToString();
  _user->IsNew = saved["new"].ToInteger() == 1;
  // Only the last provider was saved, so a linked user comes back without `OwnProvider` in the
  // list. `UnlinkAsync` still finds the one it needs.
  if (auto provider = saved["provider"].ToString(); !provider.empty()) _user->Providers.push_back(provider);
  _refreshToken = saved["token"].ToString();
  _guestToken = saved["guest"].ToString();
}

Task<Ref<CloudUser>> Account::SignInGuestAsync() {
  return EnterAsync("accounts:signUp", JsonValue::Members{{"returnSecureToken", true}}, {});
}

Task<Ref<CloudUser>> Account::SignInAsync(Credential account) {
  bool isUnknown = false;
  try {
    co_return co_await EnterAsync("accounts:signInWithPassword", Proof(account), account);
  } catch (const PlatformError& error) {
    // The second code may also mean a wrong secret. Signing up below then settles it: an address
    // that is taken gives `EMAIL_EXISTS`, which is reported as a wrong credential.
    isUnknown = error.Code == "EMAIL_NOT_FOUND" || error.Code == "INVALID_LOGIN_CREDENTIALS";
    if (!isUnknown) throw;
  }
  if (co_await LinkAgainAsync(account)) co_return _user;
  try {
    co_return co_await EnterAsync("accounts:signUp", Proof(account), account);
  } catch (const PlatformError& error) {
    // Compares only the beginning, as the service may add an explanation after the code.
    if (std::ranges::any_of(wrongCredentials, [&](auto code) { return error.Code.starts_with(code); })) {
      _subjectWrongCredential.Send();
    }
    throw;
  }
}

/// A server that was set back to a backup knows nothing of a link that was made since, but still the guest.
Task<bool> Account::LinkAgainAsync(Credential account) {
  const JsonValue forgotten = _keychain->Get(forgottenName);
  const std::string token = forgotten["guest"].ToString();
  if (_user || token.empty() || forgotten["email"].ToString() != account.Email) co_return false;
  // `LinkAsync` works on the current user, so the forgotten guest takes that place first, without
  // an email. `_token` is empty while nobody is signed in, so linking starts with a renewal from
  // the guest's token.
  _user = New<CloudUser>();
  _user->Id = forgotten["id"].ToString();
  _refreshToken = token;
  try {
    co_await LinkAsync(account);
    _keychain->Set(forgottenName, {});
    // `LinkAsync` reports no change of user by itself, but here nobody was signed in before.
    _subjectUserChange.Send();
    co_return true;
  } catch (const PlatformError& error) {
    // The renewal within `LinkAsync` may have saved the guest already, so the keychain entry has
    // to go as well.
    SignOut();
    if (std::ranges::count(passingRefusals, error.Code) > 0) throw;  // a new account would take this one's place
  }
  co_return false;
}

Task<Ref<CloudUser>> Account::EnterAsync(std::string call, JsonValue question, std::optional<Credential> account) {
  const auto asked = Calendar::SteadyThroughSleep();
  auto answer = co_await AskAsync(call, std::move(question));
  auto user = New<CloudUser>();
  user->Id = answer["localId"].ToString();
  // Somebody else may answer in the service's place. Whoever was signed in stays.
  if (user->Id.empty() || answer["refreshToken"].ToString().empty()) throw PlatformError("the sign-in has no result");
  // Signing in again as the same user keeps the mark until `Settle` removes it.
  user->IsNew = call == "accounts:signUp" || (_user && _user->IsNew && _user->Id == user->Id);
  if (account) {
    user->Email = account->Email;
    user->Providers.push_back(account->Provider);
  }
  // An address that signs up anew was forgotten too; with another one, or none, the old account may still be there.
  const JsonValue forgotten = _keychain->Get(forgottenName);
  const std::string address = forgotten["email"].ToString();
  // The address is also empty for a forgotten guest: one saved with id "7" and no email makes "7"
  // the `Former` of whoever signs up next.
  if (address.empty() || address == user->Email) {
    if (call == "accounts:signUp") user->Former = forgotten["id"].ToString();
    _keychain->Set(forgottenName, {});
  }
  _user = user;
  _guestToken.clear();
  SetTokens(answer, asked);
  Save();
  // Sent last, so that subscribers find the new user with tokens and keychain already up to date.
  _subjectUserChange.Send();
  co_return user;
}

void Account::SignOut() {
  if (!_user) return;
  // A renewal that is still waiting sees that the user has changed and doesn't bring the old
  // tokens back.
  _user = nullptr;
  _token.clear();
  _refreshToken.clear();
  _guestToken.clear();
  _keychain->Set(secretName, {});
  _subjectUserChange.Send();
}

// A guest has no password: to change the account, the service wants a token that has just been made.

Task<> Account::DeleteAsync() {
  auto user = _user;
  // A guest's own token is passed as refused to force a new one. `TokenAsync` still keeps it if it
  // is younger than `reserve`: at 20 seconds it stays, at 90 it is replaced.
  const std::string old = user && user->Email.empty() ? _token : "";
  co_await AskAsync("accounts:delete", JsonValue::Members{{"idToken", co_await TokenAsync(old)}});
  if (_user == user) SignOut();
}

Task<> Account::LinkAsync(Credential account) {
  auto user = _user;
  auto question = Proof(account);
  question.Ensure("idToken") = co_await TokenAsync(user && user->Email.empty() ? _token : "");
  const auto asked = Calendar::SteadyThroughSleep();
  auto answer = co_await AskAsync("accounts:update", std::move(question));
  if (_user != user) co_return;  // signed out meanwhile
  // Has to come before the email and the tokens are overwritten: the empty email tells that this
  // was a guest, and `_refreshToken` is still the guest's, the one `LinkAgainAsync` can return to.
  if (user->Email.empty()) _guestToken = _refreshToken;
  user->Email = account.Email;
  // The account's provider stands last because `Save` writes only the last one.
  user->Providers = {CloudUser::OwnProvider, account.Provider};
  SetTokens(answer, asked);
  Save();
}

Task<> Account::UnlinkAsync(std::string provider) {
  auto user = _user;
  bool isLinked = provider != CloudUser::OwnProvider && std::ranges::count(user->Providers, provider) > 0;
  if (!isLinked) throw PlatformError("not linked to " + provider, "NO_SUCH_PROVIDER");
  // The service knows accounts by how they prove themselves.
  JsonValue question = JsonValue::Members{
      {"idToken", co_await TokenAsync()}, {"deleteProvider", JsonValue::List{"password"}}, {"returnSecureToken", true}};
  const auto asked = Calendar::SteadyThroughSleep();
  auto answer = co_await AskAsync("accounts:update", std::move(question));
  if (_user != user) co_return;
  // Without an email the user counts as a guest again, so a later `LinkAsync` keeps a fresh guest
  // token.
  user->Email.clear();
  std::erase(user->Providers, provider);
  SetTokens(answer, asked);
  Save();
}

Task<> Account::ReloadAsync() {
  auto user = _user;
  auto answer = co_await AskAsync("accounts:lookup", JsonValue::Members{{"idToken", co_await TokenAsync()}});
  if (_user != user) co_return;
  auto& found = answer["users"][0];
  user->Email = found["email"].ToString();
  bool isLinked = !found["providerUserInfo"][0].IsNull();
  if (!isLinked) user->Providers = {CloudUser::OwnProvider};
  // A link made on another device is entered under this provider; one that is already known here
  // keeps its own.
  if (isLinked && user->IsAnonymous()) user->Providers.push_back(Credential::Google);
  Save();
}

Task<std::string> Account::TokenAsync(std::string refused) {
  if (!_user) co_return "";
  auto now = Calendar::SteadyThroughSleep();
  // A refused token counts only while it is still the current one, since another caller may have
  // replaced it already. The minimum age keeps a service that refuses every token from causing a
  // renewal with each request.
  bool isRefused = !refused.empty() && refused == _token && now > _made + reserve;
  if (_token.empty() || now > _end - reserve || isRefused) {
    // Callers that come while a renewal runs wait for the same one, so the refresh token isn't
    // sent twice at once.
    if (!_renewal || _renewal->IsDone()) _renewal = RenewAsync();
    auto renewal = *_renewal;
    co_await renewal;
  }
  co_return _token;
}

Task<> Account::RenewAsync() {
  auto user = _user;
  HttpRequest request{.Url = _address + "/token",
                      .Method = "POST",
                      .Headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
                      .Body = "grant_type=refresh_token&refresh_token=" + UrlEscape(_refreshToken),
                      .Timeout = timeout};
  const auto asked = Calendar::SteadyThroughSleep();
  auto answer = co_await request.SendAsync();
  if (_user != user) co_return;
  try {
    auto tokens = ReadAnswer(*answer);
    // This call answers with other names than the rest, so they are translated into those that
    // `SetTokens` reads.
    SetTokens(JsonValue::Members{{"idToken", tokens["id_token"]},
                                 {"refreshToken", tokens["refresh_token"]},
                                 {"expiresIn", tokens["expires_in"]}},
              asked);
    Save();
  } catch (const PlatformError& error) {
    // A guest who is signed out is lost: only the service's own word counts, no status from something in between.
    if (std::ranges::count(signsOfOblivion, error.Code) > 0)
      _keychain->Set(forgottenName,
                     JsonValue::Members{{"id", user->Id}, {"email", user->Email}, {"guest", _guestToken}});
    // Must follow the entry above, as `SignOut` clears `_guestToken`. A disabled user or an
    // expired token ends the sign-in without such an entry; after other errors the user stays
    // signed in and the next call tries again.
    if (std::ranges::count(endsOfUsers, error.Code) > 0) SignOut();
    throw;
  }
}

Task<JsonValue> Account::AskAsync(std::string call, JsonValue question) {
  HttpRequest request{.Url = _address + "/" + call,
                      .Method = "POST",
                      .Headers = {{"Content-Type", "application/json"}},
                      .Body = question.Write(),
                      .Timeout = timeout};
  co_return ReadAnswer(*co_await request.SendAsync());
}

void Account::SetTokens(const JsonValue& answer, Moment asked) {
  if (answer["idToken"].IsNull()) return;  // the old ones stay good
  _token = answer["idToken"].ToString();
  // An answer without a refresh token keeps the present one.
  _refreshToken = answer["refreshToken"].ToString(_refreshToken);
  _made = asked;
  // With "3600" the token ends an hour after it was asked for, and `TokenAsync` replaces it once
  // 3540 seconds have passed.
  _end = _made + std::chrono::seconds(ToSeconds(answer["expiresIn"]));
}

void Account::Save() {
  _keychain->Set(secretName, JsonValue::Members{{"id", _user->Id},
                                                {"email", _user->Email},
                                                {"provider", _user->IsAnonymous() ? "" : _user->Providers.back()},
                                                {"token", _refreshToken},
                                                {"guest", _guestToken},
                                                {"new", _user->IsNew ? 1 : 0}});
}

void Account::Settle() {
  // A second call writes nothing. Saving the cleared mark keeps the user from counting as new
  // after a restart.
  if (!_user || !_user->IsNew) return;
  _user->IsNew = false;
  Save();
}
