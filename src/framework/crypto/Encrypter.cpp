/*
 * Enciphers with AES under a key that is checked once, at construction. The overload with an
 * origin draws a new vector of one block and joins it to the text.
 */
#include "framework/crypto/Encrypter.h"

#include "engine/data/Ciphers.h"

Encrypter::Encrypter(std::string key, Ref<CryptoOption> option) : _key(std::move(key)), _option(std::move(option)) {
  // `key` has been moved from by now, so the member is checked.
  _option->CheckKey(_key);
}

std::string Encrypter::Encrypt(std::string_view data, EncryptIvOrigin origin) const {
  const std::string vector = Ciphers::RandomBytes(size_t(_option->BlockBytes()));
  const std::string text = Encrypt(data, vector);
  return origin == EncryptIvOrigin::Begin ? vector + text : text + vector;
}

std::string Encrypter::Encrypt(std::string_view data, std::string_view vector) const {
  return Ciphers::EncryptAes(data, _key, vector);
}
