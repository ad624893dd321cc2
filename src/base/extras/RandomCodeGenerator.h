#pragma once
#include <set>

#include "engine/core/List.h"

/// Makes codes for coupons. It keeps all of them in a file, so that none is given out twice.
class RandomCodeGenerator {
public:
  /// Throws where the file can't be read or made.
  RandomCodeGenerator();

  static std::string FilePath();
  /// Up to eight upper-case hexadecimal digits.
  static std::string GetFormNumber();
  /// Fewer than `count` where a code comes up again. Throws where they can't be kept.
  List<std::string> Generate(int32_t count);

private:
  void Write() const;

  std::set<std::string> _stored;
};
