#pragma once
#include "domain/ports/Port.h"

class DataDungeonBattle;
class DataPvpBattleEntity;

/// The changes of scene that windows ask for: `IScreenMoves::Current().ToCharacter(uid)`. Where there are no scenes,
/// the wish is only noted in the log.
class IScreenMoves : public Port<IScreenMoves> {
public:
  /// Ends the running battle without a result, for the idle stage. One that has found its own end is left to it.
  virtual Task<> GiveUpAsync();
  virtual Task<> MoveToSceneForSpecialWorld(int32_t world);
  virtual Task<> MoveToSceneForDungeonBattle(Ref<DataDungeonBattle> dataDungeonBattle);
  virtual Task<> MoveToSceneForLeague(Ref<DataPvpBattleEntity> opponent);
  virtual Task<> ToCharacter(uint32_t heroUid);
  /// That of the ascension that has just been made.
  virtual Task<> MoveToSceneForBossRush();
};
