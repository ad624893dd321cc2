#pragma once
#include "battle/Battle.h"
#include "engine/core/Subject.h"
#include "engine/scene/Scenes.h"
#include "ui/Ui.h"

class AutoBattle;
class BattleManager;
class BattleReactions;
class BattleStart;
class BattleUI;
class GameOver;
class ModeResults;
class SceneMoves;
class ServerWatch;
class StageClear;
class StageMoves;
class StageWiring;

/// Leads one battle from its set-up to the next: between the field, which knows no window, and the screen. The scene's
/// presenter owns it; its parts reach each other through it.
class BattleFlow : public Object {
public:
  /// Empty outside a battle's scene.
  static const Handle<BattleFlow>& Current() { return _current; }

  BattleFlow(Ref<BattleManager> battle, Handle<BattleUI> ui);
  ~BattleFlow() override;

  const Ref<BattleManager>& Battle() const { return _battle; }
  const Handle<BattleUI>& Ui() const { return _ui; }

  BattleReactions& Reactions() const { return *_reactions; }
  StageWiring& Wiring() const { return *_wiring; }
  BattleStart& Start() const { return *_start; }
  AutoBattle& Auto() const { return *_auto; }
  ServerWatch& Server() const { return *_server; }
  StageClear& Clear() const { return *_clear; }
  GameOver& Over() const { return *_over; }
  ModeResults& Results() const { return *_results; }
  StageMoves& Stages() const { return *_stages; }
  SceneMoves& Scenes() const { return *_scenes; }

  /// The player leaves the game or goes to the title: what has been decided is to be settled in this call.
  Observable<>& OnLeaving() { return _subjectLeaving; }
  void SendLeaving() const;

  /// The scene file in which the stages are played.
  std::string CurrentStagePrefab;

private:
  static inline Handle<BattleFlow> _current;

  Subject<> _subjectLeaving;
  Ref<BattleManager> _battle;
  Handle<BattleUI> _ui;
  Ref<BattleReactions> _reactions;
  Ref<StageWiring> _wiring;
  Ref<BattleStart> _start;
  Ref<AutoBattle> _auto;
  Ref<ServerWatch> _server;
  Ref<StageClear> _clear;
  Ref<GameOver> _over;
  Ref<ModeResults> _results;
  Ref<StageMoves> _stages;
  Ref<SceneMoves> _scenes;
};
