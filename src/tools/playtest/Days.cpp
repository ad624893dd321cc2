/*
 * Plays a save day after day with a test player and sums the journey up in a Markdown report with
 * an SVG plot. PlayDays starts the game, lets the player use up the minutes of a day while the
 * diary watches, then closes the game and restarts it for the next day. An exception ends the play
 * but not the summary: report, errors and missed aims still come out and decide the exit code.
 * KeepMorning and Plan::DateOfMorning are the two ends of one format, a copied home folder with a
 * date in it.
 */
#include <cstdio>
#include <filesystem>

#include "engine/core/Format.h"
#include "engine/core/Numbers.h"
#include "engine/core/TimeSpan.h"
#include "engine/data/Files.h"
#include "engine/scene/Scenes.h"
#include "master/define/E_Language.h"
#include "tools/driver/Driver.h"
#include "tools/field/Dodger.h"
#include "tools/playtest/JourneyPlot.h"
#include "tools/playtest/JourneyTable.h"
#include "tools/playtest/LeagueRivals.h"
#include "tools/playtest/Ledger.h"
#include "tools/playtest/Plan.h"
#include "tools/playtest/Recording.h"
#include "tools/testplayer/Diary.h"
#include "tools/testplayer/TestPlayer.h"

namespace {
bool WriteReport(const Plan& plan, const Journey& journey) {
  const std::string name = plan.Report.empty() ? Format("build/playtest/{0}-days-{1}-minutes-seed-{2}.md", plan.Days,
                                                        plan.Minutes, plan.Seed)
                                               : plan.Report;
  const std::string plot = name.substr(0, name.rfind('.')) + ".svg";
  const std::string title = Format("# {0} days of {1} minutes, seed {2}\n\n", plan.Days, plan.Minutes, plan.Seed);
  // The link holds the bare file name, because the picture lies beside the report. Without a slash
  // rfind gives npos, and npos + 1 is 0, so the whole name stays.
  const std::string picture = Format("![Stage, power and currencies]({0})\n\n", plot.substr(plot.rfind('/') + 1));
  const bool isWritten = Files::Write(name, title + picture + TableOf(journey)) && Files::Write(plot, PlotOf(journey));
  if (isWritten) std::printf("%s\n", name.c_str());
  return isWritten;
}

constexpr const char* dateFile = "/date";

/// Before the game touches its folder.
void KeepMorning(const std::string& folder) {
  namespace fs = std::filesystem;
  // An older copy has to go first, since fs::copy fails on files that exist already.
  fs::remove_all(folder);
  fs::create_directories(folder);
  fs::copy(Files::HomeFolder(), folder, fs::copy_options::recursive | fs::copy_options::copy_symlinks);
  if (!Files::Write(folder + dateFile, std::to_string(DateTime::UtcNow().Ticks())))
    throw std::runtime_error(folder + " can't be written");
}
}  // namespace

DateTime Plan::DateOfMorning() const {
  // A date that is missing or can't be parsed becomes tick 0 instead of an error.
  return DateTime::FromTicks(ParseInt64(Files::Read(From + dateFile).value_or("")).value_or(0), DateKind::Utc);
}

int PlayDays(const Plan& plan) {
  std::optional<Recording> recording;  // outlives the game, which plays into it
  Ledger ledger;
  Dodger dodger;
  // Declared after the ledger and the dodger, because the callback for each frame refers to both
  // and locals are destroyed in reverse order. It stays empty if its own start throws, which the
  // end of the function checks for.
  std::optional<Driver> game;
  auto diary = New<Diary>(plan.IsNewcomer);
  int32_t day = 1;
  std::optional<DateTime> date;
  if (!plan.From.empty()) {
    // A folder "mornings/12" resumes with day 12; a name that isn't a number counts as day 1.
    day = ParseInt32(std::filesystem::path(plan.From).filename().string()).value_or(1);
    date = plan.DateOfMorning();
  }
  bool isStuck = false;
  try {
    if (!plan.Record.empty()) recording.emplace(plan.Record);
    const Driver::Step start = plan.IsLate ? Starts::LateBattle : Starts::NewBattle;
    game.emplace(Driver::Options{.Start = start,
                                 .Seed = plan.Seed,
                                 .Language = ParseEnum(plan.Language, E_Language::Eng),
                                 .Screen = plan.Screen,
                                 .Pictures = !plan.Screenshot.empty(),
                                 .FrameRate = 30,
                                 .HomeLike = plan.From,
                                 .EachFrame =
                                     [&] {
                                       ledger.Look();
                                       if (plan.Dodges) dodger.Look();
                                     },
                                 .Tap = recording ? &*recording : nullptr,
                                 .Date = date});
    auto player = plan.IsBare ? TestPlayer(*game, {LearnTheMainRoad}) : TestPlayer(*game);
    if (plan.IsNewcomer) player.BeginAsNewcomer(plan.SecondsToRead);
    player.LingersFor = plan.Lingers;
    for (;; ++day) {
      InviteLeagueRivals();
      diary->Open(day);
      player.Play(plan.Minutes * 60.0, [&] {
        diary->Look();
        diary->NoteOffers(player.Offered);
      });
      // Days is the number of the last day, not a count: from day 12 with Days at 14, the days 12,
      // 13 and 14 are played. Leaving here skips the closing, so the game is still there for the
      // screenshot.
      if (day >= plan.Days) break;
      std::printf("day %d, %s\n", day, diary->Summary().c_str());
      std::fflush(stdout);
      game->PutAway();
      ledger.ExpectAfterClosing();
      // Play and pause add up to one day: after 60 minutes of play the game restarts 23 hours
      // later.
      game->Restart(TimeSpan::FromDays(1) - TimeSpan::FromMinutes(plan.Minutes), [&](Driver& driver) {
        // The loop counts up only after this restart, so the morning that begins here is day + 1.
        if (!plan.Keep.empty()) KeepMorning(Format("{0}/{1}", plan.Keep, day + 1));
        start(driver);
      });
      player.Wake();
    }
  } catch (const std::exception& error) {
    std::printf("The game is stuck: %s\n", error.what());
    isStuck = true;
  }

  if (game && !plan.Screenshot.empty()) game->Picture(plan.Screenshot);
  const bool isWritten = WriteReport(plan, diary->Read());
  const auto errors = game ? game->TakeErrors() : std::vector<std::string>();
  for (auto& error : errors) std::printf("%s\n", error.c_str());
  const std::string missed = plan.IsLate ? "" : MissedFirstAimsOf(diary->Read());  // those are a newcomer's
  std::printf("%s", missed.c_str());
  std::printf("day %d, %s, %zu errors\n", day, diary->Summary().c_str(), errors.size());
  return isStuck || !isWritten || !errors.empty() || !missed.empty();
}
