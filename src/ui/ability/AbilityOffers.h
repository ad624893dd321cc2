#pragma once
#include "engine/core/List.h"
#include "engine/core/Task.h"
#include "framework/util/DisposeObject.h"

enum class E_RandomAbilityTableType : int32_t;
class UserCharacterModel;
class UserDataModel;
struct RandomAbilityLevelTableMaster;
struct UserEquipSkill;

/// Decides which offers of abilities are due to the session's hero, shows them in turn while the battle stands still,
/// and gives the hero what is picked.
///
/// The cards follow from the start of the run, the stored picks and all rerolls. So an offer that was left open comes
/// back with its last cards, and closing the game draws no new ones.
struct AbilityOffers {
  /// How many picks the hero's level and its abilities still owe it. None of a group that has nothing left to offer.
  static int32_t PendingCount(const Ref<UserCharacterModel>& character);
  /// Free choices first, since they begin a run; then the bonuses, then what the level gives.
  static Task<> ShowAllPending();

  static Task<> ShowRandomAbilitySelect();
  /// Until the hero has so many picks of this group.
  static Task<> ShowRandomAbilitySelectForBonus(E_RandomAbilityTableType group, int32_t targetCount);
  /// Free choices from the whole deck, for heroes that start with them.
  static Task<> ShowRandomAbilitySelect_All();
  /// Special abilities aren't offered at present.
  static Task<> ShowSpecialAbilitySelect() { co_return; }

  // One offer, if there is one to be made.
  static Task<> ShowOneRandomOffer(Ref<UserDataModel> user, Ref<UserCharacterModel> character, int32_t index,
                                   E_RandomAbilityTableType group);
  static Task<> ShowOneSpecialOffer(Ref<UserDataModel> user, Ref<UserCharacterModel> character, int32_t index);

  /// The cards of one offer; none where the hero holds all that it could give. Those that were `refused` come again
  /// only where too few others are left, and behind them.
  static List<Ref<UserEquipSkill>> Draw(const Ref<UserDataModel>& user, const Ref<UserCharacterModel>& character,
                                        const RandomAbilityLevelTableMaster& offer, int32_t seed,
                                        const List<int32_t>& refused = {});

  /// Holds the running battle, if there is one, for as long as it lives. Whoever falls asleep over the choice finds the
  /// hero further on.
  static DisposeObject HoldBattle(const std::string& layer);
};
