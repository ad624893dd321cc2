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

ENUM(E_TIME_LOGIC, ElapsedSec, Daily)

ENUM(E_StoryStamp, FirstDefence = 1000001, FirstNoDie, FirstLab, FirstChallenge, FirstLeague, Customstart = 2000000)

ENUM(E_CharacterImagePivot, Face, Bottom)
