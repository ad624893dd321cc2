/*
 * Measures a battlefield without the windows of the game: a plain stage, a crowd of monsters under
 * a rain of arrows, the picking of abilities and the opening of a stage. BenchField brings up a
 * home folder, an engine, a server and a player, then a FieldRun on top of them. Crowd fills such
 * a field, keeps the number of arrows constant and counts shots and hits. Most results are
 * processor time of the calling thread; pictures and the stage start go by the clock on the wall.
 */
#include <algorithm>
#include <cstdio>
#include <ctime>

#include "Timing.h"
#include "app/GameTypes.h"
#include "base/App.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missile/MissileManager.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleUtil.h"
#include "domain/data/ability/DataCharacterAbility.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/session/AppDomain.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Random.h"
#include "engine/data/Files.h"
#include "engine/runtime/Engine.h"
#include "framework/save/TemporaryHome.h"
#include "master/ability/EquipSkillTableMaster.h"
#include "master/attack/MissileScriptMaster.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_AbilitySkillType.h"
#include "services/Services.h"
#include "tools/driver/PlayerSetUp.h"
#include "tools/field/FieldRun.h"

namespace {

/// Of this thread on the processor: what else the machine does counts less.
template <class Work>
double WorkingMillisecondsOf(Work work) {
  // Milliseconds from both parts of the time: 2 s and 500,000,000 ns give 2500.
  const auto now = [] {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return 1e3 * double(time.tv_sec) + 1e-6 * double(time.tv_nsec);
  };
  const double start = now();
  work();
  return now() - start;
}

/// A new player on the first stage.
class BenchField {
public:
  explicit BenchField(const FieldRun::Setup& setup, bool draws = false)
      : _engine(std::in_place, Options{.Headless = !draws, .Seed = 1, .Offscreen = draws}) {
    TemporaryHome::UseBuiltTables();
    RegisterGameTypes();
    // Opening the domain is asynchronous and goes on while the engine steps, so the engine is
    // stepped without drawing until it's done.
    for (auto opening = PlayerSetUp::OpenDomainAsync(_server->Address()); !opening.IsDone();) _engine->Step(false);
    App::Repository()->Set(PlayerSetUp::StartingSave());
    _run.emplace(*_engine, setup);
  }
  ~BenchField() {
    // The run goes before the server and the engine it was built on, and the domain is closed
    // after them. The home folder, the first member declared, is released last, when nothing uses
    // its files any more.
    _run.reset();
    _server.reset();
    _engine.reset();
    App::CloseDomain();
  }
  FieldRun* operator->() { return &*_run; }

private:
  TemporaryHome _home;
  std::optional<Engine> _engine;
  // Takes its folder from the home folder, so it must stay declared below _home, which sets that
  // up.
  std::optional<Services> _server{Services::Options{.DataFolder = Files::HomeFolder() + "/server"}};
  std::optional<FieldRun> _run;
};

/// Monsters of four minds that nothing kills go for a hero whom nothing hurts. Arrows start anywhere and cross a field
/// of 30 × 30 at 8 units a second, through one monster and into the next; each that ends is replaced.
class Crowd {
public:
  Crowd(int monsters, int missiles, bool draws)
      : _field({.Waves = false, .Overlay = draws, .Scenery = "OpenField"}, draws), _missiles(missiles) {
    _field->Hero()->SetInvincibilityMode(true);
    const char* kinds[] = {"Goblin", "GoblinArcher", "Slime", "Bat"};
    // The four kinds take turns: monsters 0, 4, 8 and so on are goblins.
    for (int i = 0; i < monsters; ++i) _field->Spawn(kinds[i % 4], Anywhere())->Reinforce(1, 1e6f);

    // A clone, so that the changes below don't reach the row of the table that others read.
    auto arrow = MissileMaster::Get("Arrow")->Clone();
    // The table counts in hundredths: 800 is the 8 units a second of this crowd.
    arrow->SpeedStartMin = arrow->SpeedStartMax = 800;
    arrow->LifeTime = 3;
    _script = DataMissileScript::Extension::CreateCustom(New<DataMissile>(arrow));
    _script->Scripts().First()->ScriptMaster->MissilePerShot = 1;
    // Loads what the arrows need before the first shot, so that loading isn't timed.
    _field->Run(_field->Battle().MissileManager()->PreloadAsync(_script->Scripts()));
    _shooter = _field->Battle().Util()->CreateMissileShooter(E_Team::Player, nullptr);
    _shooter->OnHitConfirmEvent().Subscribe(_shooter.get(), [this](auto&&...) { ++Hits; });
    _damage = _field->Hero()->GetDamageParam(1);
    // Four seconds at 60 frames a second let the arrows fill the field and the monsters reach the
    // hero. The counters then start from zero, so they cover just what is stepped afterwards.
    for (int i = 0; i < 240; ++i) Step(false);
    Hits = Shots = 0;
  }

  /// The hero takes so many abilities that are passive skills, the same ones each time. Gives the median time of a
  /// pick.
  double Pick(int count) {
    auto deck = EquipSkillTableMaster::By<&EquipSkillTableMaster::GroupKey>(100001).Copy();
    // A fixed seed on a copy of the deck: the same order in each run, and the table itself stays
    // as it was.
    Random(1).Shuffle(deck.Items());
    Timings times;
    for (auto& card : deck) {
      auto ability = DataCharacterAbility::Create(card->TargetId);
      // Active skills and cards that aren't hero skills are passed over without being timed, so
      // the count covers passive picks alone.
      if (ability->SkillType() != E_AbilitySkillType::HeroSkill || ability->IsActiveSKill()) continue;
      times.Time([&] { _field->Hero()->DataHero()->AddSelectRandomAbility(ability); });
      if (times.Count() == count) break;
    }
    return times.Median();
  }

  void Step(bool draws) {
    // The number in flight is read once and then counted up here, so the loop shoots just what is
    // missing even if a new arrow isn't listed at once: with 1490 of 1500 flying, ten shots.
    for (auto flying = int(_field->Battle().MissileManager()->FieldMissiles().size()); flying < _missiles; ++flying) {
      Vec3 direction = Rotate(AngleAxis(_random.Range(0.0f, 360.0f), Up), Forward);
      _shooter->ShootAsync(Anywhere() + Up, direction, _script, _damage).Forget();
      ++Shots;
    }
    _field->Step(draws);
  }

  /// In the median of some seconds.
  double MillisecondsAFrame() {
    std::array<double, Rounds> rounds;
    for (double& time : rounds) {
      time = WorkingMillisecondsOf([&] {
        for (int i = 0; i < FramesARound; ++i) Step(false);
      });
    }
    // Of 15 sorted rounds the one at index 7 is the median; divided by its 30 frames, it gives one
    // frame. A few disturbed rounds don't move it.
    std::ranges::sort(rounds);
    return rounds[Rounds / 2] / FramesARound;
  }

  static constexpr int Rounds = 15, FramesARound = 30;
  int Hits = 0, Shots = 0;

private:
  Vec3 Anywhere() { return {_random.Range(-14.0f, 14.0f), 0, _random.Range(-14.0f, 14.0f)}; }

  BenchField _field;
  int _missiles;
  Random _random{1};
  Ref<DataMissileScript> _script;
  Ref<MissileShooter> _shooter;
  Ref<DamageParameter> _damage;
};

}  // namespace

void BenchStageFrame() {
  // 18,000 frames, which Play takes as 300 seconds.
  constexpr int frames = 5 * 60 * 60;
  BenchField field({});
  field->Hero()->SetInvincibilityMode(true);
  const double time = WorkingMillisecondsOf([&] { field->Play(frames / 60.0); });
  std::printf("ms a frame: %.3f, with %d kills in five minutes\n", time / frames, field->Battle().MonsterKill());
}

void BenchCrowd(int monsters, int missiles, bool tellsLoad) {
  Crowd crowd(monsters, missiles, false);
  std::printf("ms a frame: %.3f", crowd.MillisecondsAFrame());
  // 15 rounds of 30 frames make 450, the frames since the counters were cleared. The divisions
  // below are of whole numbers: 1000 hits show as 2 in each.
  constexpr int frames = Crowd::Rounds * Crowd::FramesARound;
  if (tellsLoad) std::printf(", with %d shots and %d hits in each", crowd.Shots / frames, crowd.Hits / frames);
  std::puts("");
}

void BenchCrowdWithSkills() {
  // This crowd is gone at the end of the line, before the second is built, so two fields never
  // stand side by side. Both start from the same seeds, and the picks make the difference.
  const double without = Crowd(200, 1500, false).MillisecondsAFrame();
  Crowd crowd(200, 1500, false);
  crowd.Pick(60);
  const double with = crowd.MillisecondsAFrame();
  std::printf("times as much: %.2f, %.3f ms a frame against %.3f\n", with / without, with, without);
}

void BenchPick() { std::printf("ms: %.3f\n", Crowd(200, 1500, false).Pick(60)); }

void BenchCrowdPictures() {
  constexpr int pictures = 60;
  Crowd crowd(200, 1500, true);
  for (int i = 0; i < pictures / 2; ++i) crowd.Step(true);  // each shader is built when it is first needed
  double time = 0;
  // Two clocks around the same work: the inner one gives the time that passed, the outer one what
  // this thread spent on the processor. Waiting for the drawing adds to the first and hardly to
  // the second.
  const double own = WorkingMillisecondsOf([&] {
    time = MillisecondsOf([&] {
      for (int i = 0; i < pictures; ++i) crowd.Step(true);
      (void)RenderWorld::Capture();  // waits for the last
    });
  });
  std::printf("pictures a second: %.0f, %.1f ms of the main thread's work in each\n", 1000 * pictures / time,
              own / pictures);
}

void BenchStageStart() {
  BenchField field({});
  // Closes the stage that the constructor opened, outside the time, so that a whole opening with
  // its first step is measured.
  field->Close();
  const double time = MillisecondsOf([&] {
    field->Open({.Stage = 2});
    field->Step();
  });
  std::printf("ms: %.1f\n", time);
}
