#pragma once
#include "engine/core/Subject.h"
#include "framework/save/SaveData.h"

class DateTime;
class IRepository;
struct OfflineSaveData;
struct RaidLocalCacheSaveData;
struct UserAscendCharacterEntity;
struct UserAscendStatusEntity;
struct UserAscendUpgradeEntity;
struct UserBuffAdsEntity;
struct UserChallengeEntity;
struct UserCharacterEntity;
struct UserChestLevelEntity;
struct UserDailyTicketEntity;
struct UserDataEntity;
struct UserEquipEntity;
struct UserEventPassEntity;
struct UserItemEntity;
struct UserItemRefillEntity;
struct UserMainSkillEntity;
struct UserMissionEntity;
struct UserMonthlyFeeEntity;
struct UserPetEntity;
struct UserPresetEntity;
struct UserPvpEntity;
struct UserRecoveryEntity;
struct UserStatisticsEntity;
struct UserTimeStampEntity;
struct UserTreasureEntity;
struct UserVarkelAbilityEntity;
struct UserVarkelUpgradeEntity;

/// The whole save: the same record lies on the device, in the cloud, and in the server's answer to a login. It shares
/// its records with the stores, so it is written at once and not kept.
struct RepositoryStoreLocal : SaveData<RepositoryStoreLocal> {
  Ref<UserDataEntity> UserData;
  Ref<UserPvpEntity> PVP;
  List<Ref<UserCharacterEntity>> Character;
  List<Ref<UserEquipEntity>> Equip;
  List<Ref<UserItemEntity>> Item;
  List<Ref<UserItemRefillEntity>> RefillItem;
  List<Ref<UserRecoveryEntity>> Recovery;
  List<Ref<UserMainSkillEntity>> Skill;
  List<Ref<UserDailyTicketEntity>> DailyTicket;
  List<Ref<UserAscendUpgradeEntity>> AscendUpgrade;
  List<Ref<UserAscendStatusEntity>> AscendStatus;
  List<Ref<UserAscendCharacterEntity>> AscendCharacter;
  List<Ref<UserTimeStampEntity>> TimeStamp;
  List<Ref<UserMissionEntity>> Mission;
  List<Ref<UserTreasureEntity>> Treasure;
  List<Ref<UserEventPassEntity>> EventPass;
  List<Ref<UserPetEntity>> Pet;
  List<Ref<UserVarkelUpgradeEntity>> VarkelUpgrade;
  List<Ref<UserVarkelAbilityEntity>> VarkelAbility;
  List<Ref<UserPresetEntity>> Preset;
  List<Ref<UserEquipEntity>> Rune;
  List<Ref<UserStatisticsEntity>> Statistics;
  List<Ref<UserMonthlyFeeEntity>> MonthlyFee;
  List<Ref<UserBuffAdsEntity>> BuffAds;
  List<Ref<UserChestLevelEntity>> ChestLevel;
  List<Ref<UserChallengeEntity>> Challenge;
  int64_t SaveTs = 0;        ///< Server time of the last save, Unix ms.
  List<std::string> Logins;  ///< Under which this state was played, the latest last.
  // What the device notes for the player, who may go on on another one.
  Ref<RaidLocalCacheSaveData> Raid;
  std::string OpenChoice;    ///< `OpenClaim::Ascension`.
  std::string RaidReward;    ///< `OpenClaim::RaidReward`.
  std::string OpenEntry;     ///< `OpenClaim::BattleEntry`.
  std::string OpenCoupons;   ///< `OpenClaim::Coupon`.
  std::string LeagueResult;  ///< `OpenClaim::LeagueResult`.
  Ref<OfflineSaveData> Away;
  int32_t AutoSkill = 0, AutoDash = 0;  ///< The switches of that name: 2 on, 1 off, 0 in older saves.

  /// The save on this device, or a new record without `UserData`. One that can't be read is set aside, so that the next
  /// save doesn't destroy it and the login takes the server's copy.
  static Ref<RepositoryStoreLocal> Load();
  /// Whether there is one that can be read.
  static bool IsExist() { return bool(Load()->UserData); }
  /// Where the last save that couldn't be read is kept.
  static std::string UnreadableKey();

  /// Before each save takes the state of the game's stores: whoever counts beside them writes it back now.
  static Observable<>& OnSaving();
  /// Takes the state of the stores (of `App::Repository()` where none are given), stamps it and writes it to the
  /// device. It fills every field: a new record serves as well as a loaded one. False where the device doesn't take it.
  bool UpdateWithSave(Ref<IRepository> repository = nullptr);
  /// Whether this state began with the other one, or is the same.
  bool GoesOnFrom(const RepositoryStoreLocal& other) const;
  /// Counts as done now what was done later than now. After a clock that was ahead has been set right, the daily reset,
  /// patrols and points would else wait until it is as late again.
  void ForgetFuture(DateTime now);

  void VisitFields(FieldVisitor& visitor) override;
  TYPE(Brisolt.UserData.RepositoryStoreLocal)
};
