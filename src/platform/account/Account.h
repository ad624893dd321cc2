#pragma once
#include <chrono>
#include <optional>

#include "engine/core/Subject.h"
#include "engine/data/JsonValue.h"
#include "platform/account/CloudUser.h"
#include "platform/account/Credential.h"

class Keychain;

/// The player's sign-in to the cloud, as a guest or by an account that they have elsewhere. It outlives the app. What
/// the service refuses, and a service that doesn't answer, is thrown as a `PlatformError`; the sign-in is then as
/// before.
class Account : public Object {
public:
  Account(std::string address, Ref<Keychain> keychain);

  /// Null where nobody is signed in.
  const Ref<CloudUser>& CurrentUser() const { return _user; }
  /// Somebody has signed in or out.
  Observable<>& OnUserChange() { return _subjectUserChange; }
  /// The service doesn't take the account with which somebody wanted to sign in: its address or secret is wrong.
  Observable<>& OnWrongCredential() { return _subjectWrongCredential; }

  Task<Ref<CloudUser>> SignInGuestAsync();
  /// As the user to whom the account is linked; as a new one where there is none.
  Task<Ref<CloudUser>> SignInAsync(Credential account);
  void SignOut();
  /// The user is no more, and nobody is signed in. What they have in the database stays.
  Task<> DeleteAsync();
  /// The player has given it a name: it is no new one any more.
  void Settle();

  /// From now on the account leads to the current user as well, who keeps the id.
  Task<> LinkAsync(Credential account);
  Task<> UnlinkAsync(std::string provider);
  /// Learns what another device has changed.
  Task<> ReloadAsync();

  /// What proves to other services who asks; empty where nobody is signed in. One that a service has refused is
  /// replaced.
  Task<std::string> TokenAsync(std::string refused = "");
  /// Whoever asks next gets a new one.
  void DropToken() { _token.clear(); }

private:
  using Moment = std::chrono::steady_clock::time_point;

  Task<Ref<CloudUser>> EnterAsync(std::string call, JsonValue question, std::optional<Credential> account);
  Task<bool> LinkAgainAsync(Credential account);
  Task<JsonValue> AskAsync(std::string call, JsonValue question);
  Task<> RenewAsync();
  /// They age from when they were asked for: the device may have slept for hours before it read the answer.
  void SetTokens(const JsonValue& answer, Moment asked);
  void Save();

  std::string _address;
  Ref<Keychain> _keychain;
  Ref<CloudUser> _user;
  std::string _token, _refreshToken;
  std::string _guestToken;  // the refresh token from before the link
  Moment _made, _end;       // of the token
  std::optional<Task<>> _renewal;
  Subject<> _subjectUserChange, _subjectWrongCredential;
};
