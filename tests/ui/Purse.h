/*
 * Reads and changes the running player's holdings through the game's own use case and user model,
 * and keeps no state itself.
 */
#pragma once
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"

/// What the player of the running session holds.
struct Purse {
  static int64_t Held(int32_t itemId) { return New<UserItemUseCase>()->GetModel(itemId)->Count(); }
  /// Adds to it.
  static void Give(int32_t itemId, int64_t count) { New<UserItemUseCase>()->Add(itemId, count); }
  // Adds the difference: with 30 held and 10 wanted, it gives -20.
  static void SetHeld(int32_t itemId, int64_t count) { Give(itemId, count - Held(itemId)); }
  static void SetGems(int32_t count) {
    const auto user = PlaySession::CurrentUser();
    user->RemoveGem(user->Gem());
    user->AddGem(count, false);
  }
};
