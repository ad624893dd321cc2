#pragma once
#include "domain/cloud/api/UserApi.h"

enum class E_Localize : int32_t;

/// Logs in at the game server, decides which save counts, and loads it into the stores.
class LoginUseCase : public Object {
public:
  using Answer = Api::User::Login::Response;

  /// Null where the account has no save anywhere. With an answer that pauses logins nothing is loaded.
  Task<Ref<Answer>> LoginAsync();
  /// For a name that has been forbidden.
  Task<> ChangeNickByBadWords();
  /// Of players who have played without a line, and then looked into the game elsewhere: true where they want to go on
  /// from here. The two saves went on apart at this `PlayTime`.
  static Task<bool> AskForSaveOfThisDeviceAsync(Ref<RepositoryStoreLocal> here, Ref<RepositoryStoreLocal> there,
                                                int32_t parting);

private:
  /// Afterwards the device's save is the one that counts. False where there is none.
  Task<bool> ChooseSaveAsync(Ref<Answer> answer);
  /// Asks until the server takes a name, which costs nothing, and writes that into the device's save.
  Task<> ChooseNickAsync(E_Localize whyNotCurrent);
};

/// Makes the player's account on the current server, and keeps the save that it begins with. A server that was restored
/// from an old copy has forgotten who joined since: they go on with the save that their device has.
class UserCreateUseCase : public Object {
public:
  /// Null where this player has none here.
  static Ref<RepositoryStoreLocal> KeptSave();
  /// False where the name can't be had, of which the player hasn't been told yet.
  Task<bool> ConnectAsync(std::string nick);
};

/// A login and a frame's pause.
class UpdateUseCase : public Object {
public:
  Task<Ref<LoginUseCase::Answer>> UpdateAsync();
};
