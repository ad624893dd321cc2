/*
 * Turns the command line into a `Plan` and runs the kind of play test it names. `Read` starts from
 * the defaults and fills in fields through tables that pair each option with the address of its
 * field, so a new option of a known type needs just a row. `Play` then hands the finished plan to
 * the function that was chosen on the way.
 */
#include "tools/playtest/Plan.h"

#include <utility>

#include "engine/core/Numbers.h"
#include "engine/runtime/Options.h"

namespace {
/// An option that chooses another kind than days of play.
struct Kind {
  const char* Option;
  int (*Play)(const Plan&);
};
// `--kills` and `--night` are missing here because they carry a number: `Read` chooses their kinds
// from the parsed values.
constexpr std::initializer_list<Kind> kinds = {{"--monkey", PlayMonkey},
                                               {"--heroes", PlayHeroes},
                                               {"--abilities", PlayAbilities},
                                               {"--walls", PlayWalls},
                                               {"--tour", PlayTour}};
}  // namespace

// `Read` doesn't enforce these groupings: `--tour --days 3` is accepted and sets both.
const char* Plan::Usage() {
  return "playtest [--minutes N] [--days N] [--seed S] [--late] [--newcomer] [--bare]\n"
         "         [--language Jpn] [--screen WxH] [--screenshot FILE] [--report FILE.md] [--record FILE.wav]\n"
         "playtest --monkey [--minutes N] [--seed S]\n"
         "playtest --kills N [--seed S]\n"
         "playtest --heroes [--seed S]\n"
         "playtest --abilities [--seed S]\n"
         "playtest --walls [--seed S]\n"
         "playtest --tour [--seed S] [--screen WxH]\n"
         "playtest --night HOURS [--seed S]\n";
}

std::optional<Plan> Plan::Read(int count, char** arguments) {
  Plan plan;
  // Stands unless a kind, `--kills` or `--night` replaces it.
  plan._play = PlayDays;
  const std::pair<std::string, int32_t*> numbers[] = {{"--minutes", &plan.Minutes},
                                                      {"--days", &plan.Days},
                                                      {"--kills", &plan.Kills},
                                                      {"--night", &plan.Night},
                                                      {"--seed", &plan.Seed}};
  const std::pair<std::string, std::string*> texts[] = {{"--language", &plan.Language},
                                                        {"--screenshot", &plan.Screenshot},
                                                        {"--report", &plan.Report},
                                                        {"--record", &plan.Record}};
  const std::pair<std::string, bool*> flags[] = {
      {"--late", &plan.IsLate}, {"--newcomer", &plan.IsNewcomer}, {"--bare", &plan.IsBare}};
  for (int i = 1; i < count; ++i) {
    const std::string name = arguments[i];
    if (auto kind = std::ranges::find(kinds, name, &Kind::Option); kind != kinds.end()) {
      plan._play = kind->Play;
      continue;
    }
    if (auto flag = std::ranges::find(flags, name, [](auto& option) { return option.first; });
        flag != std::end(flags)) {
      *flag->second = true;
      continue;
    }
    // From here on an option needs a value, so the index moves on. A missing value becomes an
    // empty string, which no text option accepts.
    const std::string value = ++i < count ? arguments[i] : "";
    auto number = std::ranges::find(numbers, name, [](auto& option) { return option.first; });
    if (number != std::end(numbers) && ParseInt32(value)) {
      *number->second = *ParseInt32(value);
    } else if (auto size = Options::ParseSize(value); size && name == "--screen") {
      plan.Screen = *size;
    } else if (auto text = std::ranges::find(texts, name, [](auto& option) { return option.first; });
               text != std::end(texts) && !value.empty()) {
      *text->second = value;
    } else {
      // An unknown name or an unfit value rejects the whole command line, not just this option.
      return std::nullopt;
    }
  }
  // These come after the loop, so they win over a kind option wherever it stood, and night wins
  // over kills: `--monkey --kills 5 --night 8` plays the night.
  if (plan.Kills > 0) plan._play = PlayKills;
  if (plan.Night > 0) plan._play = PlayNight;
  return plan;
}

int Plan::Play() const { return _play(*this); }
