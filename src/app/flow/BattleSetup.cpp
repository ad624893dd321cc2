/*
 * Runs the set-up as one chain of awaited steps, in which each relies on what the earlier ones
 * have made. Managers come first, then the interface, then the stage with its treasures, and last
 * the stage's own initialization. The reactions are subscribed in two portions between these
 * steps.
 */
#include "app/flow/BattleSetup.h"

#include "app/flow/AutoBattle.h"
#include "app/flow/BattleFlow.h"
#include "app/flow/BattleReactions.h"
#include "app/flow/StageWiring.h"
#include "base/App.h"
#include "battle/missions/EventPassManager.h"
#include "battle/missions/MissionManager.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/view/BattleCamera.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/treasure/UserTreasureRepository.h"
#include "ui/main/BattleUI.h"
#include "ui/main/controls/ScreenSaverView.h"
#include "ui/main/side/SideNotificationView.h"

Task<> BattleSetup::InitializeAsync(Ref<SceneParam> sceneParam, Handle<BattleCamera> battleCamera) {
  BattleField& field = _battle->Field();
  co_await field.MakeManagersAsync(sceneParam, New<BattleUtil>(battleCamera->Camera()), battleCamera, &_ui->GetNode(),
                                   _ui->TouchEventHandler());
  App::ScreenSaver()->SetStageText(*World());
  co_await _battle->EventPassManager()->InitializeAsync(_battle, User());
  co_await _ui->InitailzeAsync(_battle);
  // Subscribed before the stage is made, so that a window or a pause of the app during the loading
  // is already answered.
  _flow->Reactions().WatchScreen();
  _flow->Reactions().WatchApp();

  co_await field.MakeStageAsync();
  co_await _ui->SideNotification()->InitializeAsync(App::Repository()->Treasure()->GetAll());
  _flow->Auto().Initialize();
  // Comes later than the other two because it subscribes to the field's drops and to the side
  // view, which has just been filled with the stored treasures.
  _flow->Reactions().WatchPlayer();
  _flow->Wiring().WatchBattle();
  co_await _battle->Mission()->InitializeAsync(_battle, User());

  co_await _flow->Wiring().BattleInitializeAsync(World()->DataStageBattle());
  field.FinishSetUp();
  _flow->Reactions().Rest();  // before the start tells anything to nobody
  _ui->InitializeBattlePost().Forget();
}
