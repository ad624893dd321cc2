/*
 * Asks the running battle whether the hero may be changed, swaps its figure and sets automatic
 * play going again. The battle may be absent, so its existence is tested before it is used.
 */
#include "ui/hero/FightingHero.h"

#include <algorithm>

#include "base/App.h"
#include "base/device/FlashMemory.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/world/DataWorld.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/Waits.h"
#include "framework/popup/PopupManager.h"
#include "master/PopupExtension.h"

bool FightingHero::IsOnIdleStage() {
  return !BattleManager::IsExist() || BattleManager::Instance()->DataWorld()->IsParkingStage();
}

bool FightingHero::RefusesChange(E_Localize onBossStage, E_Localize inAutoBattle) {
  if (IsOnIdleStage() && !App::FlashMemory()->AutoBattle) return false;
  // Away from the idle stage the boss text wins, even when the automatic battle is on as well.
  PopupExtension::ShowOk(App::Popup(), IsOnIdleStage() ? inAutoBattle : onBossStage).Forget();
  return true;
}

Task<> FightingHero::RebuildAsync(Ref<UserCharacterModel> hero) {
  if (!BattleManager::IsExist()) co_return;
  auto players = BattleManager::Instance()->PlayerManager();
  // Read before the swap, because ControlHero() gives the new figure afterwards. 250 left stays
  // 250, and 0 becomes 1.
  const int64_t hp = players->ControlHero()->Status()->GetHpInfo().Hp;
  co_await players->ChangeHero(hero->DataCharacter());
  players->ControlHero()->Status()->SetHp(std::max<int64_t>(hp, 1));
}

Task<> FightingHero::ResumeAutoPlayAsync() {
  co_await NextFrame();
  if (auto& battle = BattleManager::Instance()) battle->CheckAutoButton();
}
