#pragma once
#include <memory>
#include <vector>

#include <map>
#include "engine/core/FrameLoop.h"
#include "engine/net/HttpTransfer.h"

/// Moves all transfers on, once a frame, and hands over what has arrived. There is one for each frame loop.
class Network {
public:
  /// A stepped clock runs far ahead of any server. With patience, a frame waits for the answers that are under way, up
  /// to this many real seconds. With a stepped calendar it waits for them all, so that each comes in the same frame in
  /// every run; only for a server that seems dead do the frames go on to the time-out.
  explicit Network(FrameLoop& loop, double patience = 0);
  ~Network();  ///< Ends all transfers as cancelled.
  Network(const Network&) = delete;

private:
  friend class HttpTransfer;
  static void Add(Ref<HttpTransfer> transfer);
  static void Remove(HttpTransfer& transfer);

  void Step();
  void Perform();
  void TakeResults();

  void* _multi;
  double _patience;
  std::vector<Ref<HttpTransfer>> _transfers;
  std::map<HttpTransfer*, int32_t> _results;  // of those that curl has ended in this frame
};
