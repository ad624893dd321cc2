#pragma once
#include "engine/core/Fields.h"

/// One file of the list by which tables are kept up to date: `FileName` holds a map of file names to these. Under its
/// own name it has the version of all tables together, which rises with each change of any of them.
struct MasterListEntry : Record {
  int32_t Version = 0;
  int32_t Size = 0;  ///< In bytes.
  std::string Md5;   ///< Of the file's content, as lower-case hexadecimal digits.
  FIELDS(Version, Size, Md5)

  /// Whether the file at this path has the content that is listed.
  bool Matches(const std::string& path) const;

  static constexpr const char* FileName = "MasterListMD5.msgpack";
};
