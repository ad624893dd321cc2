#pragma once
#include <optional>
#include <string>

#include "services/players/Accounts.h"

/// A session that a database on another machine can check by itself: a JSON Web Token, signed with that database's
/// secret (HS256), in the form from which hosted ones take "auth.uid" for their rules.
namespace SignedToken {
std::string Make(const PlayerSession& session, std::string_view secret);
/// Nothing where it isn't signed with this secret, or there is none. Its time may be over.
std::optional<PlayerSession> Read(std::string_view token, std::string_view secret);
}  // namespace SignedToken
