#pragma once
#include <string>

#include "engine/core/Task.h"

/// Gives the player another name. The game server has it before the save does, so the device remembers the attempt in
/// between: the server gives the same player the same name again.
class NickChangeUseCase : public Object {
public:
  /// Whether the server gives the name, which will cost so many gems. `CompletedException` where it doesn't answer.
  /// Whoever then keeps it in the save drops the `OpenClaim::Nick` along with that.
  Task<bool> AskAsync(std::string current, std::string wanted, int32_t price);
  /// For whoever no longer waits for that answer. The server may have given the name all the same: as soon as it can
  /// be reached, or at the next start, it is asked for the present one.
  void GiveUp(const std::string& current);
  /// For whoever plays on while the server is set back to a backup: it has forgotten the name that they have paid for.
  void Keep(const std::string& current);
  /// Pays and saves what the server has given. False where the gems are short, which the player has been told.
  Task<bool> TakeAsync(std::string nick, int32_t price);
  /// Ends an attempt that a kill has broken off.
  Task<> FinishAsync();
};
