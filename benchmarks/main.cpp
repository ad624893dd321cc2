/*
 * Runs the benchmarks from the command line. Without arguments it goes through the whole table,
 * and with one argument through the rows that match it; each row runs in a forked child, whose
 * exit status decides whether it counts as run. Two longer forms skip the table and run one scene
 * with given sizes directly in this process. The aims are only printed for the reader, so a missed
 * aim does not change the exit code.
 */
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>

// Each stands in a .cpp file of its own and prints its result.
void BenchAwaits();
void BenchEvents();
void BenchContacts(int missiles);
void BenchPaths();
void BenchDrawing();
void BenchList();
void BenchEquipmentOpen();
void BenchEquipmentTab();
void BenchEquipmentFusion();
void BenchEquipmentLevels();
void BenchTables();
void BenchSave();
void BenchEnemies();
void BenchHeroStat();
void BenchHeroAbilities();
void BenchCombatPower();
void BenchPlayerSave();
void BenchPlayerLoad();
void BenchStageFrame();
void BenchCrowd(int monsters, int missiles, bool tellsLoad);
void BenchCrowdWithSkills();
void BenchPick();
void BenchCrowdPictures();
void BenchStageStart();
void BenchBattleStart();
void BenchBattleFrame();
void BenchBattlePictures();
void BenchHeroPanel();
void BenchAnotherHero();
void BenchHeroPictures();
void BenchRankingPanel();
void BenchRaidResult();
void BenchLongestFrame();
void BenchScreenSaver();
void BenchListeners();
void BenchWrites();
void BenchReads();
void BenchShopOpening();
void BenchEventPassOpening();
void BenchLargestDraw();
void BenchRankingWait();
void BenchLogins();
void BenchCrowdedServer();

namespace {
struct Benchmark {
  // The name is a group that several rows may share, and what is both the printed description and
  // the text that a search looks through. The aim is free text that no code compares with the
  // result.
  const char *name, *what, *aim;
  // A plain function pointer, so a row that needs arguments wraps its call in a lambda without
  // captures.
  void (*run)();
};

// Rows run from top to bottom. Keep neighbours together, since descriptions such as "the same with
// 5,000 missiles" or "loading it" refer to the row above them.
const Benchmark benchmarks[] = {
    {"tasks", "awaits of ready tasks", "10 million a second", BenchAwaits},
    {"tasks", "events to one subscriber", "10 million a second", BenchEvents},
    {"contacts", "200 capsules that push each other and 1,500 missiles, a step", "0.4 ms", [] { BenchContacts(1500); }},
    {"contacts", "the same with 5,000 missiles", "0.8 ms", [] { BenchContacts(5000); }},
    {"paths", "500 path searches over a 100 x 100 grid", "10 ms", BenchPaths},
    {"drawing", "50 toys and 200 missiles with trails, drawn in software at 720 x 1280", "40 ms", BenchDrawing},
    {"list", "opening a window with a list of 10,000 rows", "16 ms", BenchList},
    {"equipment", "opening and sorting the weapons of a full inventory, to the first frame", "16 ms",
     BenchEquipmentOpen},
    {"equipment", "changing to their tab", "16 ms", BenchEquipmentTab},
    {"equipment", "the largest fusion, with its local save", "16 ms", BenchEquipmentFusion},
    {"equipment", "a level of a held level-up button", "2 ms", BenchEquipmentLevels},
    {"tables", "reading all tables of the game", "50 ms", BenchTables},
    {"save", "saving the whole state of an advanced player", "20 ms", BenchSave},
    {"player", "making an enemy and rolling its drop", "5 µs", BenchEnemies},
    {"player", "reading a stat of the late player's hero", "50 ns, no allocation", BenchHeroStat},
    {"player", "rebuilding its abilities, as each level-up and pick does", "0.3 ms", BenchHeroAbilities},
    {"player", "combat power", "1 ms", BenchCombatPower},
    {"player", "the local save, on the main thread", "8 ms", BenchPlayerSave},
    {"player", "loading it", "30 ms", BenchPlayerLoad},
    {"shop", "the shop opens", "16 ms", BenchShopOpening},
    {"shop", "an event pass of 100 steps opens", "16 ms", BenchEventPassOpening},
    {"shop", "the largest draw, until its show begins", "16 ms", BenchLargestDraw},
    {"field", "an ordinary stage, headless", "0.05 ms", BenchStageFrame},
    {"field", "a crowd of 200 monsters with their trees and 1,500 missiles", "1 ms",
     [] { BenchCrowd(200, 1500, true); }},
    {"field", "twice that crowd on the same stage", "2.3 times as much", [] { BenchCrowd(400, 3000, true); }},
    {"field", "the crowd drawn in software at 720 x 1280", "30 pictures a second", BenchCrowdPictures},
    {"field", "from asking for a stage to its first frame", "50 ms", BenchStageStart},
    {"skills", "the crowd around a hero with 60 passive skills, against one with none", "1.5 times as much",
     BenchCrowdWithSkills},
    {"skills", "a pick takes effect", "1 ms", BenchPick},
    {"battle", "a returning player, from the program's start to the running battle, without waiting",
     "1,000 ms, 250 MB", BenchBattleStart},
    {"battle", "the whole game on the idle stage, headless, a frame", "0.1 ms", BenchBattleFrame},
    {"battle", "the same drawn in software at 720 x 1280", "60 pictures a second", BenchBattlePictures},
    {"battle", "the longest frame of an hour on the idle stage, saves included", "16 ms", BenchLongestFrame},
    {"battle", "processor use behind the screen saver, drawn in software", "0.2", BenchScreenSaver},
    {"heroes", "opening the late player's hero panel again", "16 ms", BenchHeroPanel},
    {"heroes", "showing another hero", "16 ms", BenchAnotherHero},
    {"heroes", "the panel over the running battle, drawn in software at 720 x 1280", "45 pictures a second",
     BenchHeroPictures},
    {"modes", "a ranking panel is filled from a server with 10,000 players", "50 ms", BenchRankingPanel},
    {"modes", "a raid battle's result comes back through the room's listener", "20 ms", BenchRaidResult},
    {"services", "1,000 open listeners hear of a change", "100 ms", BenchListeners},
    {"services", "small writes, each on the disk before its answer", "5,000 a second", BenchWrites},
    {"services", "a read on loopback", "1 ms", BenchReads},
    {"services", "the longest wait of a read while 10,000 players are ranked anew", "10 ms", BenchRankingWait},
    {"services", "3,000 late players at the same time",
     "50 % of a core, 0.2 MB each; 99 saves of 100 within 5 bare writes", BenchCrowdedServer},
    {"services", "logins with a late player's save, one after the other", "200 a second", BenchLogins},
};

/// In a process of its own, so that neither time nor memory depends on what was measured before.
bool RunAlone(const Benchmark& benchmark) {
  std::printf("%s: %s; aim %s\n  ", benchmark.name, benchmark.what, benchmark.aim);
  // Without this flush the child would inherit the buffered heading and print it a second time
  // when the output goes to a file or pipe.
  std::fflush(stdout);
  const pid_t child = fork();
  if (child == 0) {
    benchmark.run();
    // Ends the child here, or it would return into the loop of main and run the remaining rows
    // too. exit also flushes what the benchmark has printed.
    std::exit(0);
  }
  int status = 0;
  // A status of 0 means that the child ended normally with code 0. A crash or an uncaught
  // exception ends it by a signal and gives another status, and a failed fork returns -1 and
  // counts as not run without any waiting.
  return child > 0 && waitpid(child, &status, 0) == child && status == 0;
}

// Returns the failure code, so that main can print the help and leave in one statement.
int Usage() {
  std::puts("bench [NAME|WORDS]           all benchmarks, a group, or those whose description has the words");
  std::puts("bench contacts --missiles N  the contact scene alone, in one line");
  std::puts("bench field --monsters N --missiles M  the crowd alone, in one line");
  return 1;
}
}  // namespace

int main(int count, char** arguments) {
  // The count includes the program's name, so "bench contacts --missiles 200" has four. atoi turns
  // a text that is no number into 0, which runs the scene with no missiles.
  if (count == 4 && !std::strcmp(arguments[1], "contacts") && !std::strcmp(arguments[2], "--missiles")) {
    BenchContacts(std::atoi(arguments[3]));
    return 0;
  }
  if (count == 6 && !std::strcmp(arguments[1], "field") && !std::strcmp(arguments[2], "--monsters") &&
      !std::strcmp(arguments[4], "--missiles")) {
    // The rows of the table pass true as the last argument, this form false.
    BenchCrowd(std::atoi(arguments[3]), std::atoi(arguments[5]), false);
    return 0;
  }
  // Longer command lines that fit neither form above, such as one with a misspelled option, end
  // here before anything runs.
  if (count > 2) return Usage();

  bool any = false, allRan = true;
  for (const Benchmark& benchmark : benchmarks) {
    // A name must match as a whole, a description only in part, and both with the same case. So
    // "save" runs the group of that name and also "the largest fusion, with its local save".
    if (count == 2 && std::strcmp(benchmark.name, arguments[1]) != 0 && !std::strstr(benchmark.what, arguments[1]))
      continue;
    any = true;
    // The right side of &= is evaluated even after a failure, so one broken benchmark does not
    // keep the later ones from running.
    allRan &= RunAlone(benchmark);
  }
  // Tells a word that matched no row from a run in which everything succeeded, since allRan is
  // still true in both.
  if (!any) return Usage();
  return allRan ? 0 : 1;
}
