/*
 * Runs AES, digests, random bytes and Base64 through OpenSSL, with strings as buffers. For AES and
 * the digests the result is first made large enough and then cut to the length that OpenSSL
 * reports. RunAes serves both directions: a failure is an exception when encrypting and an empty
 * optional when decrypting.
 */
#include "engine/data/Ciphers.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <memory>

#include <stdexcept>

namespace {
constexpr size_t BlockSize = 16;

const uint8_t* Bytes(std::string_view text) { return reinterpret_cast<const uint8_t*>(text.data()); }
uint8_t* Bytes(std::string& text) { return reinterpret_cast<uint8_t*>(text.data()); }

const EVP_CIPHER* AesFor(std::string_view key) {
  switch (key.size()) {
    case 16: return EVP_aes_128_cbc();
    case 24: return EVP_aes_192_cbc();
    case 32: return EVP_aes_256_cbc();
    default: throw std::invalid_argument("AES takes a key of 16, 24 or 32 bytes");
  }
}

std::optional<std::string> RunAes(bool encrypt, std::string_view data, std::string_view key, std::string_view vector) {
  const EVP_CIPHER* cipher = AesFor(key);
  // OpenSSL gets bare pointers and reads as many bytes as the cipher needs, so both lengths must
  // be checked before the call.
  if (vector.size() != BlockSize) throw std::invalid_argument("AES takes a start vector of 16 bytes");

  // Frees the context on each way out.
  std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
  // Padding adds 1 to 16 bytes when encrypting: 16 bytes become 32, and so do 20.
  std::string result(data.size() + BlockSize, '\0');
  int length = 0, last = 0;
  // The order matters: the last step writes behind what the update gave, and when decrypting it is
  // the one that checks the padding.
  bool done = EVP_CipherInit_ex(context.get(), cipher, nullptr, Bytes(key), Bytes(vector), encrypt) &&
              EVP_CipherUpdate(context.get(), Bytes(result), &length, Bytes(data), int(data.size())) &&
              EVP_CipherFinal_ex(context.get(), Bytes(result) + length, &last);
  if (!done) return {};
  result.resize(length + last);
  return result;
}
}  // namespace

std::string Ciphers::EncryptAes(std::string_view data, std::string_view key, std::string_view vector) {
  auto result = RunAes(true, data, key, vector);
  if (!result) throw std::runtime_error("AES failed");
  return std::move(*result);
}

std::optional<std::string> Ciphers::DecryptAes(std::string_view data, std::string_view key, std::string_view vector) {
  return RunAes(false, data, key, vector);
}

std::string Ciphers::HmacSha256(std::string_view data, std::string_view key) {
  // Room for the largest digest; SHA-256 then fills 32 bytes of it.
  std::string result(EVP_MAX_MD_SIZE, '\0');
  unsigned length = 0;
  if (!HMAC(EVP_sha256(), key.data(), int(key.size()), Bytes(data), data.size(), Bytes(result), &length)) {
    throw std::runtime_error("HMAC failed");
  }
  result.resize(length);
  return result;
}

std::string Ciphers::Md5(std::string_view data) {
  std::string result(EVP_MAX_MD_SIZE, '\0');
  unsigned length = 0;
  if (!EVP_Digest(data.data(), data.size(), Bytes(result), &length, EVP_md5(), nullptr)) {
    throw std::runtime_error("MD5 failed");
  }
  result.resize(length);
  return result;
}

std::string Ciphers::RandomBytes(size_t count) {
  std::string result(count, '\0');
  if (RAND_bytes(Bytes(result), int(count)) != 1) throw std::runtime_error("the device gives no random bytes");
  return result;
}

std::string Ciphers::ToBase64(std::string_view bytes) {
  // Each group of three bytes, even a started one, makes four signs: 5 bytes give 8, and one more
  // is for the zero, which the resize drops.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // OpenSSL ends the text with a zero
  text.resize(EVP_EncodeBlock(Bytes(text), Bytes(bytes), int(bytes.size())));
  return text;
}

std::optional<std::string> Ciphers::FromBase64(std::string_view text) {
  // OpenSSL skips blanks around the text and takes any number of signs at its end.
  constexpr std::string_view letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
  // For a text of "=" alone the search gives npos, and npos + 1 wraps to 0: "====" has padding 4
  // and is refused.
  size_t padding = text.size() - (text.find_last_not_of('=') + 1);
  if (text.size() % 4 != 0 || padding > 2) return {};
  // Also refuses a "=" before the end, as in "A=BC".
  if (text.substr(0, text.size() - padding).find_first_not_of(letters) != text.npos) return {};

  std::string bytes(text.size() / 4 * 3, '\0');
  if (EVP_DecodeBlock(Bytes(bytes), Bytes(text), int(text.size())) < 0) return {};
  // OpenSSL decodes padding as zero bytes: "TQ==" gives three, and cutting two leaves "M".
  bytes.resize(bytes.size() - padding);
  return bytes;
}

std::string Ciphers::ToHex(std::string_view bytes) {
  std::string text;
  text.reserve(bytes.size() * 2);
  // The unsigned type matters: 0xAF as a negative char would give a negative index.
  for (uint8_t byte : bytes) text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
  return text;
}
