/*
 * Draws a number by first choosing a range by weight and then a value within it. Each step has its
 * own random source; the constructor gives both the same one, and a later SetRandom replaces only
 * that of the first step.
 */
#include "domain/data/drop/DataRandomRule.h"

#include "domain/data/character/DataCharacterExtension.h"
#include "engine/core/Numbers.h"
#include "engine/core/Vector.h"
#include "framework/util/SharedRandom.h"
#include "framework/util/WeightedChoice.h"
#include "master/item/RandomRuleMaster.h"

DataRandomRule::DataRandomRule(const std::string& key, Ref<IRandom> random)
    : _masters(RandomRuleMaster::By<&RandomRuleMaster::Key>(key)) {
  SetRandom(std::move(random));
  _random = _choiceRandom;
}

void DataRandomRule::SetRandom(Ref<IRandom> random) { _choiceRandom = random ? random : SharedRandom::Instance(); }

std::optional<DataRandomRule::Entity> DataRandomRule::Choice() const {
  auto row = PickByWeight(_masters, &RandomRuleMaster::Weight, *_choiceRandom);
  if (!row) return std::nullopt;
  return Entity{row->Min, row->Max};
}

int32_t DataRandomRule::ChoiceValue() const {
  auto range = Choice();
  // The upper end of Range is excluded, so 1 is added to let Max come up.
  return range ? _random->Range(range->Min, range->Max + 1) : 0;
}

int32_t DataRandomRule::ChoiceCount(int32_t min, int32_t max) const {
  // From 2 to 6, a value of 500 gives 4; a value of 0 gives the minimum.
  return RoundEven(Lerp(float(min), float(max), DataCharacterExtension::ConvertIntToRate(ChoiceValue())));
}
