#pragma once
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/FrameLoop.h"
#include "engine/net/HttpTransfer.h"

/// Moves all transfers on, once a frame, and hands over what has arrived. There is one for each frame loop.
class Network {
public:
  /// A stepped clock runs far ahead of any server. With patience, a frame waits for the answers that are under way, up
  /// to this many real seconds. With a stepped calendar it waits for them all, so that each comes in the same frame in
  /// every run; only for a server that seems dead do the frames go on to the time-out.
  explicit Network(FrameLoop& loop, double patience = 0);
  /// How long a server keeps a stepped calendar waiting for one answer before it seems dead. Tests of one that hangs
  /// shorten it.
  static inline double DeadServerSeconds = 10;
  ~Network();  ///< Ends all transfers as cancelled.
  Network(const Network&) = delete;

  /// How well the device is connected, as a phone on its way.
  enum class Signal {
    Good,
    Slow,          ///< Each answer takes a second, in which the player goes on tapping.
    None,          ///< What is under way breaks off, and what starts fails at once.
    Silent,        ///< Nothing moves, until it is good again or time is up.
    LosesAnswers,  ///< Requests arrive and take effect, but whoever sent them only hears that the connection broke.
  };
  /// Spoils the connection, to see how the game bears it.
  static void SetSignal(Signal signal);
  static bool HasSignal();
  /// Whether a server hasn't yet taken something that it was sent. Questions don't count.
  bool IsSending() const;

private:
  friend class HttpTransfer;
  static void Add(Ref<HttpTransfer> transfer);
  static void Remove(HttpTransfer& transfer);

  void Step();
  void Perform();
  bool HasNews();
  void TakeResults();
  /// Empty while it goes on, or how it has ended.
  std::optional<int32_t> EndOf(HttpTransfer& transfer) const;

  void* _multi;
  double _patience;
  int64_t _lastLook = 0;
  Signal _signal = Signal::Good;
  std::vector<Ref<HttpTransfer>> _transfers;
  std::map<HttpTransfer*, int32_t> _results;  // of those that curl has ended
};
