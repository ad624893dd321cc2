#pragma once
#include "framework/save/SaveData.h"

struct ChatBlockUserEntity : Record {
  std::string Nick;
  std::string Uid;  ///< As chat lines carry it.
  FIELDS(Nick, Uid)
};

/// The players whose chat lines this device doesn't show. Every change is saved at once.
struct CommonLocalCacheSaveData : SaveData<CommonLocalCacheSaveData> {
  List<Ref<ChatBlockUserEntity>> ChatBlockUsers;
  FIELDS(ChatBlockUsers)
  TYPE(Brisolt.UserData.User.CommonLocalCacheSaveData)

  /// Loaded at first use and kept.
  static Ref<CommonLocalCacheSaveData> Instance();
  /// Reads the device's record anew.
  static void Refresh() { _inst = Load(); }

  bool IsBlockUser(const std::string& uid) const;
  void AddBlockUser(std::string uid, std::string nick);
  void RemoveBlockUser(std::string uid);

private:
  static inline Ref<CommonLocalCacheSaveData> _inst;
};
