#pragma once
#include <map>
#include <string>
#include <tuple>

#include "engine/data/Csv.h"
#include "engine/data/DataError.h"

/// What is wrong with the content, gathered so that all of it is told at once, in the order of files and lines. Of
/// several problems in one cell the first counts: the others mostly follow from it.
class Problems {
public:
  void Add(const Csv& file, const Csv::Row& row, size_t column, const std::string& what);
  /// Of a whole line. Line 0 means the file.
  void Add(const std::string& file, int32_t line, const std::string& what);
  /// Of a file that can't be read as a table; the error tells the place itself.
  void Add(const std::string& file, const DataError& error) { _messages[{file, 0, 0}] = error.what(); }

  size_t Count() const { return _messages.size(); }
  /// A line for each.
  std::string Text() const;

private:
  std::map<std::tuple<std::string, int32_t, size_t>, std::string> _messages;  // by file, line and column from 1
};
