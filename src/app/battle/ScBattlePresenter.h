#pragma once
#include "app/battle/StageLook.h"
#include "app/scene/ScenePresenterBase.h"
#include "battle/rules/BattleBreakEventHandler.h"
#include "engine/ui/Canvas.h"
#include "ui/main/BattleUI.h"

class BattleFlow;
class BattleManager;
class SceneParam;

/// Hosts one battle in a stage's scene, to which the prefab "BattleSceneCore" brings it with the screen. The scene has
/// the camera and the paths.
class ScBattlePresenter : public ScenePresenterBase {
public:
  ScBattlePresenter();
  ~ScBattlePresenter() override;

  using ScenePresenterBase::InitializeAsync;
  Task<> InitializeAsync(Ref<SceneParam> param, std::string sceneFile);
  /// Builds the battle. It starts when the scene has opened.
  Task<> FinishOpenAsync() override;
  Task<> SceneOutStartAsync() override;
  std::vector<Handle<Canvas>> CanvasesBehindAdverts() const override;

  float CameraSize = 11;
  FIELDS(_look, _ui, _battleBreak, CameraSize)

protected:
  void OnDestroy() override;

private:
  Task<> StartAsync();
  void CheckDailyReset();

  Handle<StageLook> _look;
  Handle<BattleUI> _ui;
  Handle<BattleBreakEventHandler> _battleBreak;

  Ref<SceneParam> _sceneParam;
  std::string _sceneFile;
  Ref<BattleManager> _battle;
  Ref<BattleFlow> _flow;
  int32_t _secondsSinceReset = 0;
};
