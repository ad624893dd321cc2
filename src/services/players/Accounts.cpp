#include "services/players/Accounts.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>

#include <algorithm>
#include <map>

#include "engine/core/Calendar.h"
#include "engine/core/Entropy.h"
#include "engine/data/Ciphers.h"
#include "engine/data/JsonValue.h"
#include "services/players/SignedToken.h"

namespace {
using Members = JsonValue::Members;

constexpr size_t MostWork = 100;  // passwords in line; each takes some 50 ms
constexpr size_t ShortestPassword = 6, LongestPassword = 1024;
constexpr size_t MostSessions = 20;  // of one player

/// A token has so many random bits that a plain digest can't be turned back.
std::string DigestOf(std::string_view token) { return Ciphers::ToHex(Ciphers::HmacSha256(token, "token")); }

std::string NewToken() { return Ciphers::ToHex(Ciphers::RandomBytes(32)); }

std::string NewUid() {
  static constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789";
  std::string uid = Entropy::Bytes(28);
  for (char& c : uid) c = letters[static_cast<unsigned char>(c) % letters.size()];
  return uid;
}

std::string Lower(std::string text) {
  std::ranges::transform(text, text.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  return text;
}

/// Addresses hold dots, which keys can't.
DataPath EmailPath(const std::string& email) { return DataPath(".emails") / DataPath(Ciphers::ToHex(Lower(email))); }
DataPath AccountPath(const std::string& uid) { return DataPath(".accounts") / DataPath(uid); }

bool IsEmail(std::string_view email) {
  size_t at = email.find('@');
  return at != email.npos && at > 0 && at + 1 < email.size() && email.size() <= 254 && !email.contains(' ') &&
         email.find('@', at + 1) == email.npos;
}
}  // namespace

Accounts::Accounts(DatabaseHost& database, PlayerShares& shares, DatabaseHost::Post post, std::string_view operatorKey)
    : _database(database), _shares(shares), _operatorKey(operatorKey), _worker(std::move(post), MostWork) {
  RemoveExpired();
}

std::optional<PlayerSession> Accounts::Find(const std::string& token) const {
  if (token.empty()) return {};
  std::string digest = DigestOf(token);
  if (!_operatorKey.empty() && CRYPTO_memcmp(digest.data(), DigestOf(_operatorKey).data(), digest.size()) == 0) {
    return PlayerSession{.Uid = "operator", .Until = INT64_MAX, .IsOperator = true};
  }
  auto& known = _database[DataPath(".tokens") / DataPath(digest)];
  PlayerSession session{.Uid = known["Uid"].ToText(), .Until = known["Until"].ToInteger()};
  return session.Uid.empty() || session.Until <= Calendar::UnixSeconds() ? std::nullopt : std::optional(session);
}

std::optional<Accounts::Account> Accounts::Find(const PlayerSession& session) const {
  auto* account = _database.Find(AccountPath(session.Uid));
  if (!account) return {};
  return Account{session.Uid, (*account)["Email"].ToText(), (*account)["Created"].ToInteger() * 1000};
}

std::optional<PlayerSession> Accounts::FindVisitor(const std::string& token) const {
  auto session = SignedToken::Read(token, _operatorKey);
  return session && session->Until > Calendar::UnixSeconds() ? session : std::nullopt;
}

std::string Accounts::NewIdToken(const std::string& uid) const {
  return _secret.empty() ? NewToken()
                         : SignedToken::Make({.Uid = uid, .Until = Calendar::UnixSeconds() + TokenSeconds}, _secret);
}

/// Gives the player new tokens, in one write with what else has changed.
void Accounts::Open(const std::string& uid, std::vector<DataChange> changes, Answer answer) {
  if (!_tokens.Take(uid)) return answer("TOO_MANY_ATTEMPTS_TRY_LATER", {});
  Tokens tokens{uid, NewIdToken(uid), NewToken()};
  changes.push_back({DataPath(".tokens") / DataPath(DigestOf(tokens.IdToken)),
                     JsonValue(Members{{"Uid", uid}, {"Until", Calendar::UnixSeconds() + TokenSeconds}})});
  changes.push_back({DataPath(".sessions") / DataPath(DigestOf(tokens.RefreshToken)),
                     JsonValue(Members{{"Uid", uid}, {"Since", Calendar::UnixSeconds()}})});
  _database.Update({}, std::move(changes), [answer = std::move(answer), tokens = std::move(tokens)](bool isSafe) {
    answer(isSafe ? "" : "INTERNAL_ERROR", tokens);
  });
}

void Accounts::CreateGuest(Answer answer) {
  std::string uid = NewUid();
  std::vector<DataChange> changes;
  changes.push_back({AccountPath(uid), JsonValue(Members{{"Created", Calendar::UnixSeconds()}})});
  Open(uid, std::move(changes), std::move(answer));
}

void Accounts::Create(const std::string& email, const std::string& password, Answer answer) {
  SetPassword("", email, password, std::move(answer));
}

void Accounts::Link(const std::string& uid, const std::string& email, const std::string& password, Answer answer) {
  SetPassword(uid, email, password, std::move(answer));
}

void Accounts::SetPassword(const std::string& uid, const std::string& email, const std::string& password,
                           Answer answer) {
  if (!IsEmail(email)) return answer("INVALID_EMAIL", {});
  if (password.size() < ShortestPassword || password.size() > LongestPassword) {
    return answer("WEAK_PASSWORD : Password should be at least 6 characters", {});
  }
  std::string salt = Ciphers::ToHex(Ciphers::RandomBytes(16));
  Digest(password, salt, [=, this](const std::string& digest) {
    if (digest.empty()) return answer("TOO_MANY_ATTEMPTS_TRY_LATER", {});
    std::string owner = _database[EmailPath(email)].ToText();
    if (!owner.empty() && owner != uid) return answer("EMAIL_EXISTS", {});
    if (!uid.empty() && !_database.Find(AccountPath(uid))) return answer("USER_NOT_FOUND", {});

    std::string player = uid.empty() ? NewUid() : uid;
    auto& old = _database[AccountPath(player)];
    std::vector<DataChange> changes;
    if (auto before = old["Email"].ToText(); !before.empty()) changes.push_back({EmailPath(before), {}});
    if (!old["Password"].IsEmpty()) EndSessions(player, changes);
    changes.push_back({EmailPath(email), JsonValue(player)});
    changes.push_back(
        {AccountPath(player), JsonValue(Members{{"Created", old["Created"].ToInteger(Calendar::UnixSeconds())},
                                                {"Email", email},
                                                {"Salt", salt},
                                                {"Password", digest}})});
    Open(player, std::move(changes), answer);
  });
}

/// The same refusal for an unknown address and a wrong password, after the same time: neither tells who plays here.
void Accounts::SignIn(const std::string& email, const std::string& password, const std::string& peer, Answer answer) {
  if (!IsEmail(email) || password.size() > LongestPassword) return answer("INVALID_LOGIN_CREDENTIALS", {});
  const std::string ofPeer = Lower(email) + " " + peer;
  if (!_attempts.Take(ofPeer) || !_allAttempts.Take(Lower(email))) return answer("TOO_MANY_ATTEMPTS_TRY_LATER", {});
  std::string uid = _database[EmailPath(email)].ToText();
  Digest(password, _database[AccountPath(uid)]["Salt"].ToText(), [=, this](const std::string& digest) {
    if (digest.empty()) return answer("TOO_MANY_ATTEMPTS_TRY_LATER", {});
    std::string known = uid.empty() ? "" : _database[AccountPath(uid)]["Password"].ToText();
    if (known.size() != digest.size() || CRYPTO_memcmp(known.data(), digest.data(), known.size()) != 0) {
      return answer("INVALID_LOGIN_CREDENTIALS", {});
    }
    _attempts.Forgive(ofPeer);
    Open(uid, {}, answer);
  });
}

/// The refresh token stays the same, so that a lost answer costs nobody the session.
void Accounts::Refresh(const std::string& refreshToken, Answer answer) {
  std::string uid = _database[DataPath(".sessions") / DataPath(DigestOf(refreshToken))]["Uid"].ToText();
  if (uid.empty()) return answer("INVALID_REFRESH_TOKEN", {});
  if (!_tokens.Take(uid)) return answer("TOO_MANY_ATTEMPTS_TRY_LATER", {});
  Tokens tokens{uid, NewIdToken(uid), refreshToken};
  _database.Set(DataPath(".tokens") / DataPath(DigestOf(tokens.IdToken)),
                JsonValue(Members{{"Uid", uid}, {"Until", Calendar::UnixSeconds() + TokenSeconds}}),
                [answer = std::move(answer), tokens](bool isSafe) { answer(isSafe ? "" : "INTERNAL_ERROR", tokens); });
}

void Accounts::Unlink(const std::string& uid, Answer answer) {
  auto& account = _database[AccountPath(uid)];
  if (account.IsEmpty()) return answer("USER_NOT_FOUND", {});
  std::vector<DataChange> changes;
  if (auto email = account["Email"].ToText(); !email.empty()) changes.push_back({EmailPath(email), {}});
  changes.push_back({AccountPath(uid), JsonValue(Members{{"Created", account["Created"].ToInteger()}})});
  Open(uid, std::move(changes), std::move(answer));
}

void Accounts::EndSessions(const std::string& uid, std::vector<DataChange>& changes) const {
  for (auto* place : {".tokens", ".sessions"}) {
    for (auto& [digest, session] : _database[place].Children()) {
      if (session["Uid"].ToText() == uid) changes.push_back({DataPath(place) / DataPath(digest), {}});
    }
  }
}

void Accounts::Delete(const std::string& uid, Answer answer) {
  std::vector<DataChange> changes = _shares.Removal(uid);
  if (auto email = _database[AccountPath(uid)]["Email"].ToText(); !email.empty())
    changes.push_back({EmailPath(email), {}});
  changes.push_back({AccountPath(uid), {}});
  changes.push_back({DataPath(".players") / DataPath(uid), {}});
  EndSessions(uid, changes);
  _database.Update({}, std::move(changes), [answer = std::move(answer), uid](bool isSafe) {
    answer(isSafe ? "" : "INTERNAL_ERROR", {uid, "", ""});
  });
}

void Accounts::RemoveExpired() {
  std::vector<DataChange> changes;
  for (auto& [digest, token] : _database[".tokens"].Children()) {
    if (token["Until"].ToInteger() <= Calendar::UnixSeconds()) changes.push_back({digest, {}});
  }
  if (!changes.empty()) _database.Update(".tokens", std::move(changes));

  // Sessions have no end, but nobody has so many devices.
  std::map<std::string, std::vector<std::pair<int64_t, std::string>>> sessions;
  for (auto& [digest, session] : _database[".sessions"].Children())
    sessions[session["Uid"].ToText()].emplace_back(session["Since"].ToInteger(), digest);
  std::vector<DataChange> outdated;
  for (auto& [uid, ofPlayer] : sessions) {
    std::ranges::sort(ofPlayer, std::greater());
    for (size_t i = MostSessions; i < ofPlayer.size(); ++i) outdated.push_back({ofPlayer[i].second, {}});
  }
  if (!outdated.empty()) _database.Update(".sessions", std::move(outdated));
}

/// On the thread for slow work, as a digest takes as long as thousands of requests. Empty where too many are in line.
void Accounts::Digest(std::string password, std::string salt, Digested digested) {
  auto work = [password = std::move(password), salt = std::move(salt), digested] {
    std::string digest(32, '\0');
    bool works = EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<const unsigned char*>(salt.data()),
                                salt.size(), 1 << 14, 8, 1, 64 << 20, reinterpret_cast<unsigned char*>(digest.data()),
                                digest.size()) == 1;
    return [digested, digest = works ? Ciphers::ToHex(digest) : ""] { digested(digest); };
  };
  if (!_worker.Add(std::move(work))) digested("");
}
