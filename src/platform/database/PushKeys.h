#pragma once
#include <cstdint>
#include <string>
#include <string_view>

/// Makes keys for new children that nobody else makes, and that sort by their time, those of one maker in the order in
/// which they were made.
class PushKeys {
public:
  std::string Next(int64_t unixMs);
  /// When the key was made, in Unix milliseconds; 0 where it is of another kind.
  static int64_t TimeOf(std::string_view key);

private:
  int64_t _last = 0;
  std::string _tail;  // what tells keys of one moment apart
};
