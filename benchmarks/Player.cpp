/*
 * Measures what the state of a late player costs without any battle: reading stats, working out
 * abilities and combat power, saving and loading. Each function builds a LatePlayer, which sets up
 * home, engine, domain and account in that order, and passes the work to SecondsOf for a median.
 * That figure is in seconds for one call, and each function turns it into its own unit.
 */
#include <cstdio>
#include <optional>

#include "Timing.h"
#include "base/App.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/rules/score/Formula.h"
#include "domain/session/AppDomain.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Memory.h"
#include "engine/data/Files.h"
#include "engine/runtime/Engine.h"
#include "framework/save/TemporaryHome.h"
#include "platform/Platform.h"
#include "tools/players/SamplePlayers.h"

namespace {

/// A game without screen or server, just after the late player's login.
struct LatePlayer {
  TemporaryHome Home;
  std::optional<Engine> Running{Options{.Headless = true, .Seed = 1}};
  Ref<UserCharacterModel> Hero;

  LatePlayer() {
    TemporaryHome::UseBuiltTables();
    App::CreateDomain(std::make_shared<Platform>(Platform::Options{.Folder = Files::HomeFolder() + "/platform"}));
    SamplePlayers::Make(E_SamplePlayer::Late);
    Hero = PlaySession::CurrentHero();
  }
  // The hero is let go first, while engine and domain still stand; the home folder, declared
  // first, outlasts them all.
  ~LatePlayer() {
    Hero = nullptr;
    Running.reset();
    App::CloseDomain();
  }
};

/// Keeps the compiler from dropping work whose result nobody reads.
template <class T>
void Use(const T& value) {
  // An empty instruction that claims to read the value's address and any memory, so the value has
  // to be worked out and stored.
  asm volatile("" : : "r"(&value) : "memory");
}

/// Of one call, in the median of 21 rounds. It takes no memory itself, so that what the calls take can be counted.
template <class Work>
double SecondsOf(int32_t callsPerRound, Work work) {
  std::array<double, 21> rounds;
  for (double& time : rounds) {
    time = MillisecondsOf([&] {
      for (int32_t i = 0; i < callsPerRound; ++i) work();
    });
  }
  std::ranges::sort(rounds);
  // The middle round, from milliseconds to seconds and then to one call: 2 ms for 20,000 calls
  // give 100 ns.
  return rounds[rounds.size() / 2] / 1000 / callsPerRound;
}

}  // namespace

void BenchHeroStat() {
  LatePlayer player;
  const DataCharacterHero& hero = *player.Hero->DataCharacter();
  // The difference to this at the end covers all rounds together, so even one allocation in a
  // single call would show.
  const int64_t before = Memory::Taken();
  const double sixStats = SecondsOf(20'000, [&] {
    Use(hero.Atk());
    Use(hero.Hp());
    Use(hero.Critical());
    Use(hero.AtkSpeed());
    Use(hero.DamageReduce());
    Use(hero.MoveSpeed());
  });
  // Each call reads six stats, so 100 ns for the call are 16.7 ns for one.
  std::printf("ns: %.1f, bytes allocated: %ld\n", sixStats / 6 * 1e9, long(Memory::Taken() - before));
}

void BenchHeroAbilities() {
  LatePlayer player;
  DataCharacterHero& hero = *player.Hero->DataCharacter();
  const double seconds = SecondsOf(50, [&] { hero.UpdateAbilitySkill(); });
  std::printf("ms: %.3f for %d abilities\n", seconds * 1e3, hero.Abilities().Count());
}

void BenchCombatPower() {
  LatePlayer player;
  const double seconds = SecondsOf(50, [&] { Use(App::Formula()->GetBattleRate(player.Hero->DataCharacter())); });
  std::printf("ms: %.3f\n", seconds * 1e3);
}

void BenchPlayerSave() {
  LatePlayer player;
  std::printf("ms: %.2f\n", SecondsOf(1, [] { New<RepositoryStoreLocal>()->UpdateWithSave(); }) * 1e3);
}

void BenchPlayerLoad() {
  LatePlayer player;
  // Each round puts a freshly loaded store in place; the hero below is asked for from the last of
  // them.
  const double stores = SecondsOf(1, [] { App::Repository()->Set(RepositoryStoreLocal::Load()); });
  const double hero = SecondsOf(1, [] { Use(PlaySession::CurrentHero()); });
  std::printf("ms: %.2f, and %.2f to build the hero\n", stores * 1e3, hero * 1e3);
}
