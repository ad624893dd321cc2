#pragma once
#include <optional>
#include <string>

#include "engine/core/List.h"

class IRandom;
struct RandomRuleMaster;

/// A random value in two steps: one of a key's ranges by weight, then a number in it.
class DataRandomRule : public Object {
public:
  struct Entity {
    int32_t Min = 0, Max = 0;  ///< Both included.
  };

  /// Without a source the draws are unseeded.
  explicit DataRandomRule(const std::string& key, Ref<IRandom> random = nullptr);

  /// Whether the key has rows.
  bool IsValid() const { return !_masters.empty(); }
  /// Nothing where no row has a weight.
  std::optional<Entity> Choice() const;
  /// 0 where no row has a weight.
  int32_t ChoiceValue() const;
  /// Takes `ChoiceValue` as thousandths of the way from `min` to `max`.
  int32_t ChoiceCount(int32_t min, int32_t max) const;
  /// For the choice of the range; the number in it keeps its source.
  void SetRandom(Ref<IRandom> random);

private:
  List<Ref<RandomRuleMaster>> _masters;
  Ref<IRandom> _random, _choiceRandom;
};
