/*
 * Turns a session into signed JSON claims and back. Make gathers the claims, and Sign joins
 * header, claims and their HMAC with dots. Read signs the claims it finds again and takes the
 * token only if the whole text comes out the same, so the header must be exactly the one written
 * here.
 */
#include "services/players/SignedToken.h"

#include <openssl/crypto.h>

#include <algorithm>

#include "engine/core/Calendar.h"
#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/data/JsonValue.h"

namespace {
/// Base64 in its form for addresses.
std::string Encode(std::string_view bytes) {
  std::string text = Ciphers::ToBase64(bytes);
  std::erase(text, '=');
  std::ranges::replace(text, '+', '-');
  std::ranges::replace(text, '/', '_');
  return text;
}

std::string Decode(std::string text) {
  std::ranges::replace(text, '-', '+');
  std::ranges::replace(text, '_', '/');
  // Puts back the padding that Encode dropped: 6 characters become 8, while 8 stay 8.
  text.resize((text.size() + 3) / 4 * 4, '=');
  return Ciphers::FromBase64(text).value_or("");
}

std::string Sign(std::string_view claims, std::string_view secret) {
  std::string text = Encode(R"({"alg":"HS256","typ":"JWT"})") + "." + Encode(claims);
  return text + "." + Encode(Ciphers::HmacSha256(text, secret));
}
}  // namespace

std::string SignedToken::Make(const PlayerSession& session, std::string_view secret) {
  JsonValue claims = JsonValue::Members{
      {"v", 0},
      {"iat", Calendar::UnixSeconds()},
      {"exp", session.Until},
      {"d", JsonValue::Members{{"uid", session.Uid}, {"provenAt", session.ProvenAt}, {"era", session.Era}}}};
  return Sign(claims.Write(), secret);
}

std::optional<PlayerSession> SignedToken::Read(std::string_view token, std::string_view secret) {
  // Without a dot, npos + 1 wraps round to 0; with a single one, end lies before begin. Both are
  // turned down below.
  size_t begin = token.find('.') + 1, end = token.rfind('.');
  if (secret.empty() || begin == 0 || end < begin) return {};
  std::string text = Decode(std::string(token.substr(begin, end - begin))), expected = Sign(text, secret);
  // The sizes come first, since CRYPTO_memcmp reads the same length from both.
  if (token.size() != expected.size() || CRYPTO_memcmp(token.data(), expected.data(), token.size()) != 0) return {};
  try {
    auto claims = JsonValue::Read(text);
    auto& data = claims["d"];
    return PlayerSession{.Uid = data["uid"].ToString(),
                         .Until = claims["exp"].ToInteger(),
                         .ProvenAt = data["provenAt"].ToInteger(),
                         .Era = data["era"].ToInteger()};
  } catch (const DataError&) {
    return {};
  }
}
