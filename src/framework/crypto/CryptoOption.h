#pragma once
#include "engine/core/Fields.h"

ENUM(CipherMode, CBC = 1)
ENUM(PaddingMode, PKCS7 = 2)

/// How records are enciphered.
struct CryptoOption : Record {
  int32_t KeySize = 128;  ///< In bits: 128, 192 or 256.
  int32_t BlockSize = 128;
  PaddingMode Padding = PaddingMode::PKCS7;
  CipherMode Mode = CipherMode::CBC;
  FIELDS(KeySize, BlockSize, Padding, Mode)

  int32_t KeyBytes() const { return KeySize / 8; }
  int32_t BlockBytes() const { return BlockSize / 8; }
  bool IsAES() const { return BlockSize == 128 && (KeySize == 128 || KeySize == 192 || KeySize == 256); }
  /// Throws `DataError` where the cipher doesn't take a key of these bytes with this option.
  void CheckKey(std::string_view key) const;
};
