/*
 * Opens the database's file once for a check, and decides what becomes of it. An intact file with
 * rows is left alone, a damaged one is renamed, and then, as for an empty one, the copy is read
 * into a new store. `Renew` writes that copy.
 */
#include "services/data/SpareCopy.h"

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/data/JsonValue.h"
#include "services/data/DataNode.h"
#include "services/data/DataStore.h"

namespace {
std::string CopyOf(const std::string& file) { return file + ".copy.json"; }

/// With the journal, which belongs to it.
void PutAside(const std::string& file) {
  int32_t number = 1;
  // The first free number is taken, so earlier damaged files are kept.
  auto newName = [&] { return file + ".damaged-" + std::to_string(number); };
  while (Files::Exists(newName())) ++number;
  for (const char* part : {"-wal", "-shm", ""}) {
    std::error_code error;
    if (Files::Exists(file + part)) std::filesystem::rename(file + part, newName() + part, error);
    if (error) LogError(file + part + " can't be put aside: " + error.message());
  }
}
}  // namespace

void SpareCopy::ReplaceDamaged(const std::string& file) {
  try {
    DataStore store(file);
    store.Check();
    if (!store.IsEmpty()) return;
  } catch (const DamagedStore& damage) {
    LogWarning(std::string(damage.what()) + " It is put aside, and a new one begun.");
    // The store was closed when the exception left the block above, so the files can be renamed.
    PutAside(file);
  } catch (const DataError&) {  // another server uses it, for one
    return;
  }
  auto copy = Files::Read(CopyOf(file));
  if (!copy) return;
  // Declared outside the block, because the callback may come as late as the store's end.
  bool isWritten = false;
  try {
    // Only a test: a copy that can't be parsed throws before a store is made.
    JsonValue::Read(*copy);
    DataStore store(file);  // which writes all before it goes
    store.Start([&](uint64_t) { isWritten = true; });
    store.Add({{"", *copy}});
  } catch (const DataError& error) {
    return LogWarning(CopyOf(file) + " is of no use: " + error.what());
  }
  if (!isWritten) throw DataError("There is no room for the players' data.");
}

void SpareCopy::Renew(const std::string& file, const DataNode& root) {
  (void)Files::Write(CopyOf(file), root.ToJson());  // the next one may succeed; the log tells
}
