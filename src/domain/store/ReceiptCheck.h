#pragma once
#include <string>

#include "engine/core/Task.h"

/// Has the game server judge a receipt.
struct ReceiptCheck {
  enum class Verdict {
    Accepted,        ///< Also where the server has it from this player already.
    GivenElsewhere,  ///< On another game server: all that is left is to close it at the store.
    NotOurs,         ///< Another player has paid, or the goods belong to another game server.
    Refused,
    Unanswered
  };

  /// The player and the logs have heard of a refusal when it ends.
  static Task<Verdict> SendAsync(std::string productId, std::string transactionId);
  /// Sends the player's log to the cloud after a purchase that failed, where the settings ask for it.
  static void UploadLog();
};
