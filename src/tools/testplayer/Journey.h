#pragma once
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

/// How the player of a play test has got on. `Diary` writes it.
struct Journey {
  struct Moment {
    int32_t Day = 1;
    double Played = 0;  ///< Seconds of play until then, over all days.
  };
  /// Something that the player had never seen before.
  struct News {
    Moment At;
    std::string Kind, Name;
  };
  /// A stage counts over all worlds, and on hard once more behind the last normal one.
  struct Stage {
    Moment Reached;
    int32_t Number = 1, HeroLevel = 1;
    int64_t Power = 0;
    int32_t Defeats = 0;  ///< Until the next stage was reached, and on later ways through it.
  };
  struct Ascension {
    Moment At;
    int32_t Stage = 0;
    double Run = 0;              ///< Seconds of play from the run's beginning until its last new stage.
    std::optional<double> Back;  ///< From the ascension until that stage was reached again.
    int32_t FirstUnwon = 0;      ///< The first stage that had never been won.
    int32_t Landed = 0;          ///< Where the boss rush ended; 0 while it lasts.
    double LandedAt = 0;
    int32_t Falls = 0;          ///< Deaths on the idle stage in the first minutes behind the rush.
    int32_t LostFights = 0;     ///< Deaths in that time against the boss where the rush ended,
    int32_t LostFurtherOn = 0;  ///< and against one further on.
  };
  /// The first fight with the boss of a stage.
  struct Boss {
    int32_t Stage = 1;
    std::string Name;
    Moment Came;
    int32_t HeroLevel = 1;
    int64_t HeroHealth = 0;  ///< When unhurt.
    std::string Weapon;
    double Waves = 0;  ///< Seconds of the fight before it came.
    double Lived = 0;  ///< Seconds, until it or the hero fell.
    bool IsBeaten = false;
    double LeastHealth = 1;               ///< Of the hero in that fight, as a share.
    std::map<std::string, bool> Attacks;  ///< Those of its tree, and whether it has come to them.
  };
  /// What the card on the main screen has asked for.
  struct Quest {
    Moment Came;
    std::string Text;
    std::optional<double> Took;  ///< Seconds of play until it was done; 0 where it came as done.
    bool IsOld = false;          ///< Asked for what had been done before.
    std::string LeadsTo;         ///< The part of the game where it is done, as `News` names it.
  };
  /// What was there for the taking, against what the idle stage brought just before.
  struct Claim {
    std::string Kind;
    /// On the idle stage that bring as many coins. Gems count as the fast patrol sells it; what neither coins nor gems
    /// buy comes on top, and a claim of nothing else isn't noted.
    double Minutes = 0;
  };
  struct Currency {
    int32_t Item = 0;
    std::string Name;
    int64_t Held = 0, Gained = 0, Spent = 0;
    int32_t LastSpentOn = 0;  ///< The day; 0 for never.
  };
  struct Sample {
    Moment At;
    int32_t Stage = 1, Best = 1, HeroLevel = 1;
    int64_t Power = 0;
    std::vector<int64_t> Held;  ///< Of each currency.
  };

  bool IsOfANewcomer = false;  ///< Who reads, follows the quest card and spends at once: a first hour is for them.
  std::optional<double> FirstUpgrade, FirstAbility, FirstBoss, FirstDefeat;  ///< Seconds of play.
  int32_t Looks = 0;                                                         ///< At the hero in a fight.
  int32_t LooksInTheMiddle = 0;  ///< Those that found it in the field's middle third.
  std::vector<Journey::News> News;
  std::vector<Journey::Stage> Stages;  ///< Each that was reached, in the order of their numbers.
  std::vector<Journey::Ascension> Ascensions;
  std::vector<Journey::Boss> Bosses;
  std::vector<Journey::Quest> Quests;
  std::vector<Journey::Claim> Claims;
  std::vector<Journey::Currency> Currencies;
  std::vector<Journey::Sample> Samples;
  Moment End;
  std::optional<Moment> RoadEnd;  ///< When the last stage on hard was won.

  /// "2-7" or "hard 2-7"
  static std::string NameOf(int32_t stage);
};
