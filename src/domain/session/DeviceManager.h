#pragma once
#include "platform/database/DatabaseReference.h"

class SDKFirebaseDatabase;

/// An account is played on one device at a time. This sends the player to the title when it logs in elsewhere, and
/// hands their newest state over to that device; or when an operator asks for it, whose repair would then be undone by
/// any save.
class DeviceManager : public Object {
public:
  DeviceManager();

  /// At each login; it is switched off then.
  void Initialize(Ref<SDKFirebaseDatabase> db);
  void Start() { On(); }
  void On();
  void Off() { _listeners.clear(); }
  void ReleaseEvent();

  /// Between two logins, and after one that has passed the account on to another device: who grants something now gives
  /// it to a state that nobody goes on from.
  bool HasEnded() const { return _login == Login::Ended || _login == Login::HandedOver; }
  /// The other device has the state of this one. What changes here until the title is no play of the player's, and a
  /// save of it would make them choose between the two.
  bool HasHandedOver() const { return _login == Login::HandedOver; }

  /// At each pause, and when the player leaves for the title: another device may come next, and gets what this one has
  /// saved. Nothing once a later login or an operator has ended this one.
  void SendSave() const;

  const std::string& SessionToken() const { return _sessionToken; }
  void SetSessionToken(std::string token) { _sessionToken = std::move(token); }
  /// Those under which the player's present state was played, this one too, each with the `PlayTime` at which it began.
  /// Empty where logins aren't told apart.
  const List<std::string>& Logins() const { return _logins; }
  /// At a login, with those of the save that is gone on from.
  void GoOnFrom(List<std::string> logins, int32_t playTime = 0);
  /// What a cloud save brings along, so that the server can refuse it after a later login. Empty where the settings let
  /// several logins play on.
  std::string SessionProof() const;

  Task<> MoveTitleByAnotherLogin(std::string device, bool isSaveLog);
  Task<> MoveTitleByAdmin(int32_t status, bool isSaveLog);

private:
  void HearLogin(const DatabaseSnapshot& child);
  bool IsEarlierLogin(const std::string& session) const;
  Task<> RenewAsync(std::string earlierSession);
  Task<> GiveWayAsync(std::string device, bool isLatest);
  void HearStatus(const DatabaseSnapshot& child);
  void HearNick(const std::string& nick) const;

  Ref<SDKFirebaseDatabase> _db;
  std::optional<DatabaseReference> _root, _accountRoot;
  std::vector<Ref<DatabaseListener>> _listeners;
  std::string _sessionToken;
  List<std::string> _logins;
  enum class Login { None, InForce, Ended, HandedOver } _login = Login::None;
};
