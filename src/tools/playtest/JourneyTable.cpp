/*
 * Turns a recorded journey into the Markdown text of a report. One group of functions measures the
 * journey against aims, each giving an Aim with the measured value, the wanted one and whether it
 * is met; AimsOf collects them for the first table. The other functions each write one section, a
 * table of days, waits, bosses, quests, claims, news or the like. All of them only read the
 * Journey, and TableOf sets their order. MissedFirstAimsOf picks out the three earliest aims for
 * callers that need a verdict instead of a table.
 */
#include "tools/playtest/JourneyTable.h"

#include <algorithm>
#include <map>
#include <set>

#include "domain/data/world/DataWorld.h"
#include "engine/core/Format.h"

namespace {
using Moment = Journey::Moment;

std::string Time(double seconds) {
  // Changes the unit at two of the next one, so that short times stay exact: 119 gives "119 s",
  // 120 gives "2 min" and 7200 gives "2.0 h".
  if (seconds < 120) return Format("{0:F0} s", seconds);
  return seconds < 7200 ? Format("{0:F0} min", seconds / 60) : Format("{0:F1} h", seconds / 3600);
}
std::string Time(const std::optional<double>& seconds) { return seconds ? Time(*seconds) : "never"; }

std::string Short(int64_t count) {
  constexpr const char* sizes[] = {"", "K", "M", "B", "T"};
  size_t size = 0;
  double value = double(count);
  // Shortens only from 10000 on: 9999 stays, 12345 becomes "12.3K" and 10000000 becomes "10.0M".
  // After T there is no further size, so the number itself grows.
  for (; std::abs(value) >= 10000 && size + 1 < std::size(sizes); ++size) value /= 1000;
  return Format(size == 0 ? "{0:F0}{1}" : "{0:F1}{1}", value, sizes[size]);
}

/// A new best stage that let itself be waited for.
struct Wait {
  int32_t Stage = 1, Days = 0;
  double Played = 0;
  int32_t Defeats = 0;
};

/// Until the road is at its end; the longest first.
std::vector<Wait> WaitsOf(const Journey& journey) {
  std::vector<Wait> waits;
  for (size_t i = 0; i < journey.Stages.size(); ++i) {
    const auto& stage = journey.Stages[i];
    // A stage is waited on until the next one is reached; the last one until the road's end, or
    // the journey's where the road goes on. Reached at 600 s on day 3 and followed at 1500 s on
    // day 5, a stage counts 900 s and 2 days.
    const Moment& next =
        i + 1 < journey.Stages.size() ? journey.Stages[i + 1].Reached : journey.RoadEnd.value_or(journey.End);
    waits.push_back({stage.Number, next.Day - stage.Reached.Day, next.Played - stage.Reached.Played, stage.Defeats});
  }
  // Stable, so stages with equal waits stay in the order in which they were reached.
  std::ranges::stable_sort(waits, [](const Wait& a, const Wait& b) { return a.Played > b.Played; });
  return waits;
}

int32_t LongestDaysWithout(const Journey& journey) {
  int32_t days = 0;
  for (auto& wait : WaitsOf(journey)) days = std::max(days, wait.Days);
  return days;
}

/// Abilities of a run don't count here, picked or on offer: luck brings another one with every second level.
double LongestWithoutNewsInTheFirstHour(const Journey& journey) {
  const double end = std::min(3600.0, journey.End.Played);
  double last = 0, longest = 0;
  for (auto& news : journey.News) {
    if (news.Kind == "ability" || news.Kind == "offer") continue;
    // Later news is moved back to the end of the hour, so a gap counts only as far as it lies
    // within. News at 100, 700 and 4000 s gives gaps of 100, 600 and 2900.
    const double at = std::min(end, news.At.Played);
    longest = std::max(longest, at - std::exchange(last, at));
  }
  // The stretch after the last news counts too; without any news it is the whole time.
  return std::max(longest, end - last);
}

std::string DaysWithoutNews(const Journey& journey) {
  std::set<int32_t> days;
  // News of any kind counts here, abilities and offers included, unlike in the measure for the
  // first hour.
  for (auto& news : journey.News) days.insert(news.At.Day);
  std::string without;
  int32_t count = 0;
  for (int32_t day = 1; day <= journey.End.Day; ++day) {
    if (days.contains(day)) continue;
    ++count;
    without += Format(" {0}", day);
  }
  // AimsOf compares the result with "none" to see whether the aim is met, so the word has to stay
  // the same in both places. Days 4 and 7 without news give "2: 4 7".
  return count == 0 ? "none" : Format("{0}:{1}", count, without);
}

struct Aim {
  std::string What, Measured, Wanted;
  // False unless set, so an aim that leaves it out shows up as missed.
  bool IsMet = false;
};

Aim Within(const std::string& what, const std::optional<double>& seconds, double most) {
  // A time that was never measured prints as "never" and misses the aim; exactly the limit still
  // meets it.
  return {what, Time(seconds), Time(most), seconds && *seconds <= most};
}

std::vector<Aim> FirstAimsOf(const Journey& journey) {
  return {Within("first upgrade", journey.FirstUpgrade, 60), Within("first ability", journey.FirstAbility, 120),
          Within("first boss", journey.FirstBoss, 300)};
}

// Means more than 50 minutes a day on average, which leaves some room below the full hour.
bool IsAnHourADay(const Journey& journey) { return journey.End.Played / journey.End.Day > 3000; }

Aim FirstAscensionOf(const Journey& journey) {
  // Needs at least one ascension, as front() of an empty list is undefined; AimsOf asks before it
  // calls. WayBackOf relies on the same check.
  const auto& first = journey.Ascensions.front();
  // The day is held against the aim only at about an hour a day. With less play the aim counts as
  // met on any day.
  return {"first ascension", Format("day {0}, from {1}", first.At.Day, Journey::NameOf(first.Stage)),
          "day 1 or 2 at an hour a day", first.At.Day <= 2 || !IsAnHourADay(journey)};
}

Aim WayBackOf(const Journey& journey) {
  const auto& first = journey.Ascensions.front();
  // Back times 3 has to stay below the run: after a run of 9000 s, a way back of 2900 s is met and
  // one of 3000 s isn't.
  return {"the way back to the old best",
          first.Back ? Format("{0} after {1}", Time(*first.Back), Time(first.Run)) : "not finished", "under a third",
          first.Back && *first.Back * 3 < first.Run};
}

constexpr double firstHour = 3600, shortestBoss = 12, longestBoss = 45;

Aim FirstDefeatOf(const Journey& journey) {
  constexpr double earliest = 8 * 60, latest = 15 * 60;
  auto& at = journey.FirstDefeat;
  return {"first defeat", Time(at), "8 to 15 min", at && *at >= earliest && *at <= latest};
}

Aim BossesOf(const Journey& journey) {
  int32_t count = 0, lasting = 0, winners = 0;
  std::vector<double> lives;
  for (auto& boss : journey.Bosses) {
    if (boss.Lived == 0) continue;  // its fight isn't over
    ++count;
    // Such a short fight isn't held against the boss: it counts as lasting, but its time is kept
    // out of the lives. With 5 s unbeaten, 20 s beaten and 60 s beaten, 2 of 3 are lasting, the
    // lives go from 20 to 60 s, and 1 had won earlier.
    const bool hasWonEarly = boss.Lived < shortestBoss && !boss.IsBeaten;  // and lives on
    if (hasWonEarly) ++winners;
    if (hasWonEarly || (boss.Lived >= shortestBoss && boss.Lived <= longestBoss)) ++lasting;
    if (!hasWonEarly) lives.push_back(boss.Lived);
  }
  std::ranges::sort(lives);
  // Keeps front() and back() from an empty list, which also comes about when each finished fight
  // was won early by the boss. The aim then counts as missed.
  if (lives.empty()) return {"a boss that is met for the first time", "none", "lives 12 to 45 s"};
  return {"a boss that is met for the first time",
          Format("{0} of {1}; {2:F0} to {3:F0} s, half of them above {4:F0} s; {5} had won earlier", lasting, count,
                 lives.front(), lives.back(), lives[lives.size() / 2], winners),
          "lives 12 to 45 s", lasting == count};
}

/// Between two bosses that took at least a third of the hero's health: while none does, it hardly counts what the
/// player chooses.
Aim CalmOf(const Journey& journey) {
  constexpr double harmless = 2.0 / 3, longestCalm = 20 * 60;
  const double end = std::min(firstHour, journey.End.Played);
  double last = 0, longest = 0;
  for (auto& boss : journey.Bosses) {
    // Only a boss that brought the hero down to two thirds or less ends the calm. Bosses at 5, 15
    // and 30 minutes with 0.5, 0.9 and 0.6 of the health left give stretches of 5 and 25 minutes,
    // and the last 30 up to the hour.
    if (boss.Came.Played < end && boss.LeastHealth <= harmless)
      longest = std::max(longest, boss.Came.Played - std::exchange(last, boss.Came.Played));
  }
  longest = std::max(longest, end - last);
  return {"longest time in the first hour without a boss that hurts", Time(longest), Time(longestCalm),
          longest <= longestCalm};
}

Aim QuestCardOf(const Journey& journey) {
  int32_t old = 0;
  double longest = 0;
  for (auto& quest : journey.Quests) {
    if (quest.Came.Played > firstHour) continue;
    if (quest.IsOld) ++old;
    // A quest that is still open has no Took and counts up to the end of the journey, even if that
    // lies beyond the first hour.
    longest = std::max(longest, quest.Took.value_or(journey.End.Played - quest.Came.Played));
  }
  return {"the quest card in the first hour",
          Format("asked for {0} old deeds, stood still for {1} at most", old, Time(longest)), "none, 5 min",
          old == 0 && longest <= 300};
}

/// Until the card on the main screen led to it, from the moment when it opened. Some share a window with others.
Aim GuidanceOf(const Journey& journey) {
  static const std::set<std::string> insideOthers = {"Dungeon", "PatrolFast"};
  double longest = 0;
  std::string slowest = "nothing", never;
  for (auto& opened : journey.News) {
    // What opens in the last five minutes of the hour is left out, because the five minutes it is
    // allowed would reach beyond the hour.
    if (opened.Kind != "feature" || insideOthers.contains(opened.Name) || opened.At.Played > firstHour - 300) continue;
    // Takes the first quest that leads there, whenever it came. One that came before the opening
    // gives a negative wait, which doesn't raise the longest.
    auto led = std::ranges::find(journey.Quests, opened.Name, &Journey::Quest::LeadsTo);
    if (led == journey.Quests.end()) {
      never += " " + opened.Name;
    } else if (const double wait = led->Came.Played - opened.At.Played; wait > longest) {
      longest = wait;
      slowest = opened.Name;
    }
  }
  return {"the quest card leads to what has opened",
          Format("after {0} at most ({1}); never to:{2}", Time(longest), slowest, never.empty() ? " none" : never),
          "5 min, to all", longest <= 300 && never.empty()};
}

/// The poorest of each kind.
Aim ClaimsOf(const Journey& journey) {
  std::map<std::string, double> poorest;
  for (auto& claim : journey.Claims) {
    // The first claim of a kind sets the value and later ones can only lower it, so one poor claim
    // is enough to miss the aim.
    auto [kind, isNew] = poorest.try_emplace(claim.Kind, claim.Minutes);
    if (!isNew) kind->second = std::min(kind->second, claim.Minutes);
  }
  std::string text;
  for (auto& [kind, minutes] : poorest) text += Format("{0}{1} {2:F1}", text.empty() ? "" : ", ", kind, minutes);
  // Holds for an empty map as well, so a journey without claims meets the aim.
  return {"one claim, in minutes on the idle stage", "at least: " + text, "1",
          std::ranges::all_of(poorest, [](auto& kind) { return kind.second >= 1; })};
}

/// On the normal road, where hard hasn't opened yet.
Aim LeapsOf(const Journey& journey) {
  int32_t count = 0, there = 0, tooFar = 0, falls = 0, lost = 0, lostFurtherOn = 0;
  for (auto& run : journey.Ascensions) {
    // Passes over runs with no landing stage, and those whose first unwon stage lies beyond the
    // normal road.
    if (run.Landed == 0 || run.FirstUnwon > DataWorld::GetStageTotalCount()) continue;
    ++count;
    if (run.Landed == run.FirstUnwon) ++there;
    if (run.Landed > run.FirstUnwon) ++tooFar;
    falls += run.Falls;
    lost += run.LostFights;
    lostFurtherOn += run.LostFurtherOn;
  }
  return {
      "where an ascension's leap ends",
      Format("{0} of {1} at the first stage never won, {2} beyond it; within 5 min {3} falls on the idle stage, {4} "
             "to the boss there, {5} to later ones",
             there, count, tooFar, falls, lost, lostFurtherOn),
      "there, no fall on the idle stage", there == count && falls == 0};
}

/// Who plays an hour a day shall have a road for four weeks.
Aim EndOf(const Journey& journey) {
  constexpr int32_t earliest = 26;
  const int32_t best = journey.Stages.empty() ? 1 : journey.Stages.back().Number;
  // A road that is still ahead meets the aim; only an end before day 26 misses it.
  return {"the end of the road",
          journey.RoadEnd ? Format("on day {0}", journey.RoadEnd->Day) : "ahead, from " + Journey::NameOf(best),
          Format("not before day {0}", earliest), !journey.RoadEnd || journey.RoadEnd->Day >= earliest};
}

Aim PlaceOf(const Journey& journey) {
  // Without any looks the share is 0 instead of a division by zero, and the aim is missed.
  const double share = journey.Looks == 0 ? 0 : 100.0 * journey.LooksInTheMiddle / journey.Looks;
  return {"the hero fights in the field's middle third", Format("{0:F0} % of the time", share), "80 %", share >= 80};
}

std::vector<Aim> AimsOf(const Journey& journey) {
  constexpr int32_t mostDays = 2, lastDay = 28;
  std::vector<Aim> aims = FirstAimsOf(journey);
  // These aims speak of the first hour of a new player, so a journey from a later save isn't
  // measured by them.
  if (journey.IsOfANewcomer) {
    aims.insert(aims.end(), {FirstDefeatOf(journey), CalmOf(journey), QuestCardOf(journey), GuidanceOf(journey)});
    aims.push_back(
        Within("longest time without anything new in the first hour", LongestWithoutNewsInTheFirstHour(journey), 300));
  }
  aims.insert(aims.end(), {BossesOf(journey), ClaimsOf(journey), PlaceOf(journey)});
  const std::string without = DaysWithoutNews(journey);
  aims.push_back({"days without anything new", without, "none", without == "none"});
  const int32_t days = LongestDaysWithout(journey);
  aims.push_back({"longest time without a new best stage", Format("{0} days", days), Format("{0} days", mostDays),
                  days <= mostDays});
  if (!journey.Ascensions.empty()) {
    aims.insert(aims.end(), {FirstAscensionOf(journey), LeapsOf(journey), WayBackOf(journey)});
  }

  // Asks for world 10 from those who play about an hour a day and for world 5 from others. It is
  // judged from day 28 on; until then the aim counts as met.
  const int32_t world = IsAnHourADay(journey) ? 10 : 5,
                best = journey.Stages.empty() ? 1 : journey.Stages.back().Number;
  aims.push_back({"best stage", Journey::NameOf(best), Format("world {0} on day {1}", world, lastDay),
                  journey.End.Day < lastDay || DataWorld::GetStageToWorld(best).World >= world});
  aims.push_back(EndOf(journey));
  return aims;
}

std::string AimTableOf(const Journey& journey) {
  std::string text = "| what | measured | aim | |\n|---|---|---|---|\n";
  // Only a missed aim has text in the last column, which has no heading, so misses stand out.
  for (auto& aim : AimsOf(journey))
    text += Format("| {0} | {1} | {2} | {3} |\n", aim.What, aim.Measured, aim.Wanted, aim.IsMet ? "" : "missed");
  return text;
}

std::string DaysOf(const Journey& journey) {
  std::string text =
      "| day | stage | best | hero | power | coins | gems | ascension points | ascensions | new |\n"
      "|---|---|---|---|---|---|---|---|---|---|\n";
  // Finds the currency by its item number and uses its place as the index into the sample's Held.
  // A currency that the journey doesn't list shows as 0.
  auto heldOf = [&](const Journey::Sample& sample, int32_t item) {
    auto place = std::ranges::find(journey.Currencies, item, &Journey::Currency::Item);
    return Short(place == journey.Currencies.end() ? 0 : sample.Held[size_t(place - journey.Currencies.begin())]);
  };
  for (int32_t day = 1; day <= journey.End.Day; ++day) {
    const Journey::Sample* last = nullptr;
    for (auto& sample : journey.Samples) {
      // Keeps overwriting, so the last sample of the day remains and the row shows how the day
      // ended. A day without a sample gets no row.
      if (sample.At.Day == day) last = &sample;
    }
    if (!last) continue;
    const auto ascensions = std::ranges::count(journey.Ascensions, day, [](auto& run) { return run.At.Day; });
    const auto news = std::ranges::count(journey.News, day, [](auto& news) { return news.At.Day; });
    text += Format("| {0} | {1} | {2} | {3} |", day, Journey::NameOf(last->Stage), Journey::NameOf(last->Best),
                   last->HeroLevel);
    text += Format(" {0} | {1} | {2} | {3} | {4} | {5} |\n", Short(last->Power), heldOf(*last, 1), heldOf(*last, 2),
                   heldOf(*last, 3), ascensions, news);
  }
  return text;
}

std::string NewsOf(const Journey& journey) {
  // Two nested maps sort the news by day and then by kind, so news of one kind is joined into one
  // list however it was mixed.
  std::map<int32_t, std::map<std::string, std::string>> days;
  for (auto& news : journey.News) {
    std::string& names = days[news.At.Day][news.Kind];
    names += (names.empty() ? "" : ", ") + news.Name;
    // Only the first hour gets times: a name from 300 s in is followed by "(5 min)".
    if (news.At.Played < 3600) names += Format(" ({0})", Time(news.At.Played));
  }
  std::string text = "| day | what was new |\n|---|---|\n";
  for (auto& [day, kinds] : days) {
    text += Format("| {0} |", day);
    for (auto& [kind, names] : kinds) text += Format(" **{0}** {1}.", kind, names);
    text += " |\n";
  }
  return text;
}

std::string BossListOf(const Journey& journey) {
  std::string text =
      "| stage | boss | day | minute | hero | its health | weapon | boss came after | lived | the hero's health fell "
      "to | "
      "attacks of its tree that it didn't come to |\n|---|---|---|---|---|---|---|---|---|---|---|\n";
  for (auto& boss : journey.Bosses) {
    // Leaves out a fight that isn't over, as BossesOf does, so the rows match the number of bosses
    // counted there.
    if (boss.Lived == 0) continue;
    text += Format("| {0} | {1} | {2} | {3:F0} | {4} | {5} | {6} |", Journey::NameOf(boss.Stage), boss.Name,
                   boss.Came.Day, boss.Came.Played / 60, boss.HeroLevel, Short(boss.HeroHealth), boss.Weapon);
    text += Format(" {0:F0} s | {1:F0} s | {2:F0} % |", boss.Waves, boss.Lived, 100 * boss.LeastHealth);
    for (auto& [attack, isSeen] : boss.Attacks) {
      // The column names only what was not seen; an empty cell means that each listed attack came
      // up.
      if (!isSeen) text += " " + attack + ",";
    }
    text += " |\n";
  }
  return text;
}

std::string QuestListOf(const Journey& journey) {
  std::string text = "| quest | minute | took | |\n|---|---|---|---|\n";
  for (auto& quest : journey.Quests) {
    // Ends at the first quest after the hour, which takes the quests to be in the order in which
    // they came.
    if (quest.Came.Played > firstHour) break;
    text += Format("| {0} | {1:F0} | {2} | {3} |\n", quest.Text, quest.Came.Played / 60, Time(quest.Took),
                   quest.IsOld ? "done before" : "");
  }
  return text;
}

std::string ClaimListOf(const Journey& journey) {
  std::map<std::string, std::vector<double>> kinds;
  for (auto& claim : journey.Claims) kinds[claim.Kind].push_back(claim.Minutes);
  std::string text = "| claim | count | least | half of them above |\n|---|---|---|---|\n";
  for (auto& [kind, minutes] : kinds) {
    // Both front() and the middle element need the sorted order. For 1, 2, 3 and 4 the middle is
    // 3, the upper of the two.
    std::ranges::sort(minutes);
    text += Format("| {0} | {1} | {2:F1} | {3:F1} |\n", kind, std::ssize(minutes), minutes.front(),
                   minutes[minutes.size() / 2]);
  }
  return text;
}

std::string StagesOf(const Journey& journey) {
  std::string text =
      "| stage | reached on day | after | hero | power | defeats | until the next |\n|---|---|---|---|---|---|---|\n";
  for (size_t i = 0; i < journey.Stages.size(); ++i) {
    auto& stage = journey.Stages[i];
    // The last stage runs to the end of the journey here, even where the road ended earlier;
    // WaitsOf stops at the road's end, so the two tables can differ for it.
    const double end = i + 1 < journey.Stages.size() ? journey.Stages[i + 1].Reached.Played : journey.End.Played;
    text += Format("| {0} | {1} | {2} | {3} |", Journey::NameOf(stage.Number), stage.Reached.Day,
                   Time(stage.Reached.Played), stage.HeroLevel);
    text += Format(" {0} | {1} | {2} |\n", Short(stage.Power), stage.Defeats, Time(end - stage.Reached.Played));
  }
  return text;
}

std::string WallsOf(const Journey& journey) {
  std::string text = "| stage | kept it for | days | defeats |\n|---|---|---|---|\n";
  auto waits = WaitsOf(journey);
  // Cuts the list to the eight longest. The min matters, because resize would fill a shorter list
  // up with empty waits.
  waits.resize(std::min<size_t>(waits.size(), 8));
  for (auto& wait : waits)
    text +=
        Format("| {0} | {1} | {2} | {3} |\n", Journey::NameOf(wait.Stage), Time(wait.Played), wait.Days, wait.Defeats);
  return text;
}

std::string AscensionsOf(const Journey& journey) {
  std::string text = "| day | from | run | leapt to | never won | way back |\n|---|---|---|---|---|---|\n";
  for (auto& run : journey.Ascensions) {
    text += Format("| {0} | {1} | {2} | {3} | {4} | {5} |\n", run.At.Day, Journey::NameOf(run.Stage), Time(run.Run),
                   run.Landed > 0 ? Journey::NameOf(run.Landed) : "", Journey::NameOf(run.FirstUnwon),
                   run.Back ? Time(*run.Back) : "not finished");
  }
  return text;
}

std::string CurrenciesOf(const Journey& journey) {
  std::string text = "| currency | gained | spent | held | last spent on day |\n|---|---|---|---|---|\n";
  std::string missing;
  for (auto& currency : journey.Currencies) {
    // What was never gained gets no row but is named in a sentence below. The blank line before it
    // keeps Markdown from reading it as part of the table.
    if (currency.Gained == 0) {
      missing += (missing.empty() ? "" : ", ") + currency.Name;
      continue;
    }
    text += Format("| {0} | {1} | {2} | {3} | {4} |\n", currency.Name, Short(currency.Gained), Short(currency.Spent),
                   Short(currency.Held), currency.LastSpentOn == 0 ? "never" : Format("{0}", currency.LastSpentOn));
  }
  return missing.empty() ? text : text + "\nNever had: " + missing + ".\n";
}
}  // namespace

std::string TableOf(const Journey& journey) {
  // The aims stand first and without a heading, straight below the title that the caller puts on
  // top. The blank lines around each heading end the table before it.
  return AimTableOf(journey) + "\n## Each day\n\n" + DaysOf(journey) + "\n## Where it took longest\n\n" +
         WallsOf(journey) + "\n## Ascensions\n\n" + AscensionsOf(journey) + "\n## Currencies\n\n" +
         CurrenciesOf(journey) + "\n## Bosses met for the first time\n\n" + BossListOf(journey) +
         "\n## Quests of the first hour\n\n" + QuestListOf(journey) + "\n## Claims, in minutes on the idle stage\n\n" +
         ClaimListOf(journey) + "\n## What was new\n\n" + NewsOf(journey) + "\n## Stages\n\n" + StagesOf(journey);
}

std::string MissedFirstAimsOf(const Journey& journey) {
  std::string missed;
  for (auto& aim : FirstAimsOf(journey)) {
    // Gives one line for each miss, such as "first upgrade: 75 s, not 60 s". The text is empty
    // when all three are met, and PlayDays takes any text as a failure.
    if (!aim.IsMet) missed += Format("{0}: {1}, not {2}\n", aim.What, aim.Measured, aim.Wanted);
  }
  return missed;
}
