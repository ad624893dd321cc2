#pragma once
#include <string>
#include <string_view>

/// Enciphers under a fixed key and start vector, so that a text has one result for ever: the names under which tables
/// are stored are found again by it.
class EncrypterForCrossplatform {
public:
  /// Both have 16 characters. Throws `DataError` for lengths that the cipher doesn't take.
  EncrypterForCrossplatform(std::string key, std::string vector);

  std::string Encrypt(std::string_view bytes) const;
  /// Of the Base64 text of what `Encrypt` gave. Like `DecryptForFileName` it throws `DataError` for anything else.
  std::string Decrypt(std::string_view base64) const;

  /// Holds letters, digits, "-", "_" and "=" only.
  std::string EncryptForFileName(std::string_view text) const;
  std::string DecryptForFileName(std::string_view name) const;

private:
  std::string _key, _vector;
};
