#pragma once
#include <string>
#include <string_view>

/// A JSON text as it is kept for long, in memory and on the disk. `Compress` makes a fifteenth of a player's save, in
/// about a millisecond.
class PackedJson {
public:
  /// Of a text, or of what `Bytes` gave.
  explicit PackedJson(std::string bytes);

  /// Of the text, in bytes.
  size_t Size() const { return _size; }
  std::string Text() const;
  const std::string& Bytes() const { return _bytes; }
  void Compress();
  static bool IsCompressed(std::string_view bytes);

private:
  std::string _bytes;
  size_t _size;
};
