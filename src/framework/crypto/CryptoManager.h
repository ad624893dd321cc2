#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "framework/crypto/Decrypter.h"
#include "framework/crypto/Encrypter.h"

/// Enciphers under one key. Each result begins with a random start vector of its own, so the same data never looks the
/// same twice.
class CryptoManager : public Object {
public:
  /// The key as Base64. Throws where it is none, or of a length that doesn't fit the option.
  CryptoManager(std::string_view base64Key, Ref<CryptoOption> option);
  CryptoManager(const std::vector<uint8_t>& key, Ref<CryptoOption> option);

  const std::string& Key() const { return _key; }  ///< Its bytes.
  const Ref<CryptoOption>& Option() const { return _option; }

  std::string Encrypt(std::string_view data) const;
  /// Throws `DataError` for data that was cut, altered or enciphered under another key.
  std::string Decrypt(std::string_view data) const;

private:
  std::string _key;
  Ref<CryptoOption> _option;
  Encrypter _encrypter{_key, _option};
  Decrypter _decrypter{_key, _option};
};
