#pragma once
#include <memory>
#include <vector>

#include "engine/core/FrameLoop.h"
#include "engine/net/HttpTransfer.h"

/// Moves all transfers on, once a frame, and hands over what has arrived. There is one for each frame loop.
class Network {
public:
  /// A stepped clock runs far ahead of any server. With patience, a frame waits for what is under way, event streams
  /// left out, up to this many real seconds.
  explicit Network(FrameLoop& loop, double patience = 0);
  ~Network();  ///< Ends all transfers as cancelled.
  Network(const Network&) = delete;

private:
  friend class HttpTransfer;
  static void Add(Ref<HttpTransfer> transfer);
  static void Remove(HttpTransfer& transfer);

  void Step();
  void Perform();

  void* _multi;
  double _patience;
  std::vector<Ref<HttpTransfer>> _transfers;
};
