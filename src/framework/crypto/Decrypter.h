#pragma once
#include <string>
#include <string_view>

#include "framework/crypto/CryptoOption.h"

/// Reads what an `Encrypter` with the same key wrote.
class Decrypter {
public:
  /// The key's bytes. Throws where their number doesn't fit the option.
  Decrypter(std::string key, const Ref<CryptoOption>& option) : _key(std::move(key)) { option->CheckKey(_key); }

  /// `text` without its start vector. Throws `DataError` where it was cut, altered or enciphered under another key.
  std::string Decrypt(std::string_view text, std::string_view vector) const;

private:
  std::string _key;
};
