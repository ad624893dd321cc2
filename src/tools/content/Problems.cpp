/*
 * Gathers messages in a map ordered by file, line and column, so that Text doesn't depend on the
 * order in which the checks ran.
 */
#include "tools/content/Problems.h"

void Problems::Add(const Csv& file, const Csv::Row& row, size_t column, const std::string& what) {
  // Column 0 is left to messages about a whole line, which are joined instead of dropped.
  _messages.try_emplace({file.File, row.Line, column + 1}, file.PlaceOf(row, column) + ": " + what);
}

void Problems::Add(const std::string& file, int32_t line, const std::string& what) {
  std::string place = line > 0 ? file + ":" + std::to_string(line) : file;
  std::string& message = _messages[{file, line, 0}];
  if (!message.empty()) message += '\n';
  message += place + ": " + what;
}

std::string Problems::Text() const {
  std::string text;
  for (auto& [_, message] : _messages) text += message + '\n';
  return text;
}
