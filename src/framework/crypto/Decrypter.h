#pragma once
#include <string>
#include <string_view>

/// Reads what an `Encrypter` with the same key wrote.
class Decrypter {
public:
  explicit Decrypter(std::string key) : _key(std::move(key)) {}

  /// `text` without its start vector. Throws `DataError` where it was cut, altered or enciphered under another key.
  std::string Decrypt(std::string_view text, std::string_view vector) const;

private:
  std::string _key;
};
