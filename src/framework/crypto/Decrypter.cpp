/*
 * Opens AES text with the stored key and turns an empty result into a `DataError`.
 */
#include "framework/crypto/Decrypter.h"

#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"

std::string Decrypter::Decrypt(std::string_view text, std::string_view vector) const {
  auto plain = Ciphers::DecryptAes(text, _key, vector);
  if (!plain) throw DataError("enciphered data is damaged or has another key");
  return *plain;
}
