#pragma once
#include <string>
#include <string_view>

#include "framework/crypto/Decrypter.h"
#include "framework/crypto/Encrypter.h"

/// Enciphers under one key. Each result begins with a random start vector of its own, so the same data never looks the
/// same twice.
class CryptoManager : public Object {
public:
  /// The key as Base64. Throws where it is none, or of a length that doesn't fit the option.
  CryptoManager(std::string_view base64Key, Ref<CryptoOption> option);

  std::string Encrypt(std::string_view data) const;
  /// Throws `DataError` for data that was cut, altered or enciphered under another key.
  std::string Decrypt(std::string_view data) const;

private:
  Encrypter _encrypter;
  Decrypter _decrypter;
  size_t _vectorSize;
};
