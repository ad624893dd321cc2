#pragma once
#include "platform/database/DatabaseReference.h"

class SDKFirebaseDatabase;

/// Since when the player has been away and not been paid for it, in Unix milliseconds of the server's clock.
class DB_OfflineUseCase : public Object {
public:
  static constexpr const char* Collection = "offline";

  DB_OfflineUseCase();

  Task<> Stamp(int64_t time);
  Task<> Clear();
  /// 0 where there is none or it can't be read.
  Task<int64_t> GetOffTime();
  Task<int64_t> GetOffTime(std::string uid);

private:
  Task<> WriteAsync(int64_t time);

  Ref<SDKFirebaseDatabase> _db;
  DatabaseReference _root;
};
