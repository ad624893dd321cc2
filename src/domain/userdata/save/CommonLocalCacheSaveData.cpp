/*
 * Looks up, adds and removes blocked chat players in one shared record. The uid alone decides, so
 * a changed nick makes no difference.
 */
#include "domain/userdata/save/CommonLocalCacheSaveData.h"

Ref<CommonLocalCacheSaveData> CommonLocalCacheSaveData::Instance() {
  if (!_inst) Refresh();
  return _inst;
}

bool CommonLocalCacheSaveData::IsBlockUser(const std::string& uid) const {
  return std::ranges::any_of(ChatBlockUsers, [&](auto& user) { return user->Uid == uid; });
}

void CommonLocalCacheSaveData::AddBlockUser(std::string uid, std::string nick) {
  if (IsBlockUser(uid)) return;  // the earlier lines stay, and can be tapped again
  auto user = New<ChatBlockUserEntity>();
  user->Nick = std::move(nick);
  user->Uid = std::move(uid);
  ChatBlockUsers.Add(user);
  Save();
}

void CommonLocalCacheSaveData::RemoveBlockUser(std::string uid) {
  ChatBlockUsers.RemoveIf([&](auto& user) { return user->Uid == uid; });
  // Saves also where nobody on the list had this uid.
  Save();
}
