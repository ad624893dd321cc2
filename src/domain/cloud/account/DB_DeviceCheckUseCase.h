#pragma once
#include "engine/core/Fields.h"
#include "platform/database/DatabaseReference.h"

class SDKFirebaseDatabase;

/// The mark of the account's latest login, which all its devices watch.
class DB_DeviceCheckUseCase : public Object {
public:
  static constexpr const char* Collection = "device";
  static constexpr std::string_view Characters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";

  struct Entity : Record {
    std::string Device, Session;
    int64_t Ts = 0;
    std::string Before;  ///< The session on another device that this login has ended.
    FIELDS(Device, Session, Ts, Before)
  };

  DB_DeviceCheckUseCase();

  /// Null where there is none or it can't be read.
  Task<Ref<Entity>> GetStatusAsync();
  /// Tells the device watcher the token of this login. Where the server has given none, makes one and marks the login.
  Task<> Stamp(std::string token);
  /// For a server that was restored from a copy: puts the mark of this login back in the place of that earlier one.
  Task<> RenewAsync(std::string earlierSession);
  static std::string Generate(int32_t length);

private:
  static Ref<Entity> MarkOf(const std::string& session);

  Ref<SDKFirebaseDatabase> _db;
  DatabaseReference _root;
};
