/*
 * Passes requests from the rules and the windows on to the battle that is running. BattleProgress
 * looks for the battle first and, where there is none, falls back to the base class, an empty list
 * or doing nothing. The moves that go through BattleFlow::Current() take a running battle for
 * granted; those to the hero screen and to the boss rush don't use it.
 */
#include "app/battle/BattlePorts.h"

#include "app/battle/BattleStartUseCase.h"
#include "app/flow/BattleFlow.h"
#include "app/flow/BattleStart.h"
#include "app/flow/ending/GameOver.h"
#include "app/flow/ending/SceneMoves.h"
#include "app/scene/SceneMove.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missions/EventPassManager.h"
#include "battle/root/BattleManager.h"
#include "battle/skill/active/ActiveSkillRow.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/league/DataPvpBattle.h"
#include "ui/equipment/SideEquipBoxView.h"
#include "ui/main/BattleUI.h"

Task<bool> BattleProgress::SaveRepository(bool showConnect, bool forceServer, bool fakeConnect) {
  if (!BattleManager::IsExist()) return IBattleProgress::SaveRepository(showConnect, forceServer, fakeConnect);
  return BattleManager::Instance()->SaveRepository(showConnect, forceServer, fakeConnect);
}

Task<> BattleProgress::StoryCheck(bool ignoreAutobattle) {
  if (auto& flow = BattleFlow::Current()) co_await flow->Start().StoryCheck(ignoreAutobattle);
}

List<Ref<DataRewardItem>> BattleProgress::GetAscendEventItems() {
  if (!BattleManager::IsExist()) return {};
  return BattleManager::Instance()->EventPassManager()->GetAscendEventItems();
}

// Swaps the squad in the running battle. The old pets go first and the new ones come after the
// hero, because each is placed where the new hero stands. StartPet waits until all of them exist,
// and the skill row is bound again since ControlHero has changed.
Task<> BattleProgress::ReloadHeroAsync(Ref<UserCharacterModel> hero, List<Ref<UserPetModel>> pets) {
  const Handle<BattleFlow> flow = BattleFlow::Current();
  if (!flow) co_return;
  auto players = flow->Battle()->PlayerManager();
  players->ClearPet();
  co_await players->ChangeHero(hero->DataCharacter());
  for (auto pet : pets) {
    // Null entries in the list are skipped.
    if (pet) co_await players->CreatePetAsync(pet->Data(), players->ControlHero()->GetNode().Position());
  }
  players->StartPet();
  flow->Battle()->ActiveSkills()->Initialize(players->ControlHero());
  co_await flow->Ui()->SideEquipBoxView()->UpdateAsync();
  flow->Battle()->CheckAutoButton();
}

Task<> ScreenMoves::GiveUpAsync() { return BattleFlow::Current()->Over().GiveUpAsync(); }

Task<> ScreenMoves::MoveToSceneForSpecialWorld(int32_t world) {
  return BattleFlow::Current()->Scenes().MoveToSceneForSpecialWorld(world);
}

Task<> ScreenMoves::MoveToSceneForDungeonBattle(Ref<DataDungeonBattle> dataDungeonBattle) {
  return BattleFlow::Current()->Scenes().MoveToSceneForDungeonBattle(std::move(dataDungeonBattle));
}

Task<> ScreenMoves::ToCharacter(uint32_t heroUid) { co_return SceneMove::ToCharacter(heroUid); }
Task<> ScreenMoves::MoveToSceneForLeague(Ref<DataPvpBattleEntity> opponent) {
  return BattleFlow::Current()->Scenes().MoveToSceneForLeague(std::move(opponent));
}

// Asks for no mode: BattleStartAsync itself picks the boss rush while that has time left, and
// otherwise the last normal stage.
Task<> ScreenMoves::MoveToSceneForBossRush() {
  return New<BattleStartUseCase>()->BattleStartAsync(false, false, E_StartPanel::None);
}
