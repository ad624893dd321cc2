/*
 * Compares a file's MD5 digest with the listed one; an unreadable file never matches.
 */
#include "framework/master/MasterListEntry.h"

#include "engine/data/Ciphers.h"
#include "engine/data/Files.h"

bool MasterListEntry::Matches(const std::string& path) const {
  auto bytes = Files::Read(path);
  return bytes && Ciphers::ToHex(Ciphers::Md5(*bytes)) == Md5;
}
