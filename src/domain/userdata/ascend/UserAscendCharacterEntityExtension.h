#pragma once
#include "engine/core/Ref.h"

struct UserAscendCharacterEntity;
class UserAscendCharacterModel;
class UserCharacterModel;
class UserDataModel;

/// The snapshots that other players download for the league and for raids. Unlike those of an ascension they carry
/// the account's laboratory and hero-point growth too.
struct UserAscendCharacterEntityExtension {
  /// Of the hero in play; its `Uid` is 0.
  static Ref<UserAscendCharacterEntity> Create(const Ref<UserCharacterModel>& characterModel,
                                               const Ref<UserDataModel>& userModel);
  /// Of an ascended hero; its `Uid` is 1.
  static Ref<UserAscendCharacterEntity> Create(const Ref<UserAscendCharacterModel>& ascendCharacter,
                                               const Ref<UserDataModel>& userModel);
};
