#pragma once
#include <cstdint>
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/Vector.h"

/// What a play test is asked to do.
struct Plan {
  int32_t Minutes = 10, Days = 1, Seed = 1;
  int32_t Kills = 0;
  int32_t Night = 0;    ///< Hours.
  int32_t World = 0;    ///< The only one whose walls are measured; 0 for all and the other modes.
  int32_t Gate = 0;     ///< The first level of gate defense that is measured.
  bool IsHard = false;  ///< Those walls on hard, whose elites are stronger.
  Int2 Screen{1080, 1920};
  bool IsLate = false;        ///< The player has been there for months.
  bool IsNewcomer = false;    ///< The player reads what it sees in its first hour.
  int32_t SecondsToRead = 3;  ///< Each line and each new button, for a newcomer.
  int32_t Lingers = 0;        ///< Seconds between two bosses, at the least.
  bool Dodges = false;        ///< The player leads the hero out of a boss's attacks.
  bool IsBare = false;        ///< The player never upgrades, chooses or wears anything.
  std::string Language;       ///< As in `E_Language`; empty for English.
  std::string Screenshot;     ///< Where the last picture goes; empty for none.
  std::string Record;         ///< The .wav file that gets what a player hears; empty for none.
  std::string Keep;           ///< A folder that gets what the player has each morning; empty for none.
  std::string From;           ///< One of those mornings, to go on from; empty for a new player.
  std::string Report;         ///< Where the table goes, and the plot beside it; empty for a name below build/playtest.

  /// When the morning was kept that `From` names.
  DateTime DateOfMorning() const;

  /// Runs what is asked for. Each kind prints what it has found, and returns the program's exit code.
  int (*Play)(const Plan&);
};

// A file for each kind.

/// So many minutes a day, with what a player has.
int PlayDays(const Plan& plan);
/// So many minutes of random touches, by a new or an older player who is often called away, on a bad line. What is
/// given or taken meanwhile has to be there after each battle and each start: see `Ledger`.
int PlayMonkey(const Plan& plan);
/// So many times the game's process is killed at a random moment of busy play, and has to come up with all that it had
/// shown as saved, and nothing twice.
int PlayKills(const Plan& plan);
/// How fast each hero and each kind of weapon kills at the same levels.
int PlayHeroes(const Plan& plan);
/// How much further each ability that a run may offer gets a hero, by the level of the enemies that it beats.
int PlayAbilities(const Plan& plan);
/// The level of enemies that one and the same hero beats at each stage and in other modes. One that is far below its
/// neighbours is a wall.
int PlayWalls(const Plan& plan);
/// How the player of a kept morning fares in gate defense, from one level on until another is too hard: looking on,
/// with the switches for skills and dashes on, and by hand.
int PlayGate(const Plan& plan);
/// To every screen that a player can reach.
int PlayTour(const Plan& plan);
/// So many hours on the idle stage, while the player sleeps; a long one also with windows open: a new one with an odd
/// seed, else a late one. What the game keeps and how fast it runs must stay as they were after the first hour, but for
/// what was won.
int PlayNight(const Plan& plan);
