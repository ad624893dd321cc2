#pragma once
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "services/Worker.h"
#include "services/data/DatabaseHost.h"
#include "services/players/PlayerShares.h"

/// Who sends a request.
struct PlayerSession {
  std::string Uid;          ///< Empty for somebody who isn't signed in.
  int64_t Until = 0;        ///< Unix seconds.
  bool IsOperator = false;  ///< May do anything.
};

/// Players' accounts: guests, and those with an e-mail address and a password, who can sign in from another device.
/// Passwords are kept as salted digests that are slow to make, tokens as digests too: whoever gets hold of the file can
/// sign in as nobody.
class Accounts {
public:
  struct Tokens {
    std::string Uid, IdToken, RefreshToken;
  };
  struct Account {
    std::string Uid, Email;
    int64_t CreatedMs = 0;
  };
  static constexpr int64_t TokenSeconds = 3600;
  /// Why something is refused, in the words that clients of hosted sign-in services know.
  using Refusal = std::string;
  using Answer = std::function<void(const Refusal&, const Tokens&)>;

  /// `operatorKey` is a token that may do anything; empty where nobody may.
  Accounts(DatabaseHost& database, PlayerShares& shares, DatabaseHost::Post post, std::string_view operatorKey);

  /// Nothing where the token is unknown or out of date.
  std::optional<PlayerSession> Find(const std::string& token) const;
  std::optional<Account> Find(const PlayerSession& session) const;

  /// A player of another server, whose hosted database this one is: it has signed their token with the operator's key.
  std::optional<PlayerSession> FindVisitor(const std::string& token) const;
  /// From now on tokens are good at the hosted database that has this secret, too.
  void SignWith(std::string secret) { _secret = std::move(secret); }

  void CreateGuest(Answer answer);
  void Create(const std::string& email, const std::string& password, Answer answer);
  void SignIn(const std::string& email, const std::string& password, const std::string& peer, Answer answer);
  void Refresh(const std::string& refreshToken, Answer answer);

  /// Gives an account, a guest's above all, an address and a password. The player stays the same. A new password ends
  /// all older sessions.
  void Link(const std::string& uid, const std::string& email, const std::string& password, Answer answer);
  /// Makes a guest of the account again.
  void Unlink(const std::string& uid, Answer answer);
  /// The account, its sessions and all that the player has saved.
  void Delete(const std::string& uid, Answer answer);

  void RemoveExpired();

private:
  using Digested = std::function<void(const std::string& digest)>;

  void Digest(std::string password, std::string salt, Digested digested);
  std::string NewIdToken(const std::string& uid) const;
  void Open(const std::string& uid, std::vector<DataChange> changes, Answer answer);
  void SetPassword(const std::string& uid, const std::string& email, const std::string& password, Answer answer);
  void EndSessions(const std::string& uid, std::vector<DataChange>& changes) const;

  DatabaseHost& _database;
  PlayerShares& _shares;
  std::string _operatorKey, _secret;
  // At the password of an e-mail address, counted before they are tried: one client's, which lock out nobody else, and
  // those of all.
  RateLimit _attempts{10, 60}, _allAttempts{100, 60};
  RateLimit _tokens{60, 3600};  // new ones for a player: each is kept for an hour
  Worker _worker;
};
