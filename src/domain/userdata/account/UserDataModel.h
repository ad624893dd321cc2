#pragma once
#include "domain/userdata/account/UserBestStage.h"
#include "engine/core/DateTime.h"
#include "engine/core/List.h"
#include "engine/core/Subject.h"
#include "framework/util/LevelTable.h"

enum class E_MainSkillSlot : int32_t;
enum class E_PayType : int32_t;
class DataShop;
class DataWorld;
class UserItemModel;
struct PurchaseLog;
struct ShopLog;
struct UserAdCount;
struct UserDataEntity;
struct UserDungeonScore;
struct UserLabAbility;
struct UserStageBest;
struct UserStageBestScore;

/// The account as the game reads and changes it: see `UserDataUseCase`. It saves nothing by itself. Events are sent
/// when the change is complete.
class UserDataModel : public Object {
public:
  explicit UserDataModel(const Ref<UserDataEntity>& entity);
  /// A new record of the present state; it also stamps `FootPrintTs`.
  Ref<UserDataEntity> ToEntity();
  /// The values themselves, but for the best records. One that is only kept or counted needs no function here, for
  /// which a third of the game would compile anew. Nobody hears of what is set by it.
  UserDataEntity& Saved() { return *_saved; }

  // Who the player is.
  const std::string& OpenId() const;
  const std::string& NickName() const;
  int32_t Server() const;
  int64_t CreateTs() const;
  int64_t FootPrintTs() const;
  int32_t TutorialStep() const;
  int32_t Review() const;
  void SetUserName(std::string userName);
  void SetTutorialStep(int32_t value);
  void SetReview(int32_t value);
  void FootPrint();

  // Currencies. No balance falls below 0 or passes its cap; whoever takes a price checks the balance first.
  int64_t Coin() const;
  int32_t Ruby() const;
  int32_t PayGem() const;
  int32_t FreeGem() const;
  int32_t FlagGem() const;
  int32_t AscendPoint() const;
  int64_t VarkelPoint() const;
  int32_t Mileage() const;
  int32_t MileageTotal() const;
  int32_t MileageUsed() const;
  int64_t UsedRubyByEquip() const;
  int32_t Gem() const;
  /// Nothing for a pay type that is no currency of the account.
  std::optional<int64_t> BalanceOf(E_PayType type) const;
  void AddCoin(int64_t count);
  void RemoveCoin(int64_t count);
  void UpdateCoin(int64_t coin);
  void ResetCoinForDifficultyStart();
  void AddRuby(int64_t count);
  void RemoveRuby(int64_t count);
  void AddGem(int64_t count, bool isPurchase);
  /// Free gems go first.
  void RemoveGem(int64_t count);
  void RemovePayGem(int64_t count);
  void AddAscendPoint(int64_t count);
  void RemoveAscendPoint(int64_t count);
  void AddVarkelPoint(int64_t count);
  void RemoveVarkelPoint(int64_t count);
  void AddMileage(int64_t count);
  void RemoveMileage(int64_t count);
  /// Takes the new total, not what is added to it.
  void AddUsedRubyByEquip(int64_t ruby);
  /// Rubies, where there are any, and ascension points, as the inventory lists them.
  List<Ref<UserItemModel>> GetItemForInventory() const;
  /// The coins that so many units of a `CoinStage` price cost at the player's stage.
  int32_t GetStageCoinForLastWorld(int32_t count) const;

  // Level.
  int32_t Level() const;
  int64_t Exp() const;
  LevelTable::Result GetLevelInfo() const;
  /// Whether a level was gained. At the highest level nothing is added.
  bool AddExp(int64_t exp);
  void LevelUp();

  // The normal ladder and ascension. "Overall" stage numbers run on through all worlds.
  int32_t LastWorld() const;
  int32_t LastStageIndex() const;
  int32_t LastDifficulty() const;
  int32_t LastStageKill() const;
  int32_t BestRecordWorld() const;
  int32_t BestRecordStageIndex() const;
  int32_t BestRecordStageKill() const;
  int32_t BestRecordStageClear() const;
  int32_t LastAscendStage() const;
  int64_t LastAscendTime() const;
  int32_t BestAscendStage() const;
  int32_t AscendCount() const;
  const List<Ref<UserBestStage>>& SeasonBestStages() const { return _seasonBestStages; }
  const List<Ref<UserBestStage>>& DifficultyRecords() const { return _difficultyRecords; }
  void UpdateLastStage(int32_t world, int32_t stageIndex);
  void UpdateLastStage(const Ref<DataWorld>& dataWorld, int32_t kill);
  void SetDifficulty(int32_t difficulty);
  /// The overall number of the highest stage that was cleared.
  int32_t BestRecordStageTotal() const;
  int32_t StagesWonOnHard() const;
  int32_t GetBestStageByDifficulty(int32_t difficulty) const;
  int32_t GetBestStageByCurrentDifficulty() const { return GetBestStageByDifficulty(LastDifficulty()); }
  /// Records a finished stage of any mode and tells whether this was its first clear. The last two are the shares of
  /// the boss's health and of the time limit that were left.
  bool CheckBestStage(const Ref<DataWorld>& dataWorld, int32_t kill, bool isClear, float remainBossHp, float timeBonus);
  void ClearRankRecord() { _seasonBestStages.Clear(); }
  void ClearDifficultyRecord() { _difficultyRecords.Clear(); }
  void RemoveWorldRecord();
  void ResetForAscend(int64_t time);
  void UpdateLastAscendStage(int32_t stage);
  void UpdateBestAscendStage(int32_t stage);

  // The other modes. Asking for a record that is missing adds an empty one.
  int32_t LastFarmnigDungeon() const;
  int32_t LastDefenceDungeon() const;
  int32_t LastNoDieBossDungeon() const;
  int32_t LastDefenceDungeonFlag() const;
  int32_t LastRaid() const;
  int64_t BestDefenceScore() const;
  int64_t BestNoDieBossScore() const;
  int32_t DefenceSeason() const;
  int32_t NoDieBossSeason() const;
  int32_t LeagueWin() const;
  int32_t LeagueLose() const;
  const List<Ref<UserStageBest>>& ChallengeScore() const;
  const List<Ref<UserDungeonScore>>& DungeonScore() const;
  const List<Ref<UserStageBestScore>>& SpecialScore() const;
  void UpdateLastFarmingDungeon(int32_t level);
  void UpdateLastRaid(int32_t level);
  void UpdateLastDefenceDungeon(int32_t level, int32_t kill, bool isClear);
  /// Whether a higher level than ever was cleared.
  bool UpdateLastNoDieBossDungeon(int32_t level, int32_t kill, bool isClear);
  Ref<UserStageBestScore> GetLastDefenceDungeon();
  /// The best run at the level that was the last before that one, and is won.
  Ref<UserStageBestScore> GetDefenceBelowLast();
  Ref<UserStageBestScore> GetLastNoDieBossDungeon();
  int32_t GetLastDefenceDungeonScore();
  int32_t GetLastNoDieBossDungeonScore();
  Ref<UserStageBestScore> GetSpecialStageScore(int32_t key);
  void UpdateSpecialStageScore(int32_t key, int32_t stage, int32_t score);
  /// Whether the score is the best of its season; a new season begins at 0.
  bool UpdateBestDefenceScore(int64_t score, int32_t season);
  bool UpdateBestNoDieScore(int64_t score, int32_t season);
  void CheckDefenceScore(int32_t season);
  void CheckBestNoDieBossScore(int32_t season);
  /// Puts the defence progress back below this level, once for each level. False where that was done before.
  bool CheckLastDefenceDungeon(int32_t checkLevel);
  void UpdateLastChallenge(const Ref<DataWorld>& world);
  int32_t GetLastChallenge(int32_t key);
  void UpdateLastDungeon(const Ref<DataWorld>& world, bool isClear, int32_t kill, float bossHp);
  /// The highest stage of a dungeon that was cleared.
  int32_t GetLastDungeonStage(int32_t key);
  Ref<UserDungeonScore> GetLastDungeon(int32_t key);

  // Hero and skills in use. The lists hold a skill's id for each slot, 0 for an empty one.
  uint32_t CurrentCharacterUid() const;
  uint32_t AppearanceCharacterUid() const;
  int32_t CurrentAbilitySlot() const;
  int32_t PetUnlockCount() const;
  int32_t RuneUnlockCount() const;
  const List<int32_t>& EquipSkillsAttack() const;
  const List<int32_t>& EquipSkillSupport() const;
  const List<int32_t>& EquipSkillActive() const;
  const List<Ref<UserLabAbility>>& LabAbility() const;
  int32_t CurrentTeamIndex() const { return _currentTeamIndex; }
  /// A new list of all three: attack, support, active.
  List<int32_t> EquipSkills() const;
  /// The model's own list; that of attack skills for an unknown slot type.
  List<int32_t> GetEquipMainSkills(E_MainSkillSlot slotType) const;
  void SetEquipMainSkills(E_MainSkillSlot slotType, List<int32_t> skills);
  /// A skill that sits in another slot changes places with the one in this.
  void SetMainSkill(E_MainSkillSlot slotType, int32_t skill, int32_t slot);
  void UnEquipMainSkill(E_MainSkillSlot slotType, int32_t skill);
  void ChangeCharacter(uint32_t uid);
  void SetAppearanceCharacter(uint32_t uid);
  void SetTeamIndex(int32_t index);
  void UpdateTeam() { _subjectTeamIndex.Send(_currentTeamIndex); }
  void SetAbilitySlot(int32_t slot);
  void AddPetSlot();
  void AddRuneSlot();
  void LevelupLabAbility(int32_t id);
  int32_t GetLabAbilityLevel(int32_t id) const;

  // Counters.
  int64_t GachaEquipCount() const;
  int64_t GachaSkillCount() const;
  int64_t FusionCount() const;
  int64_t MonsterKill() const;
  int32_t PlayTime() const;
  int32_t OfflineCount() const;
  int64_t EquipRenewalCount() const;
  int64_t EquipChangeSkillCount() const;
  int32_t RewardGachaLevel() const;
  int32_t LastQuestIndex() const;
  void AddGachaCount(int32_t count);
  void AddGachaSkillCount(int32_t count);
  void AddFusionCount(int32_t count);
  void AddMonsterKill();
  void AddPlayTimeSec();
  void AddOfflineReward();
  void AddEquipRenewalCount();
  void AddEquipChangeSkillCount();
  void UpdateRewardGacha(int32_t level);
  void UpdateQuestLastIndex(int32_t index);

  // What happens only once. Each stamp answers false where it was there already.
  const List<int32_t>& DailyLoginStamp() const;
  const List<int32_t>& WeekLoginStamp() const;
  const List<int32_t>& MissionPeriodIds() const;
  const List<int32_t>& StoryStamp() const;
  const List<int32_t>& RankRewardLogs() const;
  const List<std::string>& Gifts() const;
  const List<std::string>& DoctorStamp() const;
  bool AddDailyLoginStamp(int32_t id);
  bool AddWeekLoginStamp(int32_t id);
  bool AddMissionPeriodId(int32_t id);
  bool AddStoryStamp(int32_t id);
  bool AddRankReward(int32_t id);
  bool GiftOpen(const std::string& id);
  bool IsGiftOpened(const std::string& giftId) const;
  void AddDoctorStamp(const std::string& id);

  // Patrols; times are Unix ms.
  int64_t PatrolTs() const;
  int32_t PatrolFastCount() const;
  int32_t PatrolAdCount() const;
  void PatrolStampFirst(int64_t time);
  void PatrolRewardStamp(int64_t time);
  void PatrolFastCountAdd();
  void PatrolAdCountAdd();
  void ResetPatrolCount();
  /// Begins today's counts anew, and tells the windows that show how often something can still be had.
  void StartDay();

  // Adverts: today's count of each, and the two buffs, whose stamps are Unix seconds and 0 for never.
  const List<Ref<UserAdCount>>& AdCount() const;
  int64_t BuffCoinStamp() const;
  int64_t BuffExpStamp() const;
  int32_t GetAdCount(int32_t id);
  void AddAdCount(int32_t id);
  void ResetAdCount();
  DateTime AdsBuffCoinTime() const;
  DateTime AdsBuffExpTime() const;
  void AddAdsBuffCoin(int64_t stamp);
  void AddAdsBuffExp(int64_t stamp);
  static bool IsAdsBuffTime(int64_t stamp, DateTime stampTime);
  /// Negative once the buff has run out.
  static int64_t GetAdsRemainBuffTimeSec(DateTime now, int64_t stamp, DateTime stampTime);
  bool IsAdsBuffCoin() const { return IsAdsBuffTime(BuffCoinStamp(), AdsBuffCoinTime()); }
  bool IsAdsBuffExp() const { return IsAdsBuffTime(BuffExpStamp(), AdsBuffExpTime()); }
  int64_t GetAdsBuffCoinRemainTimeSec(DateTime now) const;
  int64_t GetAdsBuffExpRemainTimeSec(DateTime now) const;
  /// The bonus rate while the buff runs, else 0.
  float GetAdsBuffCoin() const;
  float GetAdsBuffExp() const;

  // The shop.
  const List<int32_t>& TimeSaleItems() const;
  const List<int32_t>& PickTimeSaleItems() const;
  const List<Ref<PurchaseLog>>& IAP() const;
  const List<Ref<::ShopLog>>& ShopLog() const;
  void ClearTimeSale();
  void SetPickTimeSalesItems(const List<int32_t>& ids);
  void BuyTimeSale(int32_t id);
  void AddIAP(std::string transactionId, std::string purchaseKey, int32_t shopId);
  int32_t GetPurchaseCount(const List<std::string>& purchaseKeys) const;
  int32_t GetPurchaseCount(int32_t shopId) const;
  void AddShopLog(const Ref<DataShop>& data);
  /// Forgets the purchases in the shop that are older than the tables allow.
  void CleanMileageLog();

  // "Update" events carry the balance, "Add" and "Decrease" the amount asked for; `OnUpdateExp` what was added.
  // `OnSeasonBestStage` carries the season's and the difficulty's new record, either of which may be null.
  Observable<int64_t>& OnUpdateCoin() { return _subjectCoin; }
  Observable<int32_t>& OnUpdateRuby() { return _subjectRuby; }
  Observable<int32_t>& OnUpdateGem() { return _subjectGem; }
  Observable<int32_t>& OnUpdatePayGem() { return _subjectPayGem; }
  Observable<int32_t>& OnMileage() { return _subjectMileage; }
  Observable<int64_t>& OnUpdateVarkelPoint() { return _subjectVarkelPoint; }
  Observable<int32_t>& OnAddAscendPoint() { return _subjectAddAscendPoint; }
  Observable<int32_t>& OnAddRuby() { return _subjectAddRuby; }
  Observable<int32_t>& OnAddGem() { return _subjectAddGem; }
  Observable<int32_t>& OnDecreaseGem() { return _subjectDecreaseGem; }
  Observable<int32_t>& OnDecreaseCoin() { return _subjectDecreaseCoin; }
  Observable<int32_t>& OnUpdateAscendPoint() { return _subjectAscendPoint; }
  Observable<int32_t>& OnUpdateTeam() { return _subjectTeamIndex; }
  Observable<int32_t>& OnBestStageRecord() { return _subjectBestStage; }
  Observable<int32_t>& OnLevelUp() { return _subjectLevelup; }
  Observable<int32_t>& OnUpdateExp() { return _subjectExp; }
  Observable<int32_t>& OnLabAbilityLevelUp() { return _subjectLabAbilityUp; }
  Observable<>& OnPatrolStamp() { return _subjectPatrolStamp; }
  Observable<>& OnPatrolFast() { return _subjectPatrolFast; }
  Observable<>& OnNewDay() { return _subjectNewDay; }
  Observable<Ref<UserBestStage>, Ref<UserBestStage>>& OnSeasonBestStage() { return _subjectSeasonBestStage; }
  Observable<int32_t>& OnSelectDifficulty() { return _subjectDifficulty; }
  Observable<int32_t>& OnUpdateRewardGachaEquip() { return _subjectGachaEquipReward; }
  Observable<std::string>& OnChangeUserName() { return _subjectUserName; }
  Observable<>& OnAscend() { return _subjectAscend; }

private:
  static constexpr int32_t PlatformCode = 2;

  bool CheckBestNormalStage(const Ref<DataWorld>& dataWorld, int32_t killScore, bool isClear);
  Ref<UserBestStage> CheckSeasonBest(const UserBestStage& played);
  Ref<UserAdCount> _GetAdCount(int32_t id);
  void SendGemDecrease(int64_t count);

  Ref<UserDataEntity> _saved;  // with lists of its own; the two below stand for its best records
  List<Ref<UserBestStage>> _seasonBestStages, _difficultyRecords;
  int32_t _currentTeamIndex = 0;
  LevelTable _levelTable;

  Subject<int64_t> _subjectCoin, _subjectVarkelPoint;
  Subject<int32_t> _subjectRuby, _subjectGem, _subjectPayGem, _subjectMileage, _subjectAddAscendPoint, _subjectAddRuby,
      _subjectAddGem, _subjectDecreaseGem, _subjectDecreaseCoin, _subjectAscendPoint, _subjectTeamIndex,
      _subjectBestStage, _subjectLevelup, _subjectExp, _subjectLabAbilityUp, _subjectDifficulty,
      _subjectGachaEquipReward;
  Subject<> _subjectPatrolStamp, _subjectPatrolFast, _subjectNewDay, _subjectAscend;
  Subject<Ref<UserBestStage>, Ref<UserBestStage>> _subjectSeasonBestStage;
  Subject<std::string> _subjectUserName;
};
