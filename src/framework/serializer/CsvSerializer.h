#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/core/Fields.h"

/// Comma-separated text with a header row, as the game's own logs and lists have it: cells aren't escaped, quotes
/// around a cell only protect its commas. Tables that people edit are read by `Csv` of the engine.
class CsvSerializer {
public:
  using Value = std::variant<int32_t, float, std::string>;  ///< What a cell's text reads as, the first that fits.
  using Names = std::vector<std::string>;

  /// One map from column to value for each line. Lines whose first cell is empty are passed over.
  static List<Map<std::string, Value>> Read(std::string_view text);

  /// One record for each line, filled by column name. Throws `DataError` where a value doesn't fit its field.
  template <class T>
  static List<Ref<T>> Read(std::string_view text, const Names& excluded = {}) {
    List<Ref<T>> records;
    for (auto row : Read(text)) {
      auto record = New<T>();
      Fill(*record, row, excluded);
      records.Add(record);
    }
    return records;
  }

  /// The names of the fields, then a line for each record.
  template <class T>
  static std::string ToCsv(std::string_view separator, const List<Ref<T>>& records, const Names& excluded = {}) {
    std::string text = ToCsvNames(separator, *New<T>(), excluded) + "\n";
    for (auto record : records) text += ToCsvFields(separator, *record, excluded) + "\n";
    return text;
  }
  static std::string ToCsvFields(std::string_view separator, Object& record, const Names& excluded = {});

private:
  static std::string ToCsvNames(std::string_view separator, Object& record, const Names& excluded);
  static void Fill(Object& record, const Map<std::string, Value>& row, const Names& excluded);
};
