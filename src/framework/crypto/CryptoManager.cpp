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
    : _encrypter(ReadKey(base64Key), option),
      _decrypter(ReadKey(base64Key)),
      _vectorSize(size_t(option->BlockBytes())) {}

std::string CryptoManager::Encrypt(std::string_view data) const {
  return _encrypter.Encrypt(data, EncryptIvOrigin::Begin);
}

std::string CryptoManager::Decrypt(std::string_view data) const {
  if (data.size() < _vectorSize) throw DataError("enciphered data is too short");
  return _decrypter.Decrypt(data.substr(_vectorSize), data.substr(0, _vectorSize));
}
