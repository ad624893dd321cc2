#pragma once
#include "engine/core/Enum.h"

// The app: scenes, menus, contents, time stamps. Tables and saves hold these members by name or by number: both stay as
// they are.

ENUM(E_Scene, Invalid = -1, ScEntry, ScLobby, ScWorldSelect, ScBattle, ScCharacter, ScTeamEdit, ScTitle, ScEquipList,
     ScFusion, ScDownload, ScCharacterEvolutionAnimation, ScItem, ScShop, ScLoading, ScAdminTool)

/// The scenes inside the app package; all others are downloaded.
ENUM(SceneIndex, Entry, Title)

ENUM(E_Auth, Guest, Google, Apple, GameCenter)

ENUM(E_OSType, Invalid, IOS, Android, Editor)

ENUM(E_BuildPhase, INVALID = -1, DEVELOP, QA, LIVE)

ENUM(E_CommonMenu, Fusion, Character, Battle, Shop, League, Option, Skill)

ENUM(E_Contents, EquipFusion, Ascend, Dungeon, Raid, Guild, League, Chat, Shop, AdBuff, Patrol, PatrolFast, LabAbility,
     BattleTimeAccel, EquipChangeSkillSystem, EquipRubySystem, EquipLegend, EquipMythic, EquipAbyss, EquipRenewal,
     GrowEventPass, MonthlyFee, DifficultyHard, VarkelUpgrade, VarkelAbilty, DefenceDungeon, NoDieBoss, Challenge,
     Skill, Ranking, Dungeon_1, Dungeon_2, Unknown)

ENUM(E_TIMESTAMP, LOGIN_BONUS, PVP_REFRESH, PVP_RANKING, SHOP_DAILY, DATA_SAVE, DATA_SAVE_CUSTOM, REMOTE_CONFIG_FETCH,
     REMOTE_FETCH_TITLE, ADS_GEM, ADS_RUBY, ADS_COIN, AUTO_SAVE, FIREBASE_LOG, SEND_LEADERBOARD, LOGIN_BLOCK = 19,
     DUNGEON_RANKING, NICK_NAME_CHANGE, ADS_GAMECLEAR, ADS_SPEED, DB_STAGE_SCORE, FIELD_DROP_CHEST, REINFORCE_SPAWN,
     SHOP_TIME_SALE, RANKING_STAGE, INTERSTITIAL_AD, AUTO_LEAGUE_UPLOAD, RANKING_DEFENCE, RANKING_NODIEBOSS, LOG_SAVE,
     LOGDB_SAVE, RANKING_STAGE_DIFFICULTY = 37)

ENUM(E_TIME_LOGIC, ElapsedSec, Daily)

ENUM(E_StoryStamp, FirstDefence = 1000001, FirstNoDie, FirstLab, FirstChallenge, FirstLeague, Customstart = 2000000)

ENUM(E_TipType, Common, Ascend, GameOver, GameClear, Raid, League, First, Boss)

ENUM(E_CharacterImagePivot, Face, Bottom)
