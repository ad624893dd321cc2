#pragma once
#include <string>
#include <string_view>

#include "framework/crypto/CryptoOption.h"

/// Where the start vector travels: before or behind what was enciphered.
ENUM(EncryptIvOrigin, Begin, End)

/// Enciphers under one key.
class Encrypter {
public:
  /// The key's bytes. Throws where their number doesn't fit the option.
  Encrypter(std::string key, Ref<CryptoOption> option);

  /// Under a random start vector, which comes with the result.
  std::string Encrypt(std::string_view data, EncryptIvOrigin origin) const;
  /// Under this one, which doesn't.
  std::string Encrypt(std::string_view data, std::string_view vector) const;

private:
  std::string _key;
  Ref<CryptoOption> _option;
};
