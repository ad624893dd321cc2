/*
 * Matches a key against the option: 256 bits need 32 bytes.
 */
#include "framework/crypto/CryptoOption.h"

#include "engine/data/DataError.h"

void CryptoOption::CheckKey(std::string_view key) const {
  if (!IsAES() || int32_t(key.size()) != KeyBytes()) throw DataError("the key has a wrong length");
}
