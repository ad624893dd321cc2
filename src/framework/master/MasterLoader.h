#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Subject.h"

/// The files of the master tables: "Master/" in the data folder, each under the enciphered name of its record class.
class MasterLoader {
public:
  /// Below the data folder, and below the package folder for the tables that come with the app.
  static inline std::string DirectoryName = "Master/";

  /// The whole path of a table's file.
  static std::string PathOf(std::string_view className);
  /// Nothing where the file is missing.
  static std::optional<std::string> LoadBytes(std::string_view className);
  /// The table that came with the program.
  static std::optional<std::string> LoadShippedBytes(std::string_view className);
  /// Tells, once for each attempt, that a table's file can't be read.
  static void Report(std::string_view className, std::string_view reason);

  /// From now on all tables are read anew. Rows that somebody holds stay as they are.
  static void ClearCacheAll() {
    ++_generation;
    _subjectClearCacheAll.Send();
  }
  /// For whoever keeps something that was made of tables.
  static Observable<>& OnClearCacheAll() { return _subjectClearCacheAll; }
  /// Grows with each clearing: what was made of an older one is out of date.
  static int32_t Generation() { return _generation; }

private:
  static inline int32_t _generation = 0;
  static inline Subject<> _subjectClearCacheAll;
};
