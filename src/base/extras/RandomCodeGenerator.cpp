/*
 * Makes random hexadecimal codes and keeps those already made in a set that mirrors a JSON file.
 * The constructor fills the set from the file, and `Generate` adds to it and writes the whole set
 * back before it returns.
 */
#include "base/extras/RandomCodeGenerator.h"

#include "engine/core/Log.h"
#include "engine/data/Ciphers.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"

namespace {
struct CodeStore : Record {
  List<std::string> Stored;
  FIELDS(Stored)
};
}  // namespace

RandomCodeGenerator::RandomCodeGenerator() {
  // The set is still empty here, so this makes a file with an empty list for the read that
  // follows.
  if (!Files::Exists(FilePath())) Write();
  auto store = Json::Read<Ref<CodeStore>>(Files::Read(FilePath()).value_or(""));
  for (auto& code : store->Stored) _stored.insert(code);
}

std::string RandomCodeGenerator::FilePath() { return Files::HomeFolder() + "/random_code.txt"; }

std::string RandomCodeGenerator::GetFormNumber() {
  uint32_t number = 0;
  // Joins four random bytes, the first as the highest. Leading zeros aren't printed: 00 00 1A 2B
  // gives "1A2B".
  for (unsigned char byte : Ciphers::RandomBytes(sizeof number)) number = number << 8 | byte;
  // Eight digits and the closing zero.
  char digits[9];
  std::snprintf(digits, sizeof digits, "%X", number);
  return digits;
}

List<std::string> RandomCodeGenerator::Generate(int32_t count) {
  List<std::string> codes;
  for (int32_t i = 0; i < count; ++i) {
    std::string code = GetFormNumber();
    // A duplicate is logged and uses up its turn; no other code is drawn for it.
    _stored.insert(code).second ? codes.Add(code) : LogInfo("duplicate  : " + code);
  }
  // Written before the codes are handed out: if this throws, the caller gets none of them.
  Write();
  return codes;
}

void RandomCodeGenerator::Write() const {
  auto store = New<CodeStore>();
  for (auto& code : _stored) store->Stored.Add(code);
  if (!Files::Write(FilePath(), Json::Write(store, Json::Style::Indented))) {
    throw std::runtime_error(FilePath() + " can't be written");
  }
}
