/*
 * Keeps players' accounts in the database under hidden roots: an account by uid, an index from
 * address to uid, and records for sessions and tokens under the digest of each token. Every change
 * first fetches what it reads, checks it in the callback and then writes all its changes in one
 * update; creating, linking, signing in and unlinking end in `Open`, which hands out a new pair of
 * tokens. An account's "Era" ties these together: it grows when a password is replaced, and tokens
 * or sessions of an earlier era are then refused. Password digests are made by a worker, so state
 * has to be looked up again once they arrive.
 */
#include "services/players/Accounts.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>

#include <algorithm>
#include <chrono>
#include <map>

#include "engine/core/Calendar.h"
#include "engine/core/Entropy.h"
#include "engine/data/Ciphers.h"
#include "engine/data/JsonValue.h"
#include "services/http/Homes.h"
#include "services/players/SignedToken.h"

using namespace std::chrono_literals;

namespace {
using Members = JsonValue::Members;

constexpr size_t ShortestPassword = 6, LongestPassword = 1024;
constexpr size_t MostSessions = 20;  // of one player
constexpr const char* TooManyAttempts = "TOO_MANY_ATTEMPTS_TRY_LATER";
constexpr const char* Failure = "INTERNAL_ERROR";

/// A token has so many random bits that a plain digest can't be turned back.
std::string DigestOf(std::string_view token) { return Ciphers::ToHex(Ciphers::HmacSha256(token, "token")); }

// 32 random bytes, written as 64 hex characters.
std::string NewToken() { return Ciphers::ToHex(Ciphers::RandomBytes(32)); }

// Each random byte picks one of the 62 letters by its remainder: 65 % 62 = 3 gives 'D'. The cast
// matters, as a negative `char` would give an index far outside the alphabet.
std::string NewUid() {
  static constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
  std::string uid = Entropy::Bytes(28);
  for (char& c : uid) c = letters[static_cast<unsigned char>(c) % letters.size()];
  return uid;
}

// `std::tolower` is undefined for negative values, so the lambda takes each character as `unsigned
// char`.
std::string Lower(std::string text) {
  std::ranges::transform(text, text.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  return text;
}

/// Addresses hold dots, which keys can't.
DataPath EmailPath(const std::string& email) { return DataPath(".emails") / DataPath(Ciphers::ToHex(Lower(email))); }
DataPath AccountPath(const std::string& uid) { return DataPath(".accounts") / DataPath(uid); }
// Records are filed under the token's digest, so the database never holds a token that could be
// presented as it stands.
DataPath SessionPath(const std::string& token) { return DataPath(".sessions") / DataPath(DigestOf(token)); }
DataPath TokenPath(const std::string& token) { return DataPath(".tokens") / DataPath(DigestOf(token)); }

// A rough check of the form only: one '@' with something on both sides, no space, at most 254
// bytes. "a@b" passes; "@b", "a@" and "a@b@c" don't.
bool IsEmail(std::string_view email) {
  size_t at = email.find('@');
  return at != email.npos && at > 0 && at + 1 < email.size() && email.size() <= 254 && !email.contains(' ') &&
         email.find('@', at + 1) == email.npos;
}
}  // namespace

// A `ProvenAt` of 0, as `Refresh` gives to players with a password, is never fresh, so such a
// session has to sign in again before `WhenProven` lets it change the account.
bool PlayerSession::IsFresh() const { return ProvenAt > Calendar::UnixSeconds() - FreshSeconds; }

Accounts::Accounts(DatabaseHost& database, PlayerShares& shares, DatabaseHost::Post post, std::string_view operatorKey)
    : _database(database), _shares(shares), _operatorKey(operatorKey), _worker(std::move(post)) {}

// Tries the operator's key first, then a signed token, then a token's record. It answers at once
// from what the database has at hand, without a fetch.
std::optional<PlayerSession> Accounts::Find(const std::string& token) const {
  if (token.empty()) return {};
  const std::string digest = DigestOf(token);
  // Comparing digests rather than the keys themselves gives both sides the same length, which
  // `CRYPTO_memcmp` needs, and its time doesn't depend on where they differ.
  if (!_operatorKey.empty() && CRYPTO_memcmp(digest.data(), DigestOf(_operatorKey).data(), digest.size()) == 0) {
    return PlayerSession{.Uid = "operator", .Until = INT64_MAX, .IsOperator = true};
  }
  auto session = SignedToken::Read(token, _secret);
  const bool isSigned = session.has_value();
  if (!isSigned) {
    auto& known = _database[DataPath(".tokens") / DataPath(digest)];
    session = PlayerSession{.Uid = known["Uid"].ToText(),
                            .Until = known["Until"].ToInteger(),
                            .ProvenAt = known["ProvenAt"].ToInteger(),
                            .Era = known["Era"].ToInteger()};
  }
  // A token without a record yields an empty `Uid` and ends here too.
  if (session->Uid.empty() || session->Until <= Calendar::UnixSeconds()) return {};
  // Of an account that plays at other servers too, nothing may be known here.
  auto& account = _database[AccountPath(session->Uid)];
  // Without an account here, a signed token still counts, but a recorded one is over, as its
  // account is gone. With an account, the era decides: a token of era 1 ends once a new password
  // has raised the account to era 2.
  const bool isOver = account.IsEmpty() ? !isSigned : session->Era < account["Era"].ToInteger();
  return isOver ? std::nullopt : session;
}

// Reads tokens signed with the operator's key instead of `_secret`. No account or era is looked
// at, so such a token holds until its time is up.
std::optional<PlayerSession> Accounts::FindVisitor(const std::string& token) const {
  auto session = SignedToken::Read(token, _operatorKey);
  return session && session->Until > Calendar::UnixSeconds() ? session : std::nullopt;
}

// Answers with nothing where there is no account, and also where the fetch brought none. "Created"
// is stored in seconds and handed out in milliseconds: 1700000000 becomes 1700000000000.
void Accounts::LookUp(const std::string& uid, Found found) {
  _database.Fetch({AccountPath(uid)}, [=, this](bool) {
    auto* account = _database.Find(AccountPath(uid));
    if (!account) return found({});
    found(Account{uid, (*account)["Email"].ToText(), (*account)["Created"].ToInteger() * 1000});
  });
}

/// Whoever shares a hosted database with other servers signs tokens, which need no record.
std::string Accounts::NewIdToken(PlayerSession session, std::vector<DataChange>& changes) const {
  // Sets `Until` itself, so callers needn't fill it in. The record, if one is needed, is only
  // added to `changes`; the token doesn't work until the caller has written them.
  session.Until = Calendar::UnixSeconds() + TokenSeconds;
  if (!_secret.empty()) return SignedToken::Make(session, _secret);
  std::string token = NewToken();
  changes.push_back(
      {TokenPath(token),
       JsonValue(Members{
           {"Uid", session.Uid}, {"Until", session.Until}, {"ProvenAt", session.ProvenAt}, {"Era", session.Era}})});
  return token;
}

/// Gives the player new tokens, in one write with what else has changed.
void Accounts::Open(const PlayerSession& session, std::vector<DataChange> changes, Answer answer) {
  // The limit comes before the write: a refusal also drops the changes the caller passed in, so no
  // account is altered without its player getting tokens.
  if (!_tokens.Take(session.Uid)) return answer(TooManyAttempts, {});
  Tokens tokens{session.Uid, NewIdToken(session, changes), NewToken()};
  changes.push_back(
      {SessionPath(tokens.RefreshToken),
       JsonValue(Members{{"Uid", session.Uid}, {"Since", Calendar::UnixSeconds()}, {"Era", session.Era}})});
  _database.Update({}, std::move(changes), [answer = std::move(answer), tokens = std::move(tokens)](bool isSafe) {
    answer(isSafe ? "" : Failure, tokens);
  });
}

void Accounts::CreateGuest(Answer answer) {
  std::string uid = NewUid();
  std::vector<DataChange> changes;
  changes.push_back({AccountPath(uid), JsonValue(Members{{"Created", Calendar::UnixSeconds()}})});
  Open({.Uid = uid, .ProvenAt = Calendar::UnixSeconds()}, std::move(changes), std::move(answer));
}

void Accounts::Create(const std::string& email, const std::string& password, const std::string& peer, Answer answer) {
  SetPassword("", email, password, peer, std::move(answer));
}

void Accounts::Link(const PlayerSession& session, const std::string& email, const std::string& password,
                    const std::string& peer, Answer answer) {
  WhenProven(session, answer, [=, this] { SetPassword(session.Uid, email, password, peer, answer); });
}

// Runs `change` only if the account could be fetched, exists and the session was proven recently.
// `change` can therefore read the account from `_database` straight away.
void Accounts::WhenProven(const PlayerSession& session, const Answer& answer, std::function<void()> change) {
  _database.Fetch({AccountPath(session.Uid)}, [=, this](bool isFetched) {
    if (!isFetched) return answer(Failure, {});
    if (!_database.Find(AccountPath(session.Uid))) return answer("USER_NOT_FOUND", {});
    session.IsFresh() ? change() : answer("CREDENTIAL_TOO_OLD_LOGIN_AGAIN", {});
  });
}

// Gives three results: nothing if a fetch failed, an empty uid if the address is nobody's, else
// the owner's uid. Callers must tell the first two apart, or a failed read would make a taken
// address look free.
void Accounts::FindOwner(const std::string& email, std::function<void(std::optional<std::string> uid)> found) {
  _database.Fetch({EmailPath(email)}, [=, this](bool isFetched) {
    const std::string uid = _database[EmailPath(email)].ToText();
    if (!isFetched) return found({});
    // An address that is nobody's takes as long.
    _database.Fetch({AccountPath(uid.empty() ? "nobody" : uid)}, [=, this](bool isFetchedToo) {
      // The index alone isn't believed: the account has to name the same address, regardless of
      // case, so a stale entry doesn't block it.
      const bool isTheirs = !uid.empty() && Lower(_database[AccountPath(uid)]["Email"].ToText()) == Lower(email);
      found(isFetchedToo ? std::optional(isTheirs ? uid : "") : std::nullopt);
    });
  });
}

// An empty `uid` creates a player; otherwise the address and password are set on that account,
// replacing earlier ones.
void Accounts::SetPassword(const std::string& uid, const std::string& email, const std::string& password,
                           const std::string& peer, Answer answer) {
  if (!IsEmail(email)) return answer("INVALID_EMAIL", {});
  if (password.size() < ShortestPassword || password.size() > LongestPassword) {
    return answer("WEAK_PASSWORD : Password should be at least 6 characters", {});
  }
  // Only looks whether the peer has used up its tries, before the costly digest. A try is taken
  // further down, when an address turns out to belong to somebody else.
  if (_takenEmails.IsUsedUp(peer)) return answer(TooManyAttempts, {});
  const std::string salt = Ciphers::ToHex(Ciphers::RandomBytes(16));
  // The digest comes before the search for the owner, as it takes long: the owner found is then
  // still current when the changes are written.
  Digest(peer, password, salt, [=, this](const std::string& digest) {
    if (digest.empty()) return answer(TooManyAttempts, {});
    FindOwner(email, [=, this](const std::optional<std::string>& owner) {
      if (!owner) return answer(Failure, {});
      if (!owner->empty() && *owner != uid)
        return answer(_takenEmails.Take(peer) ? "EMAIL_EXISTS" : TooManyAttempts, {});
      // The account may have been deleted while the digest was made; writing now would bring it
      // back.
      if (!uid.empty() && !_database.Find(AccountPath(uid))) return answer("USER_NOT_FOUND", {});

      const std::string player = uid.empty() ? NewUid() : uid;
      auto& old = _database[AccountPath(player)];
      // Replacing a password raises the era, say from 2 to 3, which ends the older sessions and
      // tokens. A guest's first password leaves it as it is, so the guest's other devices stay
      // signed in.
      const bool isNewPassword = !old["Password"].IsEmpty();
      const int64_t now = Calendar::UnixSeconds(), era = old["Era"].ToInteger() + isNewPassword;
      std::vector<DataChange> changes;
      if (auto before = old["Email"].ToText(); !before.empty() && Lower(before) != Lower(email))
        changes.push_back({EmailPath(before), {}});
      changes.push_back({EmailPath(email), JsonValue(player)});
      changes.push_back({AccountPath(player), JsonValue(Members{{"Created", old["Created"].ToInteger(now)},
                                                                {"Email", email},
                                                                {"Salt", salt},
                                                                {"Password", digest},
                                                                {"Era", era}})});
      Open({.Uid = player, .ProvenAt = now, .Era = era}, std::move(changes), answer);
      if (isNewPassword) _ended(player);
    });
  });
}

/// The same refusal for an unknown address and a wrong password, after the same time: neither tells who plays here.
/// Whoever wants to register an address does learn that it is taken, but not often.
void Accounts::SignIn(const std::string& email, const std::string& password, const std::string& peer, Answer answer) {
  if (!IsEmail(email) || password.size() > LongestPassword) return answer("INVALID_LOGIN_CREDENTIALS", {});
  // Two limits, one for the address together with the peer and one for the address from
  // everywhere. A try the first refuses doesn't count against the second.
  if (!_attempts.TakeFor(Lower(email), peer) || !_allAttempts.Take(Lower(email))) return answer(TooManyAttempts, {});
  FindOwner(email, [=, this](const std::optional<std::string>& uid) {
    if (!uid) return answer(Failure, {});
    // The digest is made for an unknown address as well, and only then is the sign-in refused.
    Digest(peer, password, _database[AccountPath(*uid)]["Salt"].ToText(), [=, this](const std::string& digest) {
      if (digest.empty()) return answer(TooManyAttempts, {});
      auto& account = _database[AccountPath(*uid)];
      const std::string known = uid->empty() ? "" : account["Password"].ToText();
      // An unknown address or an account without a password leaves `known` empty, and the sizes
      // differ from the digest's 64 characters. Checking them first also keeps the comparison
      // within both strings.
      if (known.size() != digest.size() || CRYPTO_memcmp(known.data(), digest.data(), known.size()) != 0) {
        return answer("INVALID_LOGIN_CREDENTIALS", {});
      }
      _attempts.Forgive(Lower(email), peer);
      Open({.Uid = *uid, .ProvenAt = Calendar::UnixSeconds(), .Era = account["Era"].ToInteger()}, {}, answer);
    });
  });
}

/// The refresh token stays the same, and who asks again soon gets the same answer: so one that was lost costs nobody
/// the session, nor a part of the limit.
void Accounts::Refresh(const std::string& refreshToken, Answer answer) {
  const DataPath place = SessionPath(refreshToken);
  _database.Fetch({place}, [=, this](bool isFetched) {
    const std::string uid = _database[place]["Uid"].ToText();
    if (!isFetched) return answer(Failure, {});
    if (uid.empty()) return answer("INVALID_REFRESH_TOKEN", {});
    _database.Fetch({AccountPath(uid)}, [=, this](bool isFetchedToo) {
      if (!isFetchedToo) return answer(Failure, {});
      auto& account = _database[AccountPath(uid)];
      const int64_t era = _database[place]["Era"].ToInteger();
      // The era has to match exactly, and this is checked before the remembered answer, so a new
      // password ends a session even within that minute.
      if (account.IsEmpty() || era != account["Era"].ToInteger()) return answer("INVALID_REFRESH_TOKEN", {});
      const auto last = _renewals.find(refreshToken);
      if (last != _renewals.end() && last->second.Until > Calendar::SteadyThroughSleep())
        return answer("", last->second.Given);
      if (!_tokens.Take(uid)) return answer(TooManyAttempts, {});
      std::vector<DataChange> changes;
      // A guest has no password to prove himself with again, so each renewal counts as proof. For
      // others it is 0, and changes to the account need a real sign-in.
      const int64_t provenAt = account["Password"].IsEmpty() ? Calendar::UnixSeconds() : 0;
      const Tokens tokens{uid, NewIdToken({.Uid = uid, .ProvenAt = provenAt, .Era = era}, changes), refreshToken};
      const auto give = [=, this](bool isSafe) {
        if (isSafe) _renewals[refreshToken] = {tokens, Calendar::SteadyThroughSleep() + 1min};
        answer(isSafe ? "" : Failure, tokens);
      };
      // A signed token adds no changes, so there is nothing to write and the answer goes out at
      // once. An answer is remembered for a minute only after a write that succeeded.
      changes.empty() ? give(true) : _database.Update({}, std::move(changes), give);
    });
  });
}

void Accounts::Unlink(const PlayerSession& session, Answer answer) {
  WhenProven(session, answer, [=, this] {
    auto& account = _database[AccountPath(session.Uid)];
    std::vector<DataChange> changes;
    if (auto email = account["Email"].ToText(); !email.empty()) changes.push_back({EmailPath(email), {}});
    // Writes the account anew without address, salt and password, which makes the player a guest
    // again. The era is kept, so that sessions of earlier eras don't become valid again.
    changes.push_back({AccountPath(session.Uid), JsonValue(Members{{"Created", account["Created"].ToInteger()},
                                                                   {"Era", account["Era"].ToInteger()}})});
    Open(session, std::move(changes), answer);
  });
}

void Accounts::Delete(const PlayerSession& session, Answer answer) {
  WhenProven(session, answer, [=, this] { Remove(session.Uid, answer); });
}

void Accounts::RemoveGuest(const std::string& uid) {
  _database.Fetch({AccountPath(uid)}, [=, this](bool isFetched) {
    if (!isFetched) return;
    // An account with a password is no guest's and stays; only the player's entry under
    // "reset_user" is cleared.
    if (_database[AccountPath(uid)]["Password"].IsEmpty()) return Remove(uid, [](auto&, auto&) {});
    _database.Set(DataPath("reset_user") / DataPath(uid), {});
  });
}

// The player's shares, address, account and own data go in one update, so no address is left
// pointing at a removed account.
void Accounts::Remove(const std::string& uid, Answer answer) {
  _database.Fetch({AccountPath(uid), DataPath(".players") / DataPath(uid)}, [=, this](bool isFetched) {
    if (!isFetched) return answer(Failure, {});
    std::vector<DataChange> changes = _shares.Removal(uid);
    if (auto email = _database[AccountPath(uid)]["Email"].ToText(); !email.empty())
      changes.push_back({EmailPath(email), {}});
    changes.push_back({AccountPath(uid), {}});
    changes.push_back({DataPath(".players") / DataPath(uid), {}});
    _database.Update({}, std::move(changes), [=](bool isSafe) { answer(isSafe ? "" : Failure, {uid, "", ""}); });
    _ended(uid);
  });
}

void Accounts::RemoveExpired() {
  std::erase_if(_renewals, [](auto& renewal) { return renewal.second.Until <= Calendar::SteadyThroughSleep(); });
  std::vector<DataChange> changes;
  // Changes are only gathered during the loops and written at the end, so the children aren't
  // altered while they are walked.
  for (auto& [digest, token] : _database[".tokens"].Children()) {
    if (token["Until"].ToInteger() <= Calendar::UnixSeconds()) changes.push_back({DataPath(".tokens") / digest, {}});
  }
  // Sessions have no end, but nobody has so many devices.
  std::map<std::string, std::vector<std::pair<int64_t, std::string>>> sessions;
  for (auto& [digest, session] : _database[".sessions"].Children()) {
    const std::string uid = session["Uid"].ToText();
    auto& account = _database[AccountPath(uid)];
    if (account.IsEmpty() || account["Era"].ToInteger() != session["Era"].ToInteger()) {
      changes.push_back({DataPath(".sessions") / digest, {}});
    } else {
      sessions[uid].emplace_back(session["Since"].ToInteger(), digest);
    }
  }
  for (auto& [uid, ofPlayer] : sessions) {
    // Newest first, by "Since". Of 23 sessions, those at index 20 to 22, the three oldest, are
    // dropped.
    std::ranges::sort(ofPlayer, std::greater());
    for (size_t i = MostSessions; i < ofPlayer.size(); ++i)
      changes.push_back({DataPath(".sessions") / DataPath(ofPlayer[i].second), {}});
  }
  if (!changes.empty()) _database.Update({}, std::move(changes));
}

/// On the thread for slow work, as a digest takes as long as thousands of requests. Empty where too many are in line.
void Accounts::Digest(const std::string& peer, std::string password, std::string salt, Digested digested) {
  // Runs on the worker and returns a second function that carries the result to `digested`, as the
  // callbacks use `_database` and mustn't run on the worker's thread. `digested` is copied,
  // because it is still needed below if the worker refuses the job.
  auto work = [password = std::move(password), salt = std::move(salt), digested] {
    std::string digest(32, '\0');
    // scrypt with N = 16384, r = 8 and p = 1 needs about 128 * 8 * 16384 bytes, 16 MiB, well under
    // the limit of 64 MiB. These numbers aren't stored with the account, so changing them would
    // make every stored password fail. If scrypt itself fails, the digest is empty as well.
    bool works = EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
                                salt.size(), 1 << 14, 8, 1, 64 << 20, reinterpret_cast<unsigned char*>(digest.data()),
                                digest.size()) == 1;
    return [digested, digest = works ? Ciphers::ToHex(digest) : ""] { digested(digest); };
  };
  if (!_worker.Add(Homes::HomeOf(peer), std::move(work))) digested("");
}
