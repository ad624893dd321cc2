#include "platform/account/Keychain.h"

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"

namespace {
constexpr size_t keySize = 32, vectorSize = 16, sealSize = 32;

JsonValue Open(std::string_view sealed, std::string_view key) {
  if (sealed.size() < vectorSize + sealSize) return {};
  std::string_view content = sealed.substr(sealSize);
  if (Ciphers::HmacSha256(content, key.substr(keySize)) != sealed.substr(0, sealSize)) return {};
  auto text = Ciphers::DecryptAes(content.substr(vectorSize), key.substr(0, keySize), content.substr(0, vectorSize));
  return text ? JsonValue::Read(*text) : JsonValue();
}

std::string Seal(const JsonValue& secrets, std::string_view key) {
  std::string vector = Ciphers::RandomBytes(vectorSize);
  std::string content = vector + Ciphers::EncryptAes(secrets.Write(), key.substr(0, keySize), vector);
  return Ciphers::HmacSha256(content, key.substr(keySize)) + content;
}
}  // namespace

Keychain::Keychain(std::string folder) : _path(folder + "/secrets") {
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  std::filesystem::permissions(folder, std::filesystem::perms::owner_all, error);
  if (error) LogError("the folder of secrets is open to others: " + error.message());

  _key = Files::Read(folder + "/key").value_or("");
  if (_key.size() != 2 * keySize) {
    _key = Ciphers::RandomBytes(2 * keySize);
    if (!Files::Write(folder + "/key", _key)) LogError("secrets won't outlive this run");
  }
  if (auto sealed = Files::Read(_path)) _secrets = Open(*sealed, _key);
}

void Keychain::Set(std::string_view name, JsonValue value) {
  if (value.IsNull()) {
    if (!_secrets.Remove(name)) return;
  } else {
    _secrets.Ensure(name) = std::move(value);
  }
  if (!Files::Write(_path, Seal(_secrets, _key))) LogError("can't keep the secret of " + std::string(name));
}
