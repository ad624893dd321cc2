#pragma once
#include "engine/core/Fields.h"
#include "platform/database/DatabaseReference.h"

class SDKFirebaseDatabase;
struct RepositoryStoreLocal;

/// A game server on which the account has a character.
struct ServerAccount {
  int32_t Server = 0;
  std::string Nick;
};

/// Tells the operators that a platform account has led to another cloud user than before.
struct DifferentLinkUser : Record {
  std::string OldUserId;
  int32_t Complete = 0;  ///< Theirs to change.
  FIELDS(OldUserId, Complete)
};

/// The player's save in the cloud, on the server that is chosen when the object is made.
///
/// Saves answer whether they are written. One without an account record, or with that of another server, never is; nor
/// is one from a device whose login another has replaced. What a failed write has left out stays marked as changed.
class DB_UserDataUseCase : public Object {
public:
  static constexpr const char *Collection = "userinfo", *CollectionBackup = "userinfo_manual";

  DB_UserDataUseCase();

  /// Saves on the device, then all of it in the cloud; whether both have it.
  Task<bool> SaveAsync(bool isShowConnect);
  /// Saves on the device, then the changed stores in the cloud.
  Task<bool> SaveNeedUpdates(bool isShowConnect);
  /// The same for what the player has just got, who doesn't wait for it on a dead line.
  Task<bool> SaveGains();
  /// Makes this the state from which whichever device comes next goes on; whether the cloud has it.
  Task<bool> PassOnAsync(Ref<RepositoryStoreLocal> save);
  /// Tells the cloud what is saved on the device, unnoticed. Over a slow line that goes on behind the player's back.
  Task<> SendSavedAsync();
  /// The save as the device holds it; each device has one such backup.
  Task<bool> SaveBackupAsync(bool isShowConnect);

  /// Leaves the newest state to the device whose login has ended this one's. It counts for that login only.
  /// True where the database has it.
  Task<bool> HandOverAsync();
  /// What the device that this login has replaced hands over; null where nothing comes within some seconds. Throws
  /// where it is the line that keeps it back.
  Task<Ref<RepositoryStoreLocal>> ReceiveAsync();

  /// Null only where the cloud has no save: a failed read throws.
  Task<Ref<RepositoryStoreLocal>> GetAsync();
  /// Throws where the read fails.
  Task<List<ServerAccount>> GetServerAccounts();

  /// Asks the operators to remove the account; false where the wish isn't written.
  Task<bool> DataResetAsync();
  Task<> DifferentLinkUserAsync(std::string oldUser);

private:
  Ref<RepositoryStoreLocal> SaveLocally() const;
  DatabaseReference Handover() const;

  Ref<SDKFirebaseDatabase> _db;
  int32_t _server;
  DatabaseReference _root, _root_backup;
};
