/*
 * Lists the account's saved fields for a `FieldVisitor`, which is how code that knows nothing of
 * the account's members gets to them.
 */
#include "domain/userdata/account/UserDataEntity.h"

void UserDataEntity::VisitFields(FieldVisitor& visitor) {
  // A new member of the struct must be named here as well, or the visitor never meets it. The
  // names are the members' own, so `LabAbilty` has to be spelled as in the header. `Clone()`
  // doesn't use this list; it copies the whole struct.
  EACH(FIELDS_ONE, OpenId, Level, Exp, Nickname, Coin, Ruby, Gem, FreeGem, PayGem, FlagGem, AscendPoint, VarkelPoint,
       Mileage, MileageTotal, MileageUsed, UsedRubyByEquip, CurrentCharacterUid, AppearanceCharacterUid, LastWorld,
       LastStageIndex, LastDifficulty, LastStageKill, LastFarming, LastDefence, LastDefenceFlag, LastNoDieBoss,
       LastRaid, LastAscend, BestRecordWorld, BestRecordStageIndex, BestRecordStageKill, BestRecordStageClear,
       BestAscend, BestDefenceScore, BestNoDieBossScore, NoDieBossSeason, DefenceSeason, LastQuestIndex,
       RewardGachaLevel, LeagueWin, LeagueLose, PlayTime, BuffCoinTime, BuffExpTime, AscendCount, CreateTs, FootPrintTs,
       TutorialStep, GachaCount, GachaSkillCount, FusionCount, Platform, Review, PetUnlock, RuneUnlock, Device,
       Language, MonsterKill, LastAscendTime, PatrolTs, PatrolFastCount, PatrolAdCount, EquipRenewalCount,
       EquipChangeSkillCount, OfflineCount, CurrentAbSlot, Version, Server, SeasonRecords, Difficult, SkillAttack,
       SkillActive, SkillSupport, Gifts, DoctorStamp, IAP, OpenIAP, OwedIAP, ShopLog, LabAbilty, ChallengeScore,
       DungeonScore, SpecialScore, AdCount, TimeSaleItems, RankRewardLogs, PickTimeSaleItems, MissionPeriodIds,
       DailyLoginStamp, WeekLoginStamp, StoryStamp)
}
