#pragma once
#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

/// The code that reads the columns of the tables: `row->Price`, `row.Price` or `ItemMaster::Price`, in a file that
/// knows the table's record by what it includes. So a column of the same name in another table doesn't hide one that
/// nobody reads, but where a file knows both.
class ColumnReaders {
public:
  /// `path` is that by which others include the file.
  void Add(const std::string& path, std::string_view code);
  /// Those of a table's columns that no code reads.
  std::set<std::string> Unread(const std::string& table, const std::vector<std::string>& columns) const;

private:
  struct File {
    std::vector<size_t> Includes, IncludedBy;
    std::unordered_set<std::string> Columns;  // what it reads, of whichever table
    bool IsTemplate = false;
  };

  size_t IndexOf(const std::string& path);
  std::vector<size_t> ReadersOf(const std::string& table) const;
  /// With all that these lead to.
  std::vector<size_t> Closure(std::vector<size_t> files, std::vector<size_t> File::* next) const;

  std::vector<File> _files;
  std::unordered_map<std::string, size_t> _byPath;
  std::unordered_map<std::string, size_t> _records;  // by table
  std::unordered_map<std::string, int32_t> _named;   // "ItemMaster::Price", also plainly in the record's own files
};
