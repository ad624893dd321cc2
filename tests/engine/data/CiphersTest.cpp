/*
 * Compares Ciphers with fixed results for digests, a keyed digest and one AES block, then sends
 * random data there and back, and last holds Base64 to its strict form. Input that can't be
 * decoded comes back as nullopt, while a key of the wrong length throws.
 */
#include "engine/data/Ciphers.h"

#include <gtest/gtest.h>

using namespace std::string_literals;

TEST(Ciphers, GiveTheStandardsResults) {
  EXPECT_EQ(Ciphers::ToHex(Ciphers::Md5("message digest")), "f96b697d7cb7938d525a2f31aaf161d0");
  EXPECT_EQ(Ciphers::ToHex(Ciphers::HmacSha256("what do ya want for nothing?", "Jefe")),
            "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");

  std::string key = "\x2b\x7e\x15\x16\x28\xae\xd2\xa6\xab\xf7\x15\x88\x09\xcf\x4f\x3c", vector;
  // Built byte by byte, since the first byte is 0 and would end a plain literal at once.
  for (char i = 0; i < 16; ++i) vector += i;
  std::string block = "\x6b\xc1\xbe\xe2\x2e\x40\x9f\x96\xe9\x3d\x7e\x11\x73\x93\x17\x2a";
  // Only the first 16 bytes are compared, because a full block of data is followed by a whole
  // block of padding.
  EXPECT_EQ(Ciphers::ToHex(Ciphers::EncryptAes(block, key, vector)).substr(0, 32), "7649abac8119b246cee98e9b12e9197d");
}

TEST(Ciphers, AesPadsToWholeBlocksAndTellsDamage) {
  std::string key = Ciphers::RandomBytes(16), vector = Ciphers::RandomBytes(16);
  for (size_t length : {0, 1, 15, 16, 17, 5000}) {
    std::string data = Ciphers::RandomBytes(length), secret = Ciphers::EncryptAes(data, key, vector);
    // Padding adds 1 to 16 bytes: length 15 gives 16, but 16 gives 32.
    EXPECT_EQ(secret.size(), 16 * (length / 16 + 1));
    EXPECT_EQ(Ciphers::DecryptAes(secret, key, vector), data);
    EXPECT_EQ(Ciphers::DecryptAes(secret.substr(1), key, vector), std::nullopt);
  }
  EXPECT_EQ(Ciphers::DecryptAes("", key, vector), std::nullopt);

  // The last byte of the block before the padding turns it into an impossible length.
  std::string secret = Ciphers::EncryptAes(std::string(16, 'x'), key, vector);
  // Decryption xors this byte into the last padding byte, so 16 becomes 144, more than a block
  // holds.
  secret[15] ^= char(0x80);
  EXPECT_EQ(Ciphers::DecryptAes(secret, key, vector), std::nullopt);
  EXPECT_THROW((void)Ciphers::EncryptAes("", "short", vector), std::invalid_argument);
}

TEST(Ciphers, Base64TakesNothingButItself) {
  for (auto [bytes, text] :
       {std::pair{""s, ""s}, {"f"s, "Zg=="s}, {"fo"s, "Zm8="s}, {"foo"s, "Zm9v"s}, {"\0\xff\xfe"s, "AP/+"s}}) {
    EXPECT_EQ(Ciphers::ToBase64(bytes), text);
    EXPECT_EQ(Ciphers::FromBase64(text), bytes);
  }
  for (const char* text : {"Zg", "Zg=", "Z===", "Zg==\n", " Zg=", "Z=g=", "Zm9-", "Zm9vZg"}) {
    EXPECT_EQ(Ciphers::FromBase64(text), std::nullopt) << text;
  }
}
