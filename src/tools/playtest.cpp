/*
 * Reads the command line into a `Plan` and hands that to the function which plays it. Plain
 * options fill a field of the plan, while those made with `add` also choose what is played in
 * place of `PlayDays`. Nothing is played before the whole line has been read.
 */
#include "engine/core/CommandLine.h"
#include "engine/core/Numbers.h"
#include "tools/playtest/Plan.h"

int main(int count, char** arguments) {
  Plan plan{.Play = PlayDays};
  CommandLine line("playtest [OPTIONS]\n\nPlays the real game without a screen, and tells how it went.");
  line.Add("--minutes N", "so many a day (10)", plan.Minutes);
  line.Add("--days N", "comes back on each of so many days", plan.Days);
  line.Add("--seed N", "other luck, and another player's whims", plan.Seed);
  line.Add("--late", "as a player who has been there for months", plan.IsLate);
  line.Add("--newcomer", "as one who reads what shows in the first hour", plan.IsNewcomer);
  line.Add("--reads SECONDS", "it takes so long for a line or a new button (3)", plan.SecondsToRead);
  line.Add("--lingers SECONDS", "it looks around for so long between two bosses (0)", plan.Lingers);
  line.Add("--dodges", "as one who leads the hero out of a boss's attacks by hand", plan.Dodges);
  line.Add("--bare", "as one who never upgrades, chooses or wears anything", plan.IsBare);
  line.Add("--language Jpn", "or Kor, Chn, Eng", plan.Language);
  line.Add("--screen WxH", "of so many pixels (1080x1920)", plan.Screen);
  line.Add("--screenshot FILE.png", "draws the end", plan.Screenshot);
  line.Add("--record FILE.wav", "what a player hears", plan.Record);
  line.Add("--keep FOLDER", "what the player has each morning, for --from", plan.Keep);
  line.Add("--from FOLDER/DAY", "goes on there, with today's tables and this seed's luck", plan.From);
  line.Add("--report FILE.md", "where the table and its plot go (build/playtest)", plan.Report);

  // Instead of such days:
  const auto add = [&](const char* form, const char* about, int (*play)(const Plan&), int32_t* amount = nullptr) {
    // Runs later, from `Read`, when `add` has long returned. So `play` and `amount` are captured
    // by value, and only `plan`, which lives as long as `main`, by reference.
    line.Add(form, about, [&plan, play, amount](std::string_view value) {
      // If several such options are given, the last one read decides.
      plan.Play = play;
      // Without an amount the value is ignored and the option holds. With one, `--kills 5` stores
      // 5 and gives true, while 0, a negative number or text that is no number gives false.
      return !amount || (*amount = ParseInt32(value).value_or(0)) > 0;
    });
  };
  add("--monkey", "random touches for all --minutes, often called away, on a bad line", PlayMonkey);
  add("--kills N", "so often the game is killed in busy play, and has to come up with all that it had saved", PlayKills,
      &plan.Kills);
  add("--night HOURS", "on the idle stage, while the player sleeps; a long one also with windows open", PlayNight,
      &plan.Night);
  add("--tour", "to every screen that a player can reach", PlayTour);
  add("--heroes", "how fast each hero and each kind of weapon kills", PlayHeroes);
  add("--abilities", "how much further each ability gets a hero", PlayAbilities);
  add("--walls", "the level of enemies that one and the same hero beats at each stage", PlayWalls);
  add("--gate LEVEL", "how the player of --from fares in gate defense from this level on", PlayGate, &plan.Gate);
  // This and `--hard` only fill the plan. They do not choose `PlayWalls`, so they go together with
  // `--walls`.
  line.Add("--world N", "measures the walls of this one only", plan.World);
  line.Add("--hard", "measures them there", plan.IsHard);
  // A result here ends the program with that exit code, before anything is played.
  if (auto end = line.Read(count, arguments)) return *end;
  return plan.Play(plan);
}
