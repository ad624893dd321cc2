/*
 * Shares one loaded account among readers and drops it at a save, so that the next `Instance`
 * loads anew.
 */
#include "base/device/UserAccount.h"

namespace {
Ref<UserAccount> heldAccount;
}

// Returned by value, so a caller's record outlives the `Refresh` inside its own `Save`.
Ref<UserAccount> UserAccount::Instance() {
  if (!heldAccount) heldAccount = Load();
  return heldAccount;
}

void UserAccount::Refresh() { heldAccount = nullptr; }

bool UserAccount::Save() {
  Refresh();
  return SaveData::Save();
}
