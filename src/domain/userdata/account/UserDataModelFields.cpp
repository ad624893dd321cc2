/*
 * Gives the rest of the program its access to the saved account, with _saved as the single state
 * behind it. The setters here send no subject and check no range, so a change that listeners must
 * hear of, or that has a limit, belongs in the methods that take care of it. Lists come back as
 * the live saved ones, and as List is a shared handle, even a const reference lets its holder
 * alter the save; take a Copy before changing one. The last few methods reach their record through
 * a lookup by key instead of a plain field.
 */
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"

// What only reads or writes one field. It isn't inline, so that a new field doesn't compile half of the game anew.

const std::string& UserDataModel::OpenId() const { return _saved->OpenId; }
const std::string& UserDataModel::NickName() const { return _saved->Nickname; }
int32_t UserDataModel::Server() const { return _saved->Server; }
int64_t UserDataModel::CreateTs() const { return _saved->CreateTs; }
int64_t UserDataModel::FootPrintTs() const { return _saved->FootPrintTs; }
int32_t UserDataModel::TutorialStep() const { return _saved->TutorialStep; }
int32_t UserDataModel::Review() const { return _saved->Review; }
int64_t UserDataModel::Coin() const { return _saved->Coin; }
int32_t UserDataModel::Ruby() const { return _saved->Ruby; }
// Paid and free gems are stored apart because RemoveGem spends the free ones first; Gem gives the
// sum.
int32_t UserDataModel::PayGem() const { return _saved->PayGem; }
int32_t UserDataModel::FreeGem() const { return _saved->FreeGem; }
int32_t UserDataModel::FlagGem() const { return _saved->FlagGem; }
int32_t UserDataModel::AscendPoint() const { return _saved->AscendPoint; }
int64_t UserDataModel::VarkelPoint() const { return _saved->VarkelPoint; }
int32_t UserDataModel::Mileage() const { return _saved->Mileage; }
int32_t UserDataModel::MileageTotal() const { return _saved->MileageTotal; }
int32_t UserDataModel::MileageUsed() const { return _saved->MileageUsed; }
int64_t UserDataModel::UsedRubyByEquip() const { return _saved->UsedRubyByEquip; }
// Writes 0 directly: unlike UpdateCoin(0), it reports no move and sends no coin subject, so a
// display that waits for the subject keeps the old amount.
void UserDataModel::ResetCoinForDifficultyStart() { _saved->Coin = 0; }
void UserDataModel::AddUsedRubyByEquip(int64_t ruby) { _saved->UsedRubyByEquip = ruby; }
int32_t UserDataModel::Level() const { return _saved->Level; }
int64_t UserDataModel::Exp() const { return _saved->Exp; }
// World and stage index are the present position and may go back, for example to 1 and 1 in
// ResetForAscend. The best record is kept in fields of its own.
int32_t UserDataModel::LastWorld() const { return _saved->LastWorld; }
int32_t UserDataModel::LastStageIndex() const { return _saved->LastStageIndex; }
int32_t UserDataModel::LastDifficulty() const { return _saved->LastDifficulty; }
// Plain kills on the last stage. Moving to a stage by world and index sets it to 0.
int32_t UserDataModel::LastStageKill() const { return _saved->LastStageKill; }
// The four best-record values describe one play and are replaced together, so don't change one of
// them alone.
int32_t UserDataModel::BestRecordWorld() const { return _saved->BestRecordWorld; }
int32_t UserDataModel::BestRecordStageIndex() const { return _saved->BestRecordStageIndex; }
// Holds the score that KillScore makes from kills, boss damage and time left, not a plain number
// of kills.
int32_t UserDataModel::BestRecordStageKill() const { return _saved->BestRecordStageKill; }
int32_t UserDataModel::BestRecordStageClear() const { return _saved->BestRecordStageClear; }
int32_t UserDataModel::LastAscendStage() const { return _saved->LastAscend; }
int64_t UserDataModel::LastAscendTime() const { return _saved->LastAscendTime; }
int32_t UserDataModel::BestAscendStage() const { return _saved->BestAscend; }
int32_t UserDataModel::AscendCount() const { return _saved->AscendCount; }
// Overwrites, so the value may fall; UpdateBestAscendStage is the one that keeps the highest.
void UserDataModel::UpdateLastAscendStage(int32_t stage) { _saved->LastAscend = stage; }
int32_t UserDataModel::LastFarmnigDungeon() const { return _saved->LastFarming; }
// The highest level cleared, though not purely rising: CheckLastDefenceDungeon can lower it.
int32_t UserDataModel::LastDefenceDungeon() const { return _saved->LastDefence; }
int32_t UserDataModel::LastNoDieBossDungeon() const { return _saved->LastNoDieBoss; }
// The highest level CheckLastDefenceDungeon has handled so far, which keeps it from lowering the
// progress twice for the same level.
int32_t UserDataModel::LastDefenceDungeonFlag() const { return _saved->LastDefenceFlag; }
int32_t UserDataModel::LastRaid() const { return _saved->LastRaid; }
// Belongs to the season saved in DefenceSeason. Until CheckDefenceScore has run with the present
// season, this can still be the score of an earlier one.
int64_t UserDataModel::BestDefenceScore() const { return _saved->BestDefenceScore; }
// Tied to NoDieBossSeason in the same way, with CheckBestNoDieBossScore as the check to run first.
int64_t UserDataModel::BestNoDieBossScore() const { return _saved->BestNoDieBossScore; }
int32_t UserDataModel::DefenceSeason() const { return _saved->DefenceSeason; }
int32_t UserDataModel::NoDieBossSeason() const { return _saved->NoDieBossSeason; }
int32_t UserDataModel::LeagueWin() const { return _saved->LeagueWin; }
int32_t UserDataModel::LeagueLose() const { return _saved->LeagueLose; }
// One record per challenge key, each with the highest stage index reached under it.
const List<Ref<UserStageBest>>& UserDataModel::ChallengeScore() const { return _saved->ChallengeScore; }
const List<Ref<UserDungeonScore>>& UserDataModel::DungeonScore() const { return _saved->DungeonScore; }
const List<Ref<UserStageBestScore>>& UserDataModel::SpecialScore() const { return _saved->SpecialScore; }
uint32_t UserDataModel::CurrentCharacterUid() const { return _saved->CurrentCharacterUid; }
// Kept apart from the current character: changing either uid leaves the other as it is.
uint32_t UserDataModel::AppearanceCharacterUid() const { return _saved->AppearanceCharacterUid; }
int32_t UserDataModel::CurrentAbilitySlot() const { return _saved->CurrentAbSlot; }
int32_t UserDataModel::PetUnlockCount() const { return _saved->PetUnlock; }
int32_t UserDataModel::RuneUnlockCount() const { return _saved->RuneUnlock; }
// The position in a skill list is the slot, and 0 marks an empty one, so skip zeros when reading
// and don't close the gaps.
const List<int32_t>& UserDataModel::EquipSkillsAttack() const { return _saved->SkillAttack; }
const List<int32_t>& UserDataModel::EquipSkillSupport() const { return _saved->SkillSupport; }
const List<int32_t>& UserDataModel::EquipSkillActive() const { return _saved->SkillActive; }
const List<Ref<UserLabAbility>>& UserDataModel::LabAbility() const { return _saved->LabAbilty; }
void UserDataModel::ChangeCharacter(uint32_t uid) { _saved->CurrentCharacterUid = uid; }
void UserDataModel::SetAppearanceCharacter(uint32_t uid) { _saved->AppearanceCharacterUid = uid; }
void UserDataModel::SetAbilitySlot(int32_t slot) { _saved->CurrentAbSlot = slot; }
// Adds one with no upper limit, so the caller decides whether another slot may be opened.
void UserDataModel::AddPetSlot() { ++_saved->PetUnlock; }
void UserDataModel::AddRuneSlot() { ++_saved->RuneUnlock; }
int64_t UserDataModel::GachaEquipCount() const { return _saved->GachaCount; }
int64_t UserDataModel::GachaSkillCount() const { return _saved->GachaSkillCount; }
int64_t UserDataModel::FusionCount() const { return _saved->FusionCount; }
int64_t UserDataModel::MonsterKill() const { return _saved->MonsterKill; }
int32_t UserDataModel::PlayTime() const { return _saved->PlayTime; }
int32_t UserDataModel::OfflineCount() const { return _saved->OfflineCount; }
int64_t UserDataModel::EquipRenewalCount() const { return _saved->EquipRenewalCount; }
int64_t UserDataModel::EquipChangeSkillCount() const { return _saved->EquipChangeSkillCount; }
int32_t UserDataModel::RewardGachaLevel() const { return _saved->RewardGachaLevel; }
int32_t UserDataModel::LastQuestIndex() const { return _saved->LastQuestIndex; }
void UserDataModel::AddGachaCount(int32_t count) { _saved->GachaCount += count; }
void UserDataModel::AddGachaSkillCount(int32_t count) { _saved->GachaSkillCount += count; }
void UserDataModel::AddFusionCount(int32_t count) { _saved->FusionCount += count; }
void UserDataModel::AddMonsterKill() { ++_saved->MonsterKill; }
// Adds one per call, so the total is in seconds only while this is called once a second.
void UserDataModel::AddPlayTimeSec() { ++_saved->PlayTime; }
void UserDataModel::AddOfflineReward() { ++_saved->OfflineCount; }
void UserDataModel::AddEquipRenewalCount() { ++_saved->EquipRenewalCount; }
void UserDataModel::AddEquipChangeSkillCount() { ++_saved->EquipChangeSkillCount; }
// The login, mission, story, rank, gift and doctor lists are filled through StampOnce, which keeps
// an id from entering twice.
const List<int32_t>& UserDataModel::DailyLoginStamp() const { return _saved->DailyLoginStamp; }
const List<int32_t>& UserDataModel::WeekLoginStamp() const { return _saved->WeekLoginStamp; }
const List<int32_t>& UserDataModel::MissionPeriodIds() const { return _saved->MissionPeriodIds; }
const List<int32_t>& UserDataModel::StoryStamp() const { return _saved->StoryStamp; }
const List<int32_t>& UserDataModel::RankRewardLogs() const { return _saved->RankRewardLogs; }
const List<std::string>& UserDataModel::Gifts() const { return _saved->Gifts; }
const List<std::string>& UserDataModel::DoctorStamp() const { return _saved->DoctorStamp; }
// Only asks. GiftOpen also stamps the id, and answers true the first time.
bool UserDataModel::IsGiftOpened(const std::string& giftId) const { return _saved->Gifts.Contains(giftId); }
int64_t UserDataModel::PatrolTs() const { return _saved->PatrolTs; }
int32_t UserDataModel::PatrolFastCount() const { return _saved->PatrolFastCount; }
int32_t UserDataModel::PatrolAdCount() const { return _saved->PatrolAdCount; }
// Sets the time silently, whereas PatrolRewardStamp also sends the patrol subject.
void UserDataModel::PatrolStampFirst(int64_t time) { _saved->PatrolTs = time; }
// Sends nothing itself; StartDay announces the new day once the advert counts are cleared too.
void UserDataModel::ResetPatrolCount() { _saved->PatrolAdCount = _saved->PatrolFastCount = 0; }
const List<Ref<UserAdCount>>& UserDataModel::AdCount() const { return _saved->AdCount; }
// The start of the buff in Unix seconds, with 0 for none, not the time at which it ends.
int64_t UserDataModel::BuffCoinStamp() const { return _saved->BuffCoinTime; }
int64_t UserDataModel::BuffExpStamp() const { return _saved->BuffExpTime; }
// A new stamp replaces the old one, so buffs don't add up: with a length of 600, starts at 1000
// and 1300 end the buff at 1900, not 2200.
void UserDataModel::AddAdsBuffCoin(int64_t stamp) { _saved->BuffCoinTime = stamp; }
void UserDataModel::AddAdsBuffExp(int64_t stamp) { _saved->BuffExpTime = stamp; }
const List<int32_t>& UserDataModel::TimeSaleItems() const { return _saved->TimeSaleItems; }
const List<int32_t>& UserDataModel::PickTimeSaleItems() const { return _saved->PickTimeSaleItems; }
const List<Ref<PurchaseLog>>& UserDataModel::IAP() const { return _saved->IAP; }
const List<Ref<::ShopLog>>& UserDataModel::ShopLog() const { return _saved->ShopLog; }
// Copied so that later changes to the caller's list don't reach the save.
void UserDataModel::SetPickTimeSalesItems(const List<int32_t>& ids) { _saved->PickTimeSaleItems = ids.Copy(); }
// Adds without looking for the id, so buying the same item twice lists it twice until
// ClearTimeSale.
void UserDataModel::BuyTimeSale(int32_t id) { _saved->TimeSaleItems.Add(id); }
void UserDataModel::SetTutorialStep(int32_t value) { _saved->TutorialStep = value; }
void UserDataModel::SetReview(int32_t value) { _saved->Review = value; }
// Not const, as the record is fetched through EnsureRecord; the same holds for the three methods
// below.
int32_t UserDataModel::GetLastDefenceDungeonScore() { return GetLastDefenceDungeon()->Score; }
int32_t UserDataModel::GetLastNoDieBossDungeonScore() { return GetLastNoDieBossDungeon()->Score; }
int32_t UserDataModel::GetAdCount(int32_t id) { return _GetAdCount(id)->Count; }
void UserDataModel::AddAdCount(int32_t id) { ++_GetAdCount(id)->Count; }
