#pragma once
#include <functional>

#include "battle/root/BattleManager.h"

class Engine;
class GoCharacterEnemy;
class GoCharacterHero;
class Scene;
class SceneParam;

/// A battle without the game's screen and flow, in a scene of its own, for tests and benchmarks. The player must be
/// logged in. It is built and started by the steps that the game takes; at its end the field just stands.
class FieldRun {
public:
  struct Setup {
    int32_t World = 1, Stage = 1;
    bool Boss = false, Waves = true;
    bool Overlay = false;  ///< Gauges and numbers.
    int32_t StepsPerSecond = 60;
    std::function<void(SceneParam&)> Prepare;
    std::string Scenery;  ///< A scene in place of the stage's own.
  };

  FieldRun(Engine& engine, const Setup& setup);
  ~FieldRun();
  FieldRun(const FieldRun&) = delete;

  /// Leaves the present battle as the game would, and starts another.
  void Open(const Setup& setup);
  void Close();

  BattleManager& Battle() const { return *_battle; }
  BattleManager* operator->() const { return &*_battle; }
  /// The controlled one.
  Handle<GoCharacterHero> Hero() const;
  /// An enemy of this row, which acts at once.
  Handle<GoCharacterEnemy> Spawn(const std::string& enemyKey, Vec3 position, int32_t level = 1);

  bool IsComplete() const { return _isComplete; }
  /// All heroes are dead, or the time is up.
  bool IsLost() const { return _isLost; }

  // ---- Time, in real seconds
  void Step(bool draws = false);
  void Play(double seconds);
  /// Throws where it takes longer.
  void PlayUntil(const std::function<bool()>& condition, double mostSeconds = 120);
  template <class T>
  T Run(Task<T> task) {
    PlayUntil([&] { return task.IsDone(); });
    return task.operator co_await().await_resume();
  }

  // ---- Fingers, in the middle of the screen
  /// Holds the stick in this direction, y up, and lets go.
  void Drag(Vec2 direction, double seconds);
  void DoubleTap();

  /// Needs an engine that draws.
  void Picture(const std::string& pngFile);

private:
  Engine& _engine;
  Ref<Scene> _scene;
  Ref<BattleManager> _battle;
  double _step = 1.0 / 60;
  bool _isComplete = false, _isLost = false;
};
