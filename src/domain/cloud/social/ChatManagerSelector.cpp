/*
 * Keeps the picked channel as an index in the device's save store and checks it against the
 * current list on each read.
 */
#include "domain/cloud/social/ChatManagerSelector.h"

#include "framework/save/SaveDataManager.h"

namespace {
constexpr const char* chatSelectorKey = "ChatSelector";
}

int32_t ChatManagerSelector::CurrentIndex() const {
  int32_t index = SaveDataManager::Store().GetInt(chatSelectorKey);
  return index >= 0 && index < _chats.Count() ? index : 0;
}

void ChatManagerSelector::Change(int32_t index) { SaveDataManager::Store().SetInt(chatSelectorKey, index); }
