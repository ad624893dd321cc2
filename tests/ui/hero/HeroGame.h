#pragma once
#include "app/flow/BattleFlow.h"
#include "app/flow/BattleGame.h"
#include "app/flow/ending/SceneMoves.h"
#include "base/App.h"
#include "battle/Battle.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "domain/TestRows.h"
#include "domain/session/PlaySession.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataEntity.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Task.h"
#include "master/config/ContentsControlMaster.h"
#include "master/text/Localize.h"
#include "tools/driver/Starts.h"
#include "ui/Purse.h"

enum class E_Localize : int32_t;

/// The real game on the idle stage, for a player whose purse the test fills.
class HeroGame : public TestGame, public Purse {
public:
  explicit HeroGame(Step start = Starts::FirstWorldBattle) : TestGame({.Start = std::move(start)}) {
    Starts::SkipStory(*this);
    // Stories that are due would come between the taps.
    for (auto& row : ContentsControlMaster::GetList()) User()->AddStoryStamp(row->StoryStamp);
  }

  static Ref<UserDataModel> User() { return PlaySession::CurrentUser(); }
  static Ref<UserCharacterModel> Model() { return PlaySession::CurrentHero(); }
  static BattleManager& Battle() { return *BattleManager::Instance(); }
  static Handle<GoCharacterHero> OnField() { return Battle().PlayerManager()->ControlHero(); }

  void OpenPanel() {
    Tap("heroTab");
    Wait(0.5);
  }
  /// Whether the message of this key shows; it is tapped away.
  bool Told(E_Localize key) {
    Settle();
    if (!Shows(Localize::Get(key))) return false;
    Tap("ok");
    return true;
  }
};

/// The same after two worlds, with which ascension opens.
class AscensionGame : public HeroGame {
public:
  AscensionGame() {
    auto& saved = User()->Saved();
    saved.BestRecordWorld = 2;
    saved.BestRecordStageIndex = 10;
    const Handle<BattleManager> before = BattleManager::Instance();
    BattleFlow::Current()->Scenes().MoveToSceneForNormalStage(false, E_StartPanel::None).Forget();
    WaitUntil([&] { return !before; }, 20, "the next battle");
    Starts::WaitForBattle(*this);
  }
};
