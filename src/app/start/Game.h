#pragma once
#include <memory>
#include <string>

class Services;

/// The whole game in a running engine. It opens the entry scene, and everything else follows from there.
class Game {
public:
  /// Plays on the server at this address; without one, on a server of its own.
  explicit Game(std::string serverAddress);
  /// After the engine has gone.
  ~Game();
  Game(const Game&) = delete;

  /// Gives the saves and accounts on somebody else's server a home folder of their own. Before anything is read. Waits
  /// for a game that is closing there, and throws where one goes on: each would write its own state over the other's.
  static void KeepApart(const std::string& serverAddress);

private:
  std::unique_ptr<Services> _ownServer;
};
