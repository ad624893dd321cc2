#pragma once
#include <atomic>
#include <mutex>
#include <string>
#include <thread>

/// The way to a server on this machine, on which some requests meet with a fault.
class FaultyLine {
public:
  enum class Fault { Cut, Hang, Rubbish, LoseAnswer, ServerDown };  // whose proxy says so

  explicit FaultyLine(const std::string& server);
  ~FaultyLine();

  const std::string& Address() const { return _address; }
  /// From now on for all requests whose first line holds the word; an empty one mends the line.
  void Spoil(std::string word, Fault fault = Fault::Cut);
  int SpoiledCount() const { return _spoiled; }

private:
  struct Connection;
  void Run();
  /// False where the connection is over.
  bool PassOn(Connection& connection, bool fromGame);

  int _listener, _serverPort;
  std::string _address;
  std::mutex _mutex;  // guards word and fault
  std::string _word;
  Fault _fault = Fault::Cut;
  std::atomic<int> _spoiled = 0;
  std::atomic<bool> _isStopping = false;
  std::thread _thread;
};
