#pragma once
#include "framework/save/SaveData.h"

/// Which account this device plays, and on which server. The setters don't save.
struct UserAccount : SaveData<UserAccount> {
  std::string UserOpenId;    ///< The id that the player sees.
  std::string Uid;           ///< Of the cloud's sign-in.
  std::string Device;        ///< Of this installation.
  int32_t Server = 0;        ///< 0 before a choice.
  int64_t LCount = 0;        ///< Logins that the server has counted.
  std::string FormerOpenId;  ///< On saves from before the server was restored from a copy that didn't know the player.
  FIELDS(UserOpenId, Uid, Device, Server, LCount, FormerOpenId)
  TYPE(Brisolt.Core.UserAccount)

  /// A copy that is kept for many reads, until the next save. `Refresh` drops it where the record has gone.
  static Ref<UserAccount> Instance();
  static void Refresh();
  bool Save();

  void SetUid(std::string uid) { Uid = std::move(uid); }
  void SetDevice(std::string device) { Device = std::move(device); }
  void SetOpenId(std::string openId) { UserOpenId = std::move(openId); }
  void SetLoginCount(int64_t count) { LCount = count; }
};
