/*
 * Sets up a battle step by step, then lets the caller play it by advancing the engine in fixed
 * steps and sending touches. Asynchronous work is finished by Run, which keeps stepping the engine
 * until the task is done, so loading, spawning and closing can all let time pass. Open closes the
 * former battle first, and event subscriptions made there set the two result flags. Those flags
 * only record the outcome; stepping goes on as before.
 */
#include "tools/field/FieldRun.h"

#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleUtil.h"
#include "battle/rules/BattleClock.h"
#include "battle/stage/StageManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/BattleCamera.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "domain/data/room/DataStageRoomBattle.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/SceneParam.h"
#include "engine/runtime/Engine.h"
#include "engine/ui/input/Pointer.h"
#include "framework/ui/EventTriggerHandler.h"

namespace {
constexpr float fieldCameraSize = 11;

Vec2 ScreenMiddle() { return Vec2(Interface::ScreenSize()) * 0.5f; }
}  // namespace

FieldRun::FieldRun(Engine& engine, const Setup& setup) : _engine(engine) { Open(setup); }

// Unlike Close, this runs no tasks and so neither steps the engine nor meets the exception of
// PlayUntil, which must not leave a destructor.
FieldRun::~FieldRun() {
  if (!_battle) return;
  _scene->Top().DestroyChildren();
  _battle->Clear();
}

void FieldRun::Open(const Setup& setup) {
  Close();
  // Set after Close, so the old battle leaves at its own rate, and before the first Run below,
  // which already plays steps of this length.
  _step = 1.0 / setup.StepsPerSecond;
  Time::SetFixedStep(float(_step));
  _isComplete = _isLost = false;

  auto param = New<SceneParam>();
  Run(param->InitializeNormalStageAsync(setup.World, setup.Stage));
  // The boss flag and Prepare have to come before the scene is chosen and the managers are made,
  // because both read param.
  if (setup.Boss) param->DataWorld->SetBossStage();
  if (setup.Prepare) setup.Prepare(*param);

  _scene = Run(
      Scenes::LoadAsync(setup.Scenery.empty() ? param->DataWorld->DataStageBattle()->StagePrefab() : setup.Scenery));
  Scenes::SetActive(_scene);
  auto camera = _scene->Top().GetBelow<BattleCamera>();
  camera->Initialize(fieldCameraSize);
  auto screen = Prefab::Load("Prefab/Battle/BareScreen")->CopyTo(_scene->Top());

  _battle = New<BattleManager>();
  auto& field = _battle->Field();
  Run(field.MakeManagersAsync(param, New<BattleUtil>(camera->Camera()), camera, screen,
                              screen->GetBelow<EventTriggerHandler>()));
  if (setup.Overlay) {
    auto overlay = Prefab::Load("Prefab/UI/Field/FieldOverlay")->CopyTo(*screen)->Get<FieldOverlay>();
    Run(overlay->InitializeAsync(camera->Camera(), _battle->PrefabCache(), _battle->UI()));
    _battle->SetOverlay(overlay);
  }
  Run(field.MakeStageAsync());
  field.WireStage(param->DataWorld->DataStageBattle());
  field.FinishSetUp();

  // Subscribed before the field starts, so that an early end isn't missed.
  _battle->OnStageComplete().Subscribe(&*screen, [this] { _isComplete = true; });
  _battle->OnAllDead().Subscribe(&*screen, [this] { _isLost = true; });
  _battle->OnTimeUp().Subscribe(&*screen, [this] {
    _isLost = true;
    _battle->Clock().FreezeForTimeout();
  });
  field.Start(0);
  if (!setup.Waves) _battle->Stage()->Stop();
  _battle->SendGameStart();
}

void FieldRun::Close() {
  if (!_battle) return;
  _battle->Field().ReserveSceneMove();
  // The engine is stepped while these tasks run, so _battle is let go only after both have
  // finished.
  Run(_battle->Field().ReleaseForSceneMove());
  Run(Scenes::UnloadAsync(std::exchange(_scene, nullptr)));
  std::exchange(_battle, nullptr)->Clear();
}

Handle<GoCharacterHero> FieldRun::Hero() const { return _battle->PlayerManager()->ControlHero(); }

Handle<GoCharacterEnemy> FieldRun::Spawn(const std::string& enemyKey, Vec3 position, int32_t level) {
  auto data = _battle->DataWorld()->DataStageBattle()->GetMonster(enemyKey, level);
  auto enemy = Run(_battle->EnemyManager()->CreateEnemyForEditor(data, position));
  // The target is set before the logic starts, so the enemy has one from its first action. The
  // logic's task is not awaited, as it goes on while the caller plays.
  enemy->SetTarget(Hero());
  enemy->StartLogicAsync().Forget();
  return enemy;
}

void FieldRun::Step(bool draws) { _engine.Step(draws, _step); }

void FieldRun::Play(double seconds) {
  // Rounds to whole steps, but plays at least one: at 60 steps a second, 0.5 gives 30, and 0.001
  // would round to 0 and gives 1.
  for (int64_t steps = std::max<int64_t>(1, std::llround(seconds / _step)); steps > 0; --steps) Step();
}

void FieldRun::PlayUntil(const std::function<bool()>& condition, double mostSeconds) {
  // The condition is tested before each step, so one that already holds costs no time. The limit
  // is looked at only when the condition has failed, so success on the last step still counts.
  for (double end = Time::Now(Clock::Real) + mostSeconds; !condition(); Step()) {
    if (Time::Now(Clock::Real) > end) throw std::runtime_error("the field has been played in vain");
  }
}

void FieldRun::Drag(Vec2 direction, double seconds) {
  Vec2 end = ScreenMiddle() + Normalize(direction) * 200.0f * Interface::ScreenScale();
  Pointer::Down(0, ScreenMiddle());
  // The press gets a step of its own before the finger moves, so a drag of one second at 60 steps
  // takes 61. No step follows the release.
  Step();
  Pointer::Move(0, end);
  Play(seconds);
  Pointer::Up(0, end);
}

void FieldRun::DoubleTap() {
  for (int tap = 0; tap < 2; ++tap) {
    Pointer::Tap(ScreenMiddle());
    // Each tap falls in its own step, so the two are not merged into one frame.
    Step();
  }
}

void FieldRun::Picture(const std::string& pngFile) {
  // Other steps don't draw by default, so one drawn step is needed for the capture to show the
  // present state.
  Step(true);
  if (!RenderWorld::Capture().Save(pngFile)) throw std::runtime_error(pngFile + " can't be written");
}
