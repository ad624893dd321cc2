#pragma once
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "engine/core/Subject.h"

/// The player's account during one visit of the title: who it is, on which server, and the way in.
class TitleAccount : public Object {
public:
  enum class LoginEnd { Entered, TryAgain, Paused };

  /// Whether somebody is still signed in on this device.
  static bool CanRestore();
  /// Makes sure of the sign-in, and reads on which servers the account exists.
  Task<> RestoreAsync();
  /// Notes who has signed in.
  static void AccountSave(const std::string& uid);

  static int32_t ServerCount();
  static bool HasUnseenServer();
  /// From now on saves, database and requests are that server's.
  void SetServer(int32_t server);
  /// Asks only where there are several. Negative where the player has chosen none.
  Task<int32_t> SelectServerAsync();
  Observable<>& OnServerChanged() { return _subjectServerChanged; }

  /// Makes the account on the current server where it has none, logs in and connects what a session needs.
  Task<LoginEnd> LoginAsync();

private:
  Task<> CheckPlatformUid();
  Task<> ReadAccountsAsync();
  /// False where the login doesn't go on: also when the account turned out to exist.
  Task<bool> CreateAccountAsync(std::string uid);
  Task<> ForgetEmptyAccountAsync();
  static void StartSession();

  List<ServerAccount> _accounts = nullptr;  // until they are read
  Subject<> _subjectServerChanged;
};
