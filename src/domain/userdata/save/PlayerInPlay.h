#pragma once
#include <map>

#include "engine/core/Ref.h"

enum class E_RecoveryType : int32_t;
class UserCharacterModel;
class UserDataModel;
class UserRecoveryModel;

/// Who plays, from one login to the next: one account, one hero and one counter of each kind, made when somebody first
/// asks. Use cases hand them out, so that nobody can change or store another state of them than everybody sees.
struct PlayerInPlay {
  Ref<UserDataModel> Account;
  Ref<UserCharacterModel> Hero;
  std::map<E_RecoveryType, Ref<UserRecoveryModel>> Counters;
};
