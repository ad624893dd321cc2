/*
 * Declares the battle's side of two interfaces, so that callers can reach the running battle and
 * the scene changes through IBattleProgress and IScreenMoves alone.
 */
#pragma once
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "domain/ports/IBattleProgress.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/pet/UserPetModel.h"
#include "ui/main/IScreenMoves.h"

/// What the rules ask of the running battle.
class BattleProgress : public IBattleProgress {
public:
  // Works without a battle too, by way of the base class.
  Task<bool> SaveRepository(bool showConnect, bool forceServer, bool fakeConnect) override;
  Task<> StoryCheck(bool ignoreAutobattle) override;
  List<Ref<DataRewardItem>> GetAscendEventItems() override;
  // The hero and pets given replace those on the field; saving the choice is left to the caller.
  Task<> ReloadHeroAsync(Ref<UserCharacterModel> hero, List<Ref<UserPetModel>> pets) override;
};

/// The changes of scene that windows ask for.
class ScreenMoves : public IScreenMoves {
public:
  Task<> GiveUpAsync() override;
  Task<> MoveToSceneForSpecialWorld(int32_t world) override;
  Task<> MoveToSceneForDungeonBattle(Ref<DataDungeonBattle> dataDungeonBattle) override;
  Task<> ToCharacter(uint32_t heroUid) override;
  Task<> MoveToSceneForLeague(Ref<DataPvpBattleEntity> opponent) override;
  // Leads to a normal stage if the boss rush has closed meanwhile.
  Task<> MoveToSceneForBossRush() override;
};
