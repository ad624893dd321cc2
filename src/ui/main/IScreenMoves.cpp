/*
 * Gives each change of scene a default that logs a warning and finishes, so that callers can await
 * it even where no scenes exist.
 */
#include "ui/main/IScreenMoves.h"

#include "domain/data/league/DataPvpBattle.h"
#include "domain/data/world/DataDungeonBattle.h"
#include "engine/core/Log.h"

namespace {
// The `co_return` makes this a coroutine, whose task callers can await; the text is taken by
// value, so the coroutine owns it.
Task<> NoteMissingScene(std::string where) {
  LogWarning("There is no way from here to " + where);
  co_return;
}
}  // namespace

Task<> IScreenMoves::GiveUpAsync() { return NoteMissingScene("the normal stage"); }
Task<> IScreenMoves::MoveToSceneForSpecialWorld(int32_t) { return NoteMissingScene("a special world"); }
Task<> IScreenMoves::MoveToSceneForDungeonBattle(Ref<DataDungeonBattle>) { return NoteMissingScene("a dungeon"); }
Task<> IScreenMoves::MoveToSceneForLeague(Ref<DataPvpBattleEntity>) { return NoteMissingScene("the arena"); }
Task<> IScreenMoves::ToCharacter(uint32_t) { return NoteMissingScene("a hero's scene"); }
Task<> IScreenMoves::MoveToSceneForBossRush() { return NoteMissingScene("the boss rush"); }
