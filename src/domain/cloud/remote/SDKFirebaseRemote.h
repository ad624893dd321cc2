#pragma once
#include "domain/cloud/remote/DataRemoteRoot.h"
#include "engine/core/Subject.h"

class CloudSettings;

/// The settings by which the operators steer the game while it runs. Until the first ones have come, every switch is
/// off and every list empty.
class SDKFirebaseRemote : public Object {
public:
  void Initialize(Ref<CloudSettings> settings) { _settings = std::move(settings); }

  /// Fetches and applies them; from the database where their own service fails or takes more than ten seconds. False
  /// where neither had any: the old ones stay.
  Task<bool> UpdateAsync(bool showConnect);
  Task<bool> UpdateForDB();
  /// Applies what was fetched last.
  bool InitDataRemoteRoot();
  /// A record that isn't active, or lacks a section, changes nothing.
  bool UpdateByDataRemoteRoot(Ref<DataRemoteRoot> root);
  /// Nothing here is derived from tables, so new ones change nothing.
  void InitDataForMasterUpdate() {}

  bool IsReady() const { return _isReady; }
  Observable<>& OnRemoteUpdate() { return _subjectRemoteUpdate; }

  /// The entry of the chosen server; null where the list has none.
  Ref<ServerEntity> GetCurrentSever() const;
  bool IsSuperUser() const { return _isReady && _superUser->IsUser(); }

  // Null until it is ready.
  const Ref<DataRemoteUserList>& SuperUser() const { return _superUser; }
  const Ref<DataRemoteServer>& Server() const { return _server; }
  const Ref<DataRemoteVersion>& Version() const { return _version; }

  const Ref<DataRemoteNotice>& Notice() const { return _remoteAll->notice; }
  const Ref<DataRemoteTermOfService>& TermOfService() const { return _remoteAll->term_of_service; }
  const Ref<DataRemoteGlobalPropertyInt>& GlobalInt() const { return _remoteAll->global_int; }
  const Ref<DataRemoteTimeStampList>& TimeStamp() const { return _remoteAll->timestamp; }
  /// The players whose logs are watched.
  const Ref<DataRemoteStringList>& CheckLog() const { return _remoteAll->check_log; }

  const std::string& AppUrl() const;
  const std::string& AppUpdateHelpUrl() const;
  // Words between commas.
  const std::string& BadWord() const { return _single->bad_word; }
  const std::string& BadNick() const { return _single->bad_nick; }

  // How often each network is chosen for an advert.
  int64_t AdsUnitWeight() const { return _single->ads_unity; }
  int64_t AdsAdmobWeight() const { return _single->ads_admob; }
  int64_t AdsLovinWeight() const { return _single->ads_lovin; }
  bool IsAdsUnity() const { return AdsUnitWeight() > 0; }
  bool IsAdsAdmob() const { return AdsAdmobWeight() > 0; }

  int32_t CheckLastDungeonLevel() const { return _single->check_last_dungeon_level; }
  int32_t BossRushClearTimeDelay() const { return _single->boss_rush_clear_time_delay; }
  int32_t SaveMissionCompleteIndex() const { return _single->save_mission_index; }
  int32_t AscendTimeBonusStart() const { return _single->ascend_time_bonus_start; }
  int32_t AscendTimeBonusSec() const { return _single->ascend_time_bonus_sec; }

  bool IsGachaSave() const { return _single->gacha_save == 1; }
  bool IsFusionSave() const { return _single->fusion_save == 1; }
  bool IgnorePendingPurchase() const { return _single->ignore_pending_purchase == 1; }
  bool IsCloseIAP() const { return _single->close_iap == 1; }
  bool IsCloseShop() const { return _single->close_shop == 1; }
  bool ShowTrackingMessage() const { return _single->show_tracking == 1; }
  bool IsTutorialSaveLock() const { return _single->tutorial_save_lock == 1; }
  bool IsShowTopRankers() const { return _single->show_top_ranker == 1; }
  bool IgnoreCheckBadWord() const { return _single->ignore_check_badword == 1; }
  bool IsOfflineManagerDB() const { return _single->use_offline_db == 1; }
  bool IsCheckBossClearTimeStop() const { return _single->check_boss_clear_time_stop == 1; }
  bool IsAscendSave() const { return _single->ascend_save == 1; }
  bool IsRubyReset() const { return _single->ruby_reset == 1; }
  bool IsBattleRateSkillRenewal() const { return _single->battle_rate_skill_renewal == 1; }
  bool IsLeagueBattleRateBugfix() const { return _single->league_battle_rate_refresh == 1; }
  bool IsCheckLeagueCount() const { return _single->check_league_count == 1; }
  bool IsUidDifferentClear() const { return _single->uid_diffrent_clear == 1; }
  bool IsCheckDifferentLinkUser() const { return _single->uid_different_link == 1; }
  bool IsShowDataReset() const { return _single->show_data_reset == 1; }
  bool IsEquipGradeUpSystem() const { return _single->equip_gradeup_system == 1; }
  bool IsEquipRenewalSystem() const { return _single->equip_renewal_system == 1; }
  bool IsNoDieBoss() const { return _single->no_die_boss == 1; }
  bool IsCheckServerIndex() const { return _single->check_server_index == 1; }
  bool IsChatUnion() const { return _single->chat_union == 1; }
  bool IsAscendAfterSave() const { return _single->ascend_after_save == 1; }
  bool IsAscendRewardAfterSave() const { return _single->ascend_reward_after_save == 1; }
  bool CheckOfflineNetwork() const { return _single->check_offline_network == 1; }
  bool CheckMissionValid() const { return _single->check_mission_valid == 1; }
  bool DisableCacingClear() const { return _single->disable_caching_clear == 1; }
  bool ForceAdUs() const { return _single->force_ad_us == 1; }
  bool ForceAdJp() const { return _single->force_ad_jp == 1; }
  bool ForceAdKr() const { return _single->force_ad_kr == 1; }

private:
  Task<> FetchAsync(Completion<bool> fetched);

  Ref<CloudSettings> _settings;
  Ref<DataRemoteRoot> _remoteAll = New<DataRemoteRoot>();
  Ref<DataRemoteSingleValues> _single = _remoteAll->single;
  Ref<DataRemoteUserList> _superUser;
  Ref<DataRemoteServer> _server;
  Ref<DataRemoteVersion> _version;
  bool _isReady = false;
  Subject<> _subjectRemoteUpdate;
};
