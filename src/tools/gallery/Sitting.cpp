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
#include "tools/driver/ScreenClasses.h"
#include "tools/gallery/Legibility.h"

namespace {
constexpr unsigned mostRealSeconds = 300;
constexpr double arrivalSeconds = 1;  // rows appear and numbers count up
constexpr std::string_view faultMark = "fault ", classMark = "class ";

/// Whether a player can get to see it.
bool IsReachable(std::string_view show) {
  const std::string name(show.substr(0, show.find('-')));
  return std::ranges::none_of(ClassesWithoutWayIn(), [&](auto& group) {
    return std::ranges::any_of(group.second, [&](auto& each) { return each == name || each == name + "Presenter"; });
  });
}

/// Lines for `TakeReport`.
std::string Sit(const Sitting& sitting, const std::string& picture) {
  std::string report;
  auto add = [&](std::string_view mark, std::string text) {
    std::ranges::replace(text, '\n', ' ');
    report += std::string(mark) + text + "\n";
  };
  std::optional<Driver> game;
  try {
    game.emplace(Driver::Options{.Start = sitting.Shown->Start,
                                 .Language = sitting.Language,
                                 .Screen = sitting.Shape.Pixels,
                                 .Pictures = !picture.empty()});
    auto backdrop = Prefab::Load("Prefab/Gallery/Backdrop")->CopyTo(Scenes::Permanent()->Top());
    EveryFrame().Subscribe(backdrop.get(), [backdrop] { backdrop->SetActive(RenderWorld::Cameras().empty()); });
    if (!picture.empty()) game->Picture();  // windows lie over the last one
    sitting.Shown->Open(*game);
    game->Wait(arrivalSeconds);
    for (auto& fault : game->Faults()) add(faultMark, fault);
    std::set<std::string> classes;
    for (auto& component : Scenes::FindAll<Component>()) classes.insert(ClassOf(*component));
    for (auto& name : classes) add(classMark, name);
    if (!picture.empty()) game->Picture(picture);
    if (!picture.empty() && IsReachable(sitting.Shown->Name)) {
      for (auto& fault : LegibilityFaults(*game, sitting.Shown->Name)) add(faultMark, fault);
    }
  } catch (const std::exception& error) {
    add(faultMark, error.what());
  }
  if (!game) return report;
  game->Close();
  for (auto& error : game->TakeErrors()) add(faultMark, "reported: " + error);
  return report;
}

[[noreturn]] void SitAsChild(const Sitting& sitting, const std::string& file, bool withPicture) {
  alarm(mostRealSeconds);
  bool isDone = std::freopen((file + ".log").c_str(), "w", stderr) &&
                Files::Write(file + ".report", Sit(sitting, withPicture ? file + ".png" : ""));
  std::fflush(stderr);
  _exit(isDone ? 0 : 1);
}

void TakeReport(Sitting& sitting, const std::string& file, int status) {
  if (status != 0) {
    std::string how = WIFSIGNALED(status) ? strsignal(WTERMSIG(status)) : "it gave up";
    return sitting.Faults.push_back("the game ended (" + how + "); see its log");
  }
  std::istringstream report(Files::Read(file + ".report").value());
  for (std::string line; std::getline(report, line);) {
    if (line.starts_with(faultMark)) sitting.Faults.push_back(line.substr(faultMark.size()));
    if (line.starts_with(classMark)) sitting.Classes.insert(line.substr(classMark.size()));
  }
  Files::Delete(file + ".report");
}
}  // namespace

std::string Sitting::Variant() const { return ToText(Language) + "-" + Shape.Name; }

void RunSittings(std::vector<Sitting>& sittings, const std::string& folder, bool withPictures, int processes) {
  std::map<pid_t, Sitting*> running;
  auto awaitOne = [&] {
    int status = 0;
    auto ended = running.extract(wait(&status));
    if (ended) TakeReport(*ended.mapped(), folder + "/" + ended.mapped()->File(), status);
  };
  for (Sitting& sitting : sittings) {
    while (int(running.size()) >= processes) awaitOne();
    std::filesystem::create_directories(folder + "/" + sitting.Shown->Name);
    std::fflush(nullptr);
    pid_t child = fork();
    if (child < 0) throw std::runtime_error("no process can be started");
    if (child == 0) SitAsChild(sitting, folder + "/" + sitting.File(), withPictures);
    running[child] = &sitting;
  }
  while (!running.empty()) awaitOne();
}
