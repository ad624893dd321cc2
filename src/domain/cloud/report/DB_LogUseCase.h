#pragma once
#include "engine/core/Map.h"
#include "platform/database/DatabaseReference.h"

class SDKFirebaseDatabase;
struct RepositoryLogStore;

/// The log of what the player has done, in the cloud: one batch for each upload, by device.
class DB_LogUseCase : public Object {
public:
  static constexpr const char* Collection = "log_db";

  DB_LogUseCase();

  /// Uploads what has gathered, and answers whether it did. Without force only now and then, more often for players who
  /// are watched. What can't be written waits for the next time.
  Task<bool> SaveAsync(bool isShowConnect, bool isForceSave);
  /// The batches of all devices, by their keys. Throws where the read fails.
  Task<Map<std::string, Ref<RepositoryLogStore>>> GetAsync(std::string uid);
  Task<> RemoveAsync(std::string uid);

private:
  Ref<SDKFirebaseDatabase> _db;
  DatabaseReference _root;
};
