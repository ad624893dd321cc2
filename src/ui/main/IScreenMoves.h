#pragma once
#include "domain/session/SceneParam.h"

class DataDungeonBattle;

/// The changes of scene that windows ask for. The app puts its own in place; this form only notes the wish in the log.
class IScreenMoves : public Object {
public:
  /// Never null.
  static const Ref<IScreenMoves>& Get();
  /// Null brings this form back.
  static void Set(Ref<IScreenMoves> moves);

  virtual Task<> MoveToSceneForNormalStage(bool isLastLose, E_StartPanel startPanel);
  virtual Task<> MoveToSceneForSpecialWorld(int32_t world);
  virtual Task<> MoveToSceneForDungeonBattle(Ref<DataDungeonBattle> dataDungeonBattle);
  virtual Task<> ToCharacter(uint32_t heroUid);
  /// Leaves the running battle for the one that these parameters describe.
  virtual Task<> LoadBattleScene(Ref<SceneParam> param);
};
