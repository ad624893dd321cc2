#pragma once
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "services/Worker.h"
#include "services/data/DataWatches.h"

/// A realtime database on another machine, as the server reaches it: by its REST form, with the secret that may do
/// anything there. Requests go out one after the other; one that fails is reported in the log and not sent again.
class HostedDatabase {
public:
  /// Nothing where a place could not be read.
  using Found = std::function<void(std::optional<std::vector<DataChange>>)>;

  HostedDatabase(std::string address, std::string secret, Worker::Post post);

  const std::string& Address() const { return _address; }

  void Read(std::vector<DataPath> places, Found found);
  /// The JSON is an object of paths from the root and their new values.
  void Update(std::string json, std::function<void(bool isSafe)> done);
  /// Waits for the answer, so only before the server runs. Throws a `DataError` that tells what went wrong.
  void UpdateNow(const std::string& json) { Ask("PATCH", {}, json); }

private:
  std::string Ask(const char* method, const DataPath& path, const std::string& body);

  std::string _address, _secret;
  std::shared_ptr<void> _curl;  // keeps its connection from one request to the next
  Worker _worker;
};
