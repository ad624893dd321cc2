/*
 * Enciphers with the same key and vector at each call, so equal input gives equal output. The pair
 * for file names wraps the plain pair: it swaps two characters of the Base64 text, and swaps them
 * back before reading.
 */
#include "framework/crypto/EncrypterForCrossplatform.h"

#include <algorithm>

#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "framework/crypto/CryptoOption.h"

EncrypterForCrossplatform::EncrypterForCrossplatform(std::string key, std::string vector)
    : _key(std::move(key)), _vector(std::move(vector)) {
  CryptoOption option;
  // The size comes from the key itself, so 16 bytes make 128 bits, and 24 or 32 bytes pass as
  // well.
  option.KeySize = int32_t(_key.size()) * 8;
  option.CheckKey(_key);
  if (int32_t(_vector.size()) != option.BlockBytes()) throw DataError("the start vector has a wrong length");
}

std::string EncrypterForCrossplatform::Encrypt(std::string_view bytes) const {
  return Ciphers::EncryptAes(bytes, _key, _vector);
}

std::string EncrypterForCrossplatform::Decrypt(std::string_view base64) const {
  auto bytes = Ciphers::FromBase64(base64);
  // Text that is no Base64 and bytes that don't decipher both end as null, and so in the one error
  // below.
  auto plain = bytes ? Ciphers::DecryptAes(*bytes, _key, _vector) : std::nullopt;
  if (!plain) throw DataError("this text was not enciphered here: " + std::string(base64));
  return *plain;
}

std::string EncrypterForCrossplatform::EncryptForFileName(std::string_view text) const {
  std::string name = Ciphers::ToBase64(Encrypt(text));
  // A slash would split the name into a folder and a file.
  std::ranges::replace(name, '/', '_');
  std::ranges::replace(name, '+', '-');
  return name;
}

std::string EncrypterForCrossplatform::DecryptForFileName(std::string_view name) const {
  std::string base64(name);
  std::ranges::replace(base64, '_', '/');
  std::ranges::replace(base64, '-', '+');
  return Decrypt(base64);
}
