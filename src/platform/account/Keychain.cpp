/*
 * Holds all secrets as one JSON value in memory and writes it, enciphered and sealed, to one file
 * beside the file of its key. At the start a key is accepted only if it opens the secrets. Each
 * change goes to memory first and then to the disk; after a failed write a timer tries again.
 */
#include "platform/account/Keychain.h"

#include <filesystem>

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"

namespace {
// The key has 64 bytes, 32 to encipher and 32 to seal. A sealed file is 32 bytes of seal, 16 of
// vector, then the text.
constexpr size_t keySize = 32, vectorSize = 16, sealSize = 32;
constexpr double secondsUntilRetry = 10;

JsonValue Open(std::string_view sealed, std::string_view key) {
  if (sealed.size() < vectorSize + sealSize) return {};
  std::string_view content = sealed.substr(sealSize);
  // The seal covers vector and text, so a changed file is turned down before it is deciphered.
  if (Ciphers::HmacSha256(content, key.substr(keySize)) != sealed.substr(0, sealSize)) return {};
  auto text = Ciphers::DecryptAes(content.substr(vectorSize), key.substr(0, keySize), content.substr(0, vectorSize));
  try {
    return text ? JsonValue::Read(*text) : JsonValue();
  } catch (const DataError&) {  // some damaged keys make a text of it, but no sense
    return {};
  }
}

std::string Seal(const JsonValue& secrets, std::string_view key) {
  std::string vector = Ciphers::RandomBytes(vectorSize);
  std::string content = vector + Ciphers::EncryptAes(secrets.Write(), key.substr(0, keySize), vector);
  return Ciphers::HmacSha256(content, key.substr(keySize)) + content;
}
}  // namespace

Keychain::Keychain(std::string folder) : _folder(std::move(folder)) {
  std::error_code error;
  std::filesystem::create_directories(_folder, error);
  std::filesystem::permissions(_folder, std::filesystem::perms::owner_all, error);
  if (error) LogError("the folder of secrets is open to others: " + error.message());

  auto opens = [&](const std::string& key) {
    // The test also fills the secrets, so they are loaded once a key fits.
    auto isWhole = [&](const std::string& sealed) { return !(_secrets = Open(sealed, key)).IsNull(); };
    return key.size() == 2 * keySize && Files::ReadTwin(_folder + "/secrets", isWhole);
  };
  auto key = Files::ReadTwin(_folder + "/key", opens);
  _isKeyKept = key.has_value();
  _key = key ? *key : Ciphers::RandomBytes(2 * keySize);
}

void Keychain::Set(std::string_view name, JsonValue value) {
  if (value.IsNull()) {
    if (!_secrets.Remove(name)) return;
  } else {
    _secrets.Ensure(name) = std::move(value);
  }
  // While a retry is pending, memory alone changes; the retry writes whatever is there by then.
  if (!_isWaiting) Keep();
}

/// A disk that is full may have room later. A guest whose token isn't kept would be lost at the next start.
void Keychain::Keep() {
  // The key goes first: secrets written without it could not be opened at the next start.
  _isKeyKept = _isKeyKept || Files::WriteTwin(_folder + "/key", _key);
  _isWaiting = !_isKeyKept || !Files::WriteTwin(_folder + "/secrets", Seal(_secrets, _key));
  if (!_isWaiting) return;
  FrameLoop::After(secondsUntilRetry, Clock::Real, [keychain = Handle<Keychain>(this)] {
    if (keychain) keychain->Keep();
  });
}
