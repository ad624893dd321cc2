/*
 * Creates the parts of a battle's flow and publishes the flow as the current one. SendLeaving
 * repeats its signal until nobody listens, so every listener has to end its subscription in
 * response or the loop never finishes.
 */
#include "app/flow/BattleFlow.h"

#include "app/flow/AutoBattle.h"
#include "app/flow/BattleReactions.h"
#include "app/flow/BattleStart.h"
#include "app/flow/ServerWatch.h"
#include "app/flow/StageWiring.h"
#include "app/flow/ending/GameOver.h"
#include "app/flow/ending/ModeResults.h"
#include "app/flow/ending/SceneMoves.h"
#include "app/flow/ending/StageClear.h"
#include "app/flow/ending/StageMoves.h"
#include "battle/root/BattleManager.h"

// Each part receives the flow while it is still being built. The battle and UI are already set,
// but parts declared later are not, so a part's constructor mustn't reach for them.
BattleFlow::BattleFlow(Ref<BattleManager> battle, Handle<BattleUI> ui)
    : _battle(std::move(battle)),
      _ui(std::move(ui)),
      _reactions(New<BattleReactions>(*this)),
      _wiring(New<StageWiring>(*this)),
      _start(New<BattleStart>(*this)),
      _auto(New<AutoBattle>(*this)),
      _server(New<ServerWatch>(*this)),
      _clear(New<StageClear>(*this)),
      _over(New<GameOver>(*this)),
      _results(New<ModeResults>(*this)),
      _stages(New<StageMoves>(*this)),
      _scenes(New<SceneMoves>(*this)) {
  _current = this;
}

BattleFlow::~BattleFlow() = default;

/// Whoever goes on at this may come to a further wait.
void BattleFlow::SendLeaving() const {
  while (_subjectLeaving.HasSubscribers()) _subjectLeaving.Send();
}
