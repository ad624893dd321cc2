/*
 * Seals data as a start vector followed by AES text, and opens it again. `Encrypt` has the vector
 * put in front, and `Decrypt` cuts the same number of bytes off the front, so the two must agree
 * on that order.
 */
#include "framework/crypto/CryptoManager.h"

#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"

namespace {
std::string ReadKey(std::string_view base64) {
  auto key = Ciphers::FromBase64(base64);
  if (!key) throw DataError("the key is no Base64 text");
  return *key;
}
}  // namespace

CryptoManager::CryptoManager(std::string_view base64Key, Ref<CryptoOption> option)
    : _key(ReadKey(base64Key)), _option(std::move(option)) {}

CryptoManager::CryptoManager(const std::vector<uint8_t>& key, Ref<CryptoOption> option)
    : _key(key.begin(), key.end()), _option(std::move(option)) {}

std::string CryptoManager::Encrypt(std::string_view data) const {
  return _encrypter.Encrypt(data, EncryptIvOrigin::Begin);
}

std::string CryptoManager::Decrypt(std::string_view data) const {
  const auto vectorSize = size_t(_option->BlockBytes());
  // For shorter data `substr` would throw `std::out_of_range` instead of a `DataError`.
  if (data.size() < vectorSize) throw DataError("enciphered data is too short");
  return _decrypter.Decrypt(data.substr(vectorSize), data.substr(0, vectorSize));
}
