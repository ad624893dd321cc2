#pragma once
#include "TestGame.h"
#include "battle/Battle.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "ui/Ui.h"
#include "ui/main/BattleUI.h"

/// The real game on the idle stage, with nothing in front of the main screen.
class MainScreen : public TestGame {
public:
  explicit MainScreen(Step start = Starts::FirstWorldBattle) : TestGame({.Start = std::move(start)}) {
    Starts::SkipStory(*this);
  }

  static BattleUI& Ui() { return *BattleUI::Instance(); }
  static BattleManager& Battle() { return *BattleManager::Instance(); }
  static Handle<GoCharacterHero> Hero() { return Battle().PlayerManager()->ControlHero(); }
};
