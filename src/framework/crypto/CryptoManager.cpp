#include "framework/crypto/CryptoManager.h"

#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"

CryptoManager::CryptoManager(std::string_view base64Key, Ref<CryptoOption> option) : _option(std::move(option)) {
  auto key = Ciphers::FromBase64(base64Key);
  if (!key) throw DataError("the key is no Base64 text");
  if (!_option->IsAES() || int32_t(key->size()) != _option->KeyBytes()) throw DataError("the key has a wrong length");
  _key = *key;
}

std::string CryptoManager::Encrypt(std::string_view data) const {
  std::string vector = Ciphers::RandomBytes(size_t(_option->BlockBytes()));
  return vector + Ciphers::EncryptAes(data, _key, vector);
}

std::string CryptoManager::Decrypt(std::string_view data) const {
  auto length = size_t(_option->BlockBytes());
  if (data.size() < length) throw DataError("enciphered data is too short");
  auto plain = Ciphers::DecryptAes(data.substr(length), _key, data.substr(0, length));
  if (!plain) throw DataError("enciphered data is damaged or has another key");
  return *plain;
}
