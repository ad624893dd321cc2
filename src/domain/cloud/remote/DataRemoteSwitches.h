#pragma once
#include "engine/core/Fields.h"

/// Remote switches that code reads by these names. 0 is off; any other number is on, unless it says otherwise.
struct DataRemoteGlobalPropertyInt : Record {
  int32_t IsCheckPlatformLogin = 0;  ///< 1: a linked account signs in through its platform again at the title.
  int32_t DisableGoogleLogin = 0;
  int32_t DisableLinkAuth = 0;  ///< 1: the title offers no platform sign-in.
  int32_t TestNull = 0;
  int32_t IsMenuDefence = 0;
  int32_t IsMenuNoDie = 0;
  int32_t SaveLogCountMin = 0;     ///< The fewest log entries that are worth an upload.
  int32_t DisablePackageProb = 0;  ///< 1: packages show no odds.
  int32_t HideDamageMeter = 0;
  int32_t DisableDoctor = 0;           ///< 1: commands of the operators are ignored.
  int32_t DisableSaveLogDB = 0;        ///< 1: logs are uploaded only when forced.
  int32_t DisablePurchaseLogSave = 0;  ///< 1: a purchase uploads no logs.
  int32_t DisableFusionGradeCheck = 0;
  int32_t DisableTouchMove = 0;
  int32_t DisableShopTimeSaleSave = 0;
  int32_t DisableOfflineDevice = 0;  ///< The offline reward doesn't ask which device logged in last.
  int32_t DisableLogEx = 0;          ///< 1: only watched players log a cleared stage.
  int32_t HideCouponIOS = 0;
  int32_t HideCouponAND = 0;  ///< The app version from which coupons are hidden.
  int32_t DisableAppsflyerEvent = 0;
  int32_t UseOfflineFootPrint = 0;  ///< 1: the time away counts from the last activity in the save.
  int32_t AppPauseBattlePause = 0;  ///< 1: leaving the app pauses a battle.
  int32_t DisablePauseSave = 0;
  int32_t DisableGachaLogDetail = 0;
  int32_t DisableUserSaveManual = 0;
  int32_t DisableLogCoin = 0;  ///< 1: coins spent on equipment aren't logged.
  int32_t TidNullCheck = 0;    ///< 1: a purchase without a transaction id fails.
  int32_t LogReduce = 0;       ///< From 1: cleared stages of the normal world aren't logged.
  int32_t FirstAutoMove = 0;
  int32_t DisableSessionToken = 0;  ///< Only the device tells one login from another.
  FIELDS(IsCheckPlatformLogin, DisableGoogleLogin, DisableLinkAuth, TestNull, IsMenuDefence, IsMenuNoDie,
         SaveLogCountMin, DisablePackageProb, HideDamageMeter, DisableDoctor, DisableSaveLogDB, DisablePurchaseLogSave,
         DisableFusionGradeCheck, DisableTouchMove, DisableShopTimeSaleSave, DisableOfflineDevice, DisableLogEx,
         HideCouponIOS, HideCouponAND, DisableAppsflyerEvent, UseOfflineFootPrint, AppPauseBattlePause,
         DisablePauseSave, DisableGachaLogDetail, DisableUserSaveManual, DisableLogCoin, TidNullCheck, LogReduce,
         FirstAutoMove, DisableSessionToken)

  bool IsFirstAutoMove() const { return FirstAutoMove == 1; }
};

/// Remote switches, weights and texts that code reads through `SDKFirebaseRemote`. A switch is on at exactly 1.
struct DataRemoteSingleValues : Record {
  int32_t gacha_save = 0;
  int32_t fusion_save = 0;
  int32_t ignore_pending_purchase = 0;
  int32_t ads_unity = 0;
  int32_t ads_admob = 0;
  int32_t ads_lovin = 0;
  int32_t close_iap = 0;
  int32_t close_shop = 0;
  int32_t show_tracking = 0;
  int32_t tutorial_save_lock = 0;
  int32_t show_top_ranker = 0;
  int32_t ignore_check_badword = 0;
  int32_t use_offline_db = 0;
  int32_t boss_rush_time_check = 0;
  int32_t check_boss_clear_time_stop = 0;
  int32_t ascend_save = 0;
  int32_t ruby_reset = 0;
  int32_t battle_rate_skill_renewal = 0;
  int32_t league_battle_rate_refresh = 0;
  int32_t check_league_count = 0;
  int32_t uid_diffrent_clear = 0;
  int32_t uid_different_link = 0;
  int32_t show_data_reset = 0;
  int32_t check_last_dungeon_level = 0;
  int32_t boss_rush_clear_time_delay = 0;
  int32_t save_mission_index = 0;
  int32_t equip_gradeup_system = 0;
  int32_t equip_renewal_system = 0;
  int32_t no_die_boss = 0;
  int32_t check_server_index = 0;
  int32_t ascend_time_bonus_start = 0;
  int32_t ascend_time_bonus_sec = 0;
  int32_t chat_union_dev = 0;
  int32_t chat_union = 0;
  std::string bad_word;
  std::string bad_nick;
  std::string app_url_and_dev;
  std::string app_url_and_live;
  std::string update_help_and;
  std::string app_url_ios_dev;
  std::string update_help_ios;
  std::string app_url_ios_live;
  int32_t ascend_after_save = 0;
  int32_t ascend_reward_after_save = 0;
  int32_t check_offline_network = 0;
  int32_t check_mission_valid = 0;
  int32_t disable_caching_clear = 0;
  int32_t force_ad_us = 0;
  int32_t force_ad_jp = 0;
  int32_t force_ad_kr = 0;
  FIELDS(gacha_save, fusion_save, ignore_pending_purchase, ads_unity, ads_admob, ads_lovin, close_iap, close_shop,
         show_tracking, tutorial_save_lock, show_top_ranker, ignore_check_badword, use_offline_db, boss_rush_time_check,
         check_boss_clear_time_stop, ascend_save, ruby_reset, battle_rate_skill_renewal, league_battle_rate_refresh,
         check_league_count, uid_diffrent_clear, uid_different_link, show_data_reset, check_last_dungeon_level,
         boss_rush_clear_time_delay, save_mission_index, equip_gradeup_system, equip_renewal_system, no_die_boss,
         check_server_index, ascend_time_bonus_start, ascend_time_bonus_sec, chat_union_dev, chat_union, bad_word,
         bad_nick, app_url_and_dev, app_url_and_live, update_help_and, app_url_ios_dev, update_help_ios,
         app_url_ios_live, ascend_after_save, ascend_reward_after_save, check_offline_network, check_mission_valid,
         disable_caching_clear, force_ad_us, force_ad_jp, force_ad_kr)
};
