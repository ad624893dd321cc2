#pragma once
#include "domain/userdata/account/AccountRecords.h"

/// What belongs to the player as a whole, as it is saved: currencies, level, progress, counters, stamps and logs.
struct UserDataEntity : StoredRecord {
  std::string OpenId;  ///< Shown to the player, for support.
  int32_t Level = 0;
  int64_t Exp = 0;
  std::string Nickname;
  int64_t Coin = 0;
  int32_t Ruby = 0;
  int32_t Gem = 0;  ///< The one balance of older saves; 0 once `FlagGem` is 1.
  int32_t FreeGem = 0;
  int32_t PayGem = 0;
  int32_t FlagGem = 0;
  int32_t AscendPoint = 0;
  int64_t VarkelPoint = 0;
  int32_t Mileage = 0;
  int32_t MileageTotal = 0;
  int32_t MileageUsed = 0;
  int64_t UsedRubyByEquip = 0;
  uint32_t CurrentCharacterUid = 0;
  uint32_t AppearanceCharacterUid = 0;
  int32_t LastWorld = 0;
  int32_t LastStageIndex = 0;
  int32_t LastDifficulty = 0;
  int32_t LastStageKill = 0;
  int32_t LastFarming = 0;
  int32_t LastDefence = 0;
  int32_t LastDefenceFlag = 0;  ///< The last cap applied to `LastDefence`.
  int32_t LastNoDieBoss = 0;
  int32_t LastRaid = 0;
  int32_t LastAscend = 0;  ///< Overall stage at which the present run stands.
  int32_t BestRecordWorld = 0;
  int32_t BestRecordStageIndex = 0;
  int32_t BestRecordStageKill = 0;
  int32_t BestRecordStageClear = 0;
  int32_t BestAscend = 0;
  int64_t BestDefenceScore = 0;
  int64_t BestNoDieBossScore = 0;
  int32_t NoDieBossSeason = 0;
  int32_t DefenceSeason = 0;
  int32_t LastQuestIndex = 0;
  int32_t RewardGachaLevel = 0;
  int32_t LeagueWin = 0;
  int32_t LeagueLose = 0;
  int32_t PlayTime = 0;      ///< Seconds of battle.
  int64_t BuffCoinTime = 0;  ///< Unix seconds at which the advert buffs began; 0 for never.
  int64_t BuffExpTime = 0;
  int32_t AscendCount = 0;
  int64_t CreateTs = 0;  ///< Unix ms, as all other times here.
  int64_t FootPrintTs = 0;
  int32_t TutorialStep = 0;
  int64_t GachaCount = 0;
  int64_t GachaSkillCount = 0;
  int64_t FusionCount = 0;
  int32_t Platform = 0;
  int32_t Review = 0;
  int32_t PetUnlock = 0;
  int32_t RuneUnlock = 0;
  std::string Device;
  int32_t Language = 0;
  int64_t MonsterKill = 0;
  int64_t LastAscendTime = 0;
  int64_t PatrolTs = 0;
  int32_t PatrolFastCount = 0;
  int32_t PatrolAdCount = 0;
  int64_t EquipRenewalCount = 0;
  int64_t EquipChangeSkillCount = 0;
  int32_t OfflineCount = 0;
  int32_t CurrentAbSlot = 0;
  int32_t Version = 0;
  int32_t Server = 0;                        ///< 0 while unknown.
  List<Ref<BestStageEntity>> SeasonRecords;  ///< By ranking season.
  List<Ref<BestStageEntity>> Difficult;      ///< By difficulty.
  List<int32_t> SkillAttack;                 ///< Main skills by slot; 0 is an empty one.
  List<int32_t> SkillActive;
  List<int32_t> SkillSupport;
  List<std::string> Gifts;
  List<std::string> DoctorStamp;  ///< Admin commands that have run.
  List<Ref<PurchaseLog>> IAP;
  List<Ref<PurchaseLog>> OpenIAP;  ///< Paid on one of the player's devices, and not given yet.
  List<Ref<PurchaseLog>> OwedIAP;  ///< Of a save that the player has left for this one: see `PurchaseDelivery`.
  List<Ref<::ShopLog>> ShopLog;
  List<Ref<UserLabAbility>> LabAbilty;
  List<Ref<UserStageBest>> ChallengeScore;
  List<Ref<UserDungeonScore>> DungeonScore;
  List<Ref<UserStageBestScore>> SpecialScore;
  List<Ref<UserAdCount>> AdCount;
  List<int32_t> TimeSaleItems;  ///< One entry for each purchase of this period.
  List<int32_t> RankRewardLogs;
  List<int32_t> PickTimeSaleItems;  ///< The offers of this period.
  List<int32_t> MissionPeriodIds;
  List<int32_t> DailyLoginStamp;  ///< yyyyMMdd.
  List<int32_t> WeekLoginStamp;   ///< Year × 100 + week.
  List<int32_t> StoryStamp;

  /// The copy shares the lists.
  Ref<UserDataEntity> Clone() const { return New<UserDataEntity>(*this); }

  void VisitFields(FieldVisitor& visitor) override;
};
