#pragma once
#include "engine/core/List.h"

struct UserEquipEntity;
struct UserEquipSkill;

/// Rolls new equipment and single abilities. The same seed and tables always give the same result, so a saved treasure
/// opens to the same piece: the order of the draws must never change. Seed 0 is no seed.
struct EquipGenerateSystem {
  /// At level 1, with its starting abilities and one more for each grade. Throws `DataError` for an unknown id.
  static Ref<UserEquipEntity> Generate(uint32_t uid, int32_t equipid, int32_t seed);

  /// Up to `count` different abilities of a table; null where it has no rows. Those in `exclusiveList` are not drawn,
  /// and the list gains the drawn ones. Nor are those of the kinds in `exclusiveRandomType`, unless `includeList` names
  /// them. Each list may be null.
  static List<Ref<UserEquipSkill>> GenerateSkills(int32_t skillTable, int32_t count, int32_t seed,
                                                  List<int32_t> exclusiveList = nullptr,
                                                  List<int32_t> exclusiveRandomType = nullptr,
                                                  List<int32_t> includeList = nullptr);
  /// The same among the abilities of a deck.
  static List<Ref<UserEquipSkill>> RandomAbility(const List<int32_t>& decks, int32_t skillTable, int32_t count,
                                                 int32_t seed, List<int32_t> exclusiveList = nullptr,
                                                 List<int32_t> exclusiveRandomType = nullptr,
                                                 List<int32_t> includeList = nullptr);
};
