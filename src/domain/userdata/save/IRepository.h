/*
 * Gathers the player's stores behind one object, so that use cases can reach each of them without
 * knowing how it is made or filled. The base class holds the references and their getters, while
 * an implementation sets them, pours saves over the stores and tells which have changes for the
 * cloud. Beside the stores lies the state in play, with models built from the stored entities. The
 * two have to change together: a model that outlived its save would go on showing the former
 * state.
 */
#pragma once
#include "domain/userdata/save/PlayerInPlay.h"
#include "engine/core/List.h"
#include "engine/core/Task.h"

// The names alone do for the signatures below; code that calls into a store or a save has to
// include its header as well.
class RepositoryNeedUpdateDB;
struct RepositoryStoreLocal;

// Each kind of store has one implementation, and so its interface is just another name for it.
using IUserDataRepository = class UserDataRepository;
using IUserCharacterRepository = class UserCharacterRepository;
using IUserEquipRepository = class UserEquipRepository;
using IUserItemRepository = class UserItemRepository;
using IUserRecoveryRepository = class UserRecoveryRepository;
using IUserDailyTicketRepository = class UserDailyTicketRepository;
using IUserTreasureRepository = class UserTreasureRepository;
using IUserMainSkillRepository = class UserMainSkillRepository;
using IUserAscendUpgradeRepository = class UserAscendUpgradeRepository;
using IUserAscendCharacterRepository = class UserAscendCharacterRepository;
using IUserPvpRepository = class UserPvpRepository;
using IUserTimeStampRepository = class UserTimeStampRepository;
using IUserMissionRepository = class UserMissionRepository;
using IUserEventPassRepository = class UserEventPassRepository;
using IUserPetRepository = class UserPetRepository;
using IUserVarkelUpgradeRepository = class UserVarkelUpgradeRepository;
using IUserVarkelAbilityRepository = class UserVarkelAbilityRepository;
using IUserPresetRepository = class UserPresetRepository;
using IUserStatisticsRepository = class UserStatisticsRepository;
using IUserMonthlyFeeRepository = class UserMonthlyFeeRepository;
using IUserBuffAdsRepository = class UserBuffAdsRepository;
using IUserChestLevelRepository = class UserChestLevelRepository;
using IUserChallengeRepository = class UserChallengeRepository;

/// All that the player has and has done, one store a feature. It is reached as `App::Repository()`, and changed
/// through use cases, which are made for one call: `New<UserItemUseCase>()->Add(id, 3)`.
class IRepository : public Object {
public:
  // Each getter gives the reference itself: a caller can't put another store in its place, but can
  // change the store behind it. It is null until the implementation has set the field.
  const Ref<IUserDataRepository>& User() const { return _user; }
  const Ref<IUserCharacterRepository>& Character() const { return _character; }
  const Ref<IUserEquipRepository>& Equip() const { return _equip; }
  const Ref<IUserItemRepository>& Item() const { return _item; }
  // A counter in play is built once from its entity here. Another entity that is set directly
  // afterwards goes unseen by that counter until the state in play is emptied, so changes belong
  // in `UserRecoveryUseCase`.
  const Ref<IUserRecoveryRepository>& Recovery() const { return _recovery; }
  const Ref<IUserDailyTicketRepository>& DailyTicket() const { return _dailyTicket; }
  const Ref<IUserTreasureRepository>& Treasure() const { return _treasure; }
  const Ref<IUserMainSkillRepository>& Skill() const { return _skill; }
  const Ref<IUserAscendUpgradeRepository>& AscendUpgrade() const { return _ascendUpgrade; }
  const Ref<IUserAscendCharacterRepository>& AscendCharacter() const { return _ascendCharacter; }
  const Ref<IUserPvpRepository>& PVP() const { return _pvp; }
  const Ref<IUserTimeStampRepository>& TimeStamp() const { return _timeStamp; }
  const Ref<IUserMissionRepository>& Mission() const { return _mission; }
  const Ref<IUserEventPassRepository>& EventPass() const { return _eventPass; }
  const Ref<IUserPetRepository>& Pet() const { return _pet; }
  const Ref<IUserVarkelUpgradeRepository>& VarkelUpgrade() const { return _varkelUpgrade; }
  const Ref<IUserVarkelAbilityRepository>& VarkelAbility() const { return _varkelAbility; }
  const Ref<IUserPresetRepository>& Preset() const { return _preset; }
  // A second store of the same class as `Equip()`. The compiler can't tell the two apart, so a
  // mix-up builds without complaint and looks a uid up among the wrong pieces.
  const Ref<IUserEquipRepository>& Rune() const { return _rune; }
  const Ref<IUserStatisticsRepository>& Statistics() const { return _statistics; }
  const Ref<IUserMonthlyFeeRepository>& MonthlyFee() const { return _monthlyFee; }
  const Ref<IUserBuffAdsRepository>& BuffAds() const { return _buffAds; }
  const Ref<IUserChestLevelRepository>& ChestLevel() const { return _chestLevel; }
  const Ref<IUserChallengeRepository>& Challenge() const { return _challenge; }

  /// Emptied with each save that is loaded, and whenever the tables have changed under it.
  PlayerInPlay& InPlay() { return _inPlay; }

  // What this sets up can be counted on only once the task has been awaited.
  virtual Task<> InitializeAsync() = 0;
  /// Pours a whole save over the stores. A list that the save lacks leaves its store as it is.
  virtual void Set(const Ref<RepositoryStoreLocal>& store) = 0;
  /// The stores with changes that the cloud hasn't got yet.
  virtual List<Ref<RepositoryNeedUpdateDB>> GetNeedUpdateDB() const = 0;

protected:
  // The implementation fills these. A new store takes an alias, a getter and a field in this
  // header, and the implementation has to set that field too.
  Ref<IUserDataRepository> _user;
  Ref<IUserCharacterRepository> _character;
  Ref<IUserEquipRepository> _equip;
  Ref<IUserItemRepository> _item;
  Ref<IUserRecoveryRepository> _recovery;
  Ref<IUserDailyTicketRepository> _dailyTicket;
  Ref<IUserTreasureRepository> _treasure;
  Ref<IUserMainSkillRepository> _skill;
  Ref<IUserAscendUpgradeRepository> _ascendUpgrade;
  Ref<IUserAscendCharacterRepository> _ascendCharacter;
  Ref<IUserPvpRepository> _pvp;
  Ref<IUserTimeStampRepository> _timeStamp;
  Ref<IUserMissionRepository> _mission;
  Ref<IUserEventPassRepository> _eventPass;
  Ref<IUserPetRepository> _pet;
  Ref<IUserVarkelUpgradeRepository> _varkelUpgrade;
  Ref<IUserVarkelAbilityRepository> _varkelAbility;
  Ref<IUserPresetRepository> _preset;
  // Has to be another object than `_equip`, since a save has a list for each and the two are set
  // one after the other.
  Ref<IUserEquipRepository> _rune;
  Ref<IUserStatisticsRepository> _statistics;
  Ref<IUserMonthlyFeeRepository> _monthlyFee;
  Ref<IUserBuffAdsRepository> _buffAds;
  Ref<IUserChestLevelRepository> _chestLevel;
  Ref<IUserChallengeRepository> _challenge;

private:
  // Held by value, so it lives as long as the repository and is emptied in place. References into
  // its map, such as the one that `UserRecoveryUseCase::GetModel` works with, mustn't be kept
  // beyond that.
  PlayerInPlay _inPlay;
};
