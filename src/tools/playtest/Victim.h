#pragma once
#include <atomic>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/DateTime.h"
#include "tools/playtest/Holdings.h"

/// A game in a process of its own that somebody else ends. It plays busily from an existing save on, and leaves notes
/// outside of the game's home.
class Victim {
public:
  static constexpr const char* OperatorKey = "the key";  ///< To its server, from which it has its gifts.

  /// What it is told by its environment.
  struct Orders {
    std::string Folder;  ///< Holds its home and its notes.
    std::string Server;  ///< Empty for one within the game.
    int32_t Seed = 1;
    DateTime Date;
  };
  /// How far it is, in memory that both processes see.
  struct Pulse {
    std::atomic<int64_t> Frames, Date;
  };
  enum class News : char {
    LoggedIn = 'L',  ///< What the save has brought.
    Changed = 'C',   ///< What the player holds from now on.
    Saved = 'D',     ///< What is about to reach the device in the middle of a frame.
    Shown = 'S',     ///< The screen has shown that for a while, and nothing is waited for.
    Home = 'H',      ///< The game has come up.
    Error = 'E',
  };
  struct Note {
    News What;
    std::string Text;
  };

  /// In the victim's process: plays until it is killed. Ends only where the game fails.
  static int Play(const Orders& orders);
  /// Nothing in a process that is no victim.
  static std::optional<Orders> FindOrders();

  explicit Victim(const Orders& orders);
  /// Kills it, where it still lives.
  ~Victim();
  Victim(const Victim&) = delete;

  const Pulse& Heart() const { return *_pulse; }
  bool IsAlive();
  void Kill();
  /// All notes that it has left.
  std::vector<Note> ReadNotes() const;

private:
  std::string _notes;
  Pulse* _pulse;
  int _process = -1;
};
