/*
 * Keeps a JSON text either plain or as one zstd frame, and tells the two apart by the first four
 * bytes alone. `_size` is the length of the plain text in both forms.
 */
#include "services/data/PackedJson.h"

#include <zstd.h>

#include "engine/data/DataError.h"

namespace {
constexpr size_t SmallestCompressed = 1 << 10;
constexpr std::string_view Mark = "\x28\xB5\x2F\xFD";  // with which compressed bytes begin, and no JSON
}  // namespace

PackedJson::PackedJson(std::string bytes) : _bytes(std::move(bytes)), _size(_bytes.size()) {
  _bytes.shrink_to_fit();
  if (!IsCompressed(_bytes)) return;
  // Read from the frame's head without unpacking anything; `Text` relies on it for the size of its
  // buffer.
  _size = ZSTD_getFrameContentSize(_bytes.data(), _bytes.size());
  if (_size == ZSTD_CONTENTSIZE_ERROR || _size == ZSTD_CONTENTSIZE_UNKNOWN)
    throw DataError("a compressed text is damaged");
}

bool PackedJson::IsCompressed(std::string_view bytes) { return bytes.starts_with(Mark); }

std::string PackedJson::Text() const {
  if (!IsCompressed(_bytes)) return _bytes;
  std::string text(_size, '\0');
  if (ZSTD_decompress(text.data(), text.size(), _bytes.data(), _bytes.size()) != _size)
    throw DataError("a compressed text is damaged");
  return text;
}

void PackedJson::Compress() {
  if (IsCompressed(_bytes) || _size < SmallestCompressed) return;
  std::string compressed(ZSTD_compressBound(_size), '\0');
  const size_t size = ZSTD_compress(compressed.data(), compressed.size(), _bytes.data(), _size, 1);
  // The plain text stays where packing fails or saves nothing.
  if (ZSTD_isError(size) || size >= _size) return;
  _bytes.assign(compressed, 0, size);
  _bytes.shrink_to_fit();
}
