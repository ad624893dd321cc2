#include <algorithm>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <vector>

#include "domain/userdata/log/RepositoryLogStore.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "engine/core/Memory.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "tools/driver/Driver.h"
#include "tools/playtest/Ledger.h"
#include "tools/playtest/Plan.h"
#include "tools/testplayer/Diary.h"
#include "tools/testplayer/TestPlayer.h"
#include "tools/testplayer/WayHome.h"

namespace {
constexpr double minute = 60;
constexpr int32_t framesASecond = 30;
constexpr int32_t minutesAwake = 10;     // before the player falls asleep: the first lessons wait for touches
constexpr double longestJournal = 4100;  // in KB, until the database takes over what stands in it

/// What lies open in a long night: each for an hour, in turn. In a short one it's the free field.
const char* const leftOpen[] = {"",        "missions/button", "gear/button", "patrol/button",
                                "heroTab", "shopTab",         "openChat",    "idle/more"};

/// What an hour has left behind.
struct Hour {
  double Memory = 0;          ///< That is in use, in MB.
  double Save = 0, Logs = 0;  ///< On the device, in KB; the save without the equipment that was found.
  double Server = 0;          ///< Its files, in KB.
  double Frame = 0;           ///< Processor time of this thread in the middle minute, in µs.
};

double SizeOfFolder(const std::string& path) {
  double size = 0;
  std::error_code gone;  // the server goes on writing
  for (auto& entry : std::filesystem::recursive_directory_iterator(path, gone)) {
    if (entry.is_regular_file(gone)) size += double(entry.file_size(gone));
  }
  return size;
}

double SizeOfSave() {
  auto save = RepositoryStoreLocal::Load();
  save->Equip = save->Rune = {};
  return double(Json::Write(*save).size());
}

double ThreadSeconds() {
  timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) + 1e-9 * double(time.tv_nsec);
}

Hour Sleep(Driver& game) {
  std::vector<double> frames;
  for (int32_t i = 0; i < 60; ++i) {
    const double start = ThreadSeconds();
    game.Wait(minute);
    frames.push_back((ThreadSeconds() - start) * 1e6 / (minute * framesASecond));
  }
  std::ranges::nth_element(frames, frames.begin() + 30);
  return {.Memory = double(Memory::Used()) / (1 << 20),
          .Save = SizeOfSave() / 1024,
          .Logs = double(Json::Write(*RepositoryLogStore::Load()).size()) / 1024,
          .Server = SizeOfFolder(Files::HomeFolder() + "/server") / 1024,
          .Frame = frames[30]};
}

/// Prints what has grown by more than its share and this much since an earlier hour.
bool HasGrown(const char* what, double first, double last, double share, double slack) {
  if (last <= first * (1 + share) + slack) return false;
  std::printf("%s has grown from %.1f to %.1f\n", what, first, last);
  return true;
}
}  // namespace

int PlayNight(const Plan& plan) {
  const bool isLate = plan.Seed % 2 == 0;
  Ledger ledger;
  Driver game({.Start = isLate ? Starts::LateBattle : Starts::NewBattle,
               .Seed = plan.Seed,
               .FrameRate = framesASecond,
               .EachFrame = [&] { ledger.Look(); }});
  auto diary = New<Diary>();
  TestPlayer player(game);
  player.Wake();
  player.Play(minutesAwake * minute, [&] { diary->Look(); });
  while (!player.IsHome()) player.Play(1, [&] { diary->Look(); });

  std::printf("hour  memory MB  save KB  logs KB  server KB  frame us\n");
  const size_t turn = std::size(leftOpen);
  const bool isLong = size_t(plan.Night) > 2 * turn;
  std::vector<Hour> hours;
  for (int32_t i = 1; i <= plan.Night; ++i) {
    const std::string open = isLong ? leftOpen[size_t(i - 1) % turn] : "";
    GoHome(game);
    if (!open.empty()) game.Tap(open);
    const Hour& hour = hours.emplace_back(Sleep(game));
    diary->Look();
    std::printf("%4d  %9.1f  %7.1f  %7.1f  %9.0f  %8.1f  %-15s  %s\n", i, hour.Memory, hour.Save, hour.Logs,
                hour.Server, hour.Frame, open.c_str(), diary->Summary().c_str());
    std::fflush(stdout);
  }

  // What has opened once stays loaded, so the last hour is held against the same one of the second turn.
  const Hour &first = hours[isLong ? turn + (hours.size() - 1) % turn : 0], &last = hours.back();
  int32_t faults = 0;
  faults += HasGrown("memory", first.Memory, last.Memory, 0.05, 2);
  faults += HasGrown("the save", first.Save, last.Save, 0.05, 2);
  faults += HasGrown("the log", first.Logs, last.Logs, 0.05, 64);
  faults += HasGrown("the server's data", first.Server, last.Server, 0.1, longestJournal);
  faults += HasGrown("the time of a frame", first.Frame, last.Frame, 0.5, 0);
  const auto errors = game.TakeErrors();
  for (auto& error : errors) std::printf("%s\n", error.c_str());
  std::printf("%d hours, %s, %d things have grown, %zu errors\n", plan.Night, diary->Summary().c_str(), faults,
              errors.size());
  return faults > 0 || !errors.empty();
}
