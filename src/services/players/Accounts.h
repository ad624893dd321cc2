#pragma once
#include <chrono>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "services/RateLimit.h"
#include "services/Worker.h"
#include "services/data/DatabaseHost.h"
#include "services/players/PlayerShares.h"

/// Who sends a request.
struct PlayerSession {
  std::string Uid;          ///< Empty for somebody who isn't signed in.
  int64_t Until = 0;        ///< Unix seconds.
  int64_t ProvenAt = 0;     ///< When this session was opened by the account's password, or by a guest's device; or 0.
  int64_t Era = 0;          ///< Counts the passwords of the account: each new one ends all sessions of the last.
  bool IsOperator = false;  ///< May do anything.

  static constexpr int64_t FreshSeconds = 300;
  /// Whether it may change the account, see `Accounts`.
  bool IsFresh() const;
};

/// Players' accounts: guests, and those with an e-mail address and a password, who can sign in from another device.
/// Passwords are kept as salted digests that are slow to make, tokens as digests too: whoever gets hold of the file can
/// sign in as nobody.
///
/// A session alone, which somebody may have found in a log, doesn't take an account: to change or remove its address
/// and password, or the account itself, the session has to come fresh from the password. A guest has none, so there it
/// has to come fresh from the device's refresh token.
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
  /// A player of another server, whose hosted database this one is: it has signed their token with the operator's key.
  std::optional<PlayerSession> FindVisitor(const std::string& token) const;
  /// From now on tokens are good at the hosted database that has this secret, too, and at all servers that use it.
  void SignWith(std::string secret) {
    _secret = std::move(secret);
    _renewals.clear();
  }
  /// Called when all sessions of a player have ended before their time.
  void OnSessionsEnd(std::function<void(const std::string& uid)> ended) { _ended = std::move(ended); }

  using Found = std::function<void(const std::optional<Account>&)>;
  void LookUp(const std::string& uid, Found found);

  // `peer` is the client's address, by which attempts are counted.
  void CreateGuest(Answer answer);
  void Create(const std::string& email, const std::string& password, const std::string& peer, Answer answer);
  void SignIn(const std::string& email, const std::string& password, const std::string& peer, Answer answer);
  void Refresh(const std::string& refreshToken, Answer answer);

  /// Gives an account, a guest's above all, an address and a password. The player stays the same. A new password ends
  /// all older sessions.
  void Link(const PlayerSession& session, const std::string& email, const std::string& password,
            const std::string& peer, Answer answer);
  /// Makes a guest of the account again.
  void Unlink(const PlayerSession& session, Answer answer);
  /// The account, its sessions and all that the player has saved.
  void Delete(const PlayerSession& session, Answer answer);
  /// The same for a guest who has given up the account. One with a password goes by `Delete` only.
  void RemoveGuest(const std::string& uid);

  void RemoveExpired();

private:
  struct Renewal {
    Tokens Given;
    std::chrono::steady_clock::time_point Until;
  };
  using Digested = std::function<void(const std::string& digest)>;

  void Digest(const std::string& peer, std::string password, std::string salt, Digested digested);
  /// Calls with the player who has this address, empty for nobody; nothing where the database doesn't answer.
  void FindOwner(const std::string& email, std::function<void(std::optional<std::string> uid)> found);
  /// Goes on with a change of the account where the session may make it, and else refuses.
  void WhenProven(const PlayerSession& session, const Answer& answer, std::function<void()> change);
  std::string NewIdToken(PlayerSession session, std::vector<DataChange>& changes) const;
  void Open(const PlayerSession& session, std::vector<DataChange> changes, Answer answer);
  void Remove(const std::string& uid, Answer answer);
  void SetPassword(const std::string& uid, const std::string& email, const std::string& password,
                   const std::string& peer, Answer answer);

  DatabaseHost& _database;
  PlayerShares& _shares;
  std::string _operatorKey, _secret;
  std::function<void(const std::string& uid)> _ended = [](const std::string&) {};
  // At the password of an e-mail address, counted before they are tried: one client's, which lock out nobody else, and
  // those of all.
  PeerLimit _attempts{10, 60};
  RateLimit _allAttempts{100, 60};
  PeerLimit _takenEmails{10, 24 * 3600};               // whoever asks for more wants to know who plays here
  RateLimit _tokens{100, 3600};                        // new ones for a player: each is kept for an hour
  std::unordered_map<std::string, Renewal> _renewals;  // by refresh token
  Worker _worker;
};
