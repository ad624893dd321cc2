/*
 * Runs the sittings in child processes and gathers what came of them. RunSittings first has one
 * late player's home made for each language that needs it, waits, then forks a process for each
 * batch of variants of a show. A child plays its sittings and writes a report file for each; the
 * parent reads these files once the child has ended, since changes a child makes in memory never
 * reach it. The homes must outlast the last sitting.
 */
#include "tools/gallery/Sitting.h"

#include <sys/wait.h>
#include <unistd.h>

#include <cstring>
#include <filesystem>
#include <map>
#include <sstream>

#include "engine/data/Files.h"
#include "engine/render/components/RenderWorld.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "master/define/E_Language.h"
#include "tools/driver/ScreenClasses.h"
#include "tools/gallery/Legibility.h"

namespace {
constexpr unsigned mostRealSeconds = 300;
constexpr double arrivalSeconds = 1;  // rows appear and numbers count up
constexpr std::string_view faultMark = "fault ", classMark = "class ";

/// Runs each piece of work in a process of its own, so many at a time.
class Processes {
public:
  explicit Processes(int most) : _most(most) {}

  // Blocks while the limit is reached. The work runs in the child, the callback in the parent,
  // during a later Start or AwaitAll.
  void Start(const std::function<void()>& work, std::function<void(int status)> ended) {
    while (int(_running.size()) >= _most) AwaitOne();
    // Output still buffered would be copied into the child and written twice.
    std::fflush(nullptr);
    const pid_t child = fork();
    if (child < 0) throw std::runtime_error("no process can be started");
    if (child == 0) {
      work();
      std::fflush(nullptr);
      // Ends without the exit handlers and static destructors copied from the parent, which is why
      // the flush above is needed.
      _exit(0);
    }
    _running[child] = std::move(ended);
  }
  void AwaitAll() {
    while (!_running.empty()) AwaitOne();
  }

private:
  // Takes whichever child ends first, not the oldest; its callback gets the raw wait status.
  void AwaitOne() {
    int status = 0;
    if (auto ended = _running.extract(wait(&status))) ended.mapped()(status);
  }

  const int _most;
  std::map<pid_t, std::function<void(int)>> _running;
};

void LogTo(const std::string& file) {
  if (!std::freopen(file.c_str(), "w", stderr)) _exit(1);
}

/// Months of play take longer to make than most shows do. So one late player in each language serves them all.
std::string LateHome(const std::string& folder, E_Language language) { return folder + "/late-" + ToText(language); }

// The target is found only if the start holds the plain function itself; a lambda that calls
// LatePlayer gives null and so counts as another start.
bool IsOfLatePlayer(const Sitting& sitting) {
  auto* start = sitting.Shown->Start.target<void (*)(Driver&)>();
  return start && *start == Starts::LatePlayer;
}

void MakeLateHome(const std::string& home, E_Language language) {
  constexpr int32_t seed = 2;  // with that of the sittings, they would make its ids again
  LogTo(home + ".log");
  Driver({.Start = Starts::LatePlayer, .Seed = seed, .Language = language, .Home = home});
}

/// Lines for `TakeReport`.
std::string Sit(const Sitting& sitting, const std::string& home, const std::string& picture) {
  std::string report;
  // A report holds one entry a line, so line breaks within a text become spaces.
  auto add = [&](std::string_view mark, std::string text) {
    std::ranges::replace(text, '\n', ' ');
    report += std::string(mark) + text + "\n";
  };
  // Lives outside the try block so that a game that was made is still closed, and its errors
  // taken, after a show has thrown. If making it throws, the report holds that one fault.
  std::optional<Driver> game;
  try {
    game.emplace(Driver::Options{.Start = sitting.Shown->Start,
                                 .Language = sitting.Language,
                                 .Screen = sitting.Shape.Pixels,
                                 .Pictures = !picture.empty(),
                                 .HomeLike = home});
    auto backdrop = Prefab::Load("Prefab/Gallery/Backdrop")->CopyTo(Scenes::Permanent()->Top());
    EveryFrame().Subscribe(backdrop.get(), [backdrop] { backdrop->SetActive(RenderWorld::Cameras().empty()); });
    if (!picture.empty()) game->Picture();  // windows lie over the last one
    sitting.Shown->Open(*game);
    game->Wait(arrivalSeconds);
    for (auto& fault : game->Faults()) add(faultMark, fault);
    std::set<std::string> classes;
    for (auto& component : Scenes::FindAll<Component>()) classes.insert(ClassOf(*component));
    for (auto& name : classes) add(classMark, name);
    if (!picture.empty()) {
      game->Picture(picture);
      for (auto& fault : LegibilityFaults(*game)) add(faultMark, fault);
    }
  } catch (const std::exception& error) {
    add(faultMark, error.what());
  }
  if (!game) return report;
  game->Close();
  for (auto& error : game->TakeErrors()) add(faultMark, "reported: " + error);
  return report;
}

void SitAndReport(const Sitting& sitting, const std::string& folder, bool withPicture) {
  // Each call replaces the alarm before it, so the limit holds for one sitting and not for the
  // batch. When it runs out, the signal ends the process.
  alarm(mostRealSeconds);
  const std::string file = folder + "/" + sitting.File();
  const std::string home = IsOfLatePlayer(sitting) ? LateHome(folder, sitting.Language) : "";
  LogTo(file + ".log");
  // Written last and in one go, so a missing report tells that the process ended early.
  if (!Files::Write(file + ".report", Sit(sitting, home, withPicture ? file + ".png" : ""))) _exit(1);
}

void TakeReport(Sitting& sitting, const std::string& file, int status) {
  auto text = Files::Read(file + ".report");
  // If a process dies in the second of three sittings, the first still has its report, while the
  // second and third both get this fault.
  if (!text) {
    std::string how = WIFSIGNALED(status) ? strsignal(WTERMSIG(status)) : "it gave up";
    return sitting.Faults.push_back("the game ended (" + how + "); see the last log");
  }
  std::istringstream report(*text);
  for (std::string line; std::getline(report, line);) {
    if (line.starts_with(faultMark)) sitting.Faults.push_back(line.substr(faultMark.size()));
    if (line.starts_with(classMark)) sitting.Classes.insert(line.substr(classMark.size()));
  }
  Files::Delete(file + ".report");
}
}  // namespace

std::string Sitting::Variant() const { return ToText(Language) + "-" + Shape.Name; }

void RunSittings(std::span<Sitting> sittings, const std::string& folder, bool withPictures, int processes) {
  Processes running(processes);
  std::set<E_Language> languages;
  for (Sitting& sitting : sittings) {
    // The insertion fails for a language already met, so each home is made once.
    if (!IsOfLatePlayer(sitting) || !languages.insert(sitting.Language).second) continue;
    const std::string home = LateHome(folder, sitting.Language);
    Files::Delete(home);
    std::filesystem::create_directories(home);
    running.Start([&] { MakeLateHome(home, sitting.Language); }, [](int) {});
  }
  // The sittings start from these homes, so they must be finished first.
  running.AwaitAll();

  // With 240 sittings and 8 processes a batch holds up to 30, so a show with 40 variants is split
  // into 30 and 10. Variants of a show must be neighbours to share a batch.
  const size_t fairShare = std::max(size_t(1), sittings.size() / size_t(processes));
  while (!sittings.empty()) {
    const Show* show = sittings[0].Shown;
    auto other = std::ranges::find_if(sittings, [show](auto& sitting) { return sitting.Shown != show; });
    auto together = sittings.first(std::min(fairShare, size_t(other - sittings.begin())));
    sittings = sittings.subspan(together.size());
    std::filesystem::create_directories(folder + "/" + show->Name);
    // The work may refer to locals, as it runs inside Start; the callback runs after this round of
    // the loop, so it copies the span.
    running.Start(
        [&] {
          for (auto& sitting : together) SitAndReport(sitting, folder, withPictures);
        },
        [&folder, together](int status) {
          for (auto& sitting : together) TakeReport(sitting, folder + "/" + sitting.File(), status);
        });
  }
  running.AwaitAll();
  for (E_Language language : languages) Files::Delete(LateHome(folder, language));
}
