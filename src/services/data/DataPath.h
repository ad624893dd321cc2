#pragma once
#include <compare>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The way from the root of the database to a node: its keys, outermost first.
class DataPath {
public:
  static constexpr size_t MostDepth = 16, MostKeySize = 768;

  DataPath() = default;
  /// From the server's own code, which knows what it says; doubled, leading and closing "/" do no harm.
  DataPath(std::string_view text);
  DataPath(const char* text) : DataPath(std::string_view(text)) {}
  DataPath(const std::string& text) : DataPath(std::string_view(text)) {}
  /// From a client: nothing where it is too deep or a key isn't allowed.
  static std::optional<DataPath> Check(std::string_view text);
  /// Keys are texts without control characters, ".", "$", "#", "[", "]" and "/". Those with a dot are the server's own,
  /// out of reach for every client.
  static bool IsKey(std::string_view key);

  const std::vector<std::string>& Keys() const { return _keys; }
  size_t Size() const { return _keys.size(); }
  bool IsRoot() const { return _keys.empty(); }
  /// Empty where the path ends before.
  const std::string& operator[](size_t index) const;
  const std::string& Last() const { return (*this)[Size() - 1]; }

  DataPath operator/(const DataPath& rest) const;
  DataPath Parent() const;
  /// What follows the first keys.
  DataPath After(size_t count) const;
  bool StartsWith(const DataPath& other) const;

  /// "a/b/c", empty for the root.
  std::string ToText() const;
  bool operator==(const DataPath&) const = default;

private:
  std::vector<std::string> _keys;
};
