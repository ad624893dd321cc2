#pragma once
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <thread>

#include "services/data/DataNode.h"

/// A realtime database on another machine, as the server reaches it: by its REST form, with the secret that may do
/// anything there. Many requests are under way at the same time, in no order. One that nobody answers is sent again,
/// and reported in the log where that doesn't help either.
class HostedDatabase {
public:
  struct Question {
    DataPath Path;
    std::string Method = "GET";
    std::string Body = {};
    std::string Query = {};    ///< More parameters of the address, each with "&" before it.
    std::string IfMatch = {};  ///< The mark that the present value must have. Without one it doesn't matter.
  };
  struct Answer {
    int64_t Status = 0;  ///< 0 where there was none.
    std::string Body, ETag;
    bool Succeeded() const { return Status / 100 == 2; }
  };
  using Answered = std::function<void(const Answer&)>;
  using Post = std::function<void(std::function<void()>)>;

  /// `post` runs a job on the server's thread. Throws a `DataError` for an address that games couldn't follow.
  HostedDatabase(std::string address, std::string secret, Post post);
  ~HostedDatabase();
  HostedDatabase(const HostedDatabase&) = delete;

  const std::string& Address() const { return _address; }

  /// `answered` is called on the server's thread.
  void Ask(Question question, Answered answered);
  /// Waits for the answer, so only before the server runs. Throws a `DataError` that tells what went wrong.
  Answer AskNow(Question question);
  /// In the same way all children of a place, a hundred at a time: no database gives out everything at once.
  void ReadNow(const DataPath& place, const std::function<void(const DataNode& some)>& receive);

private:
  struct Transfer;

  void Add(Question question, Answered answered);
  void Run();
  void Begin(Transfer& transfer);
  void Finish(std::unique_ptr<Transfer> transfer, int result);

  std::string _address, _secret;
  Post _post;
  std::shared_ptr<bool> _life = std::make_shared<bool>();

  // Of the thread that sends:
  void* _transfers;   // curl's "multi" handle
  std::string _host;  // to which the service has sent us on; empty for the address itself

  std::mutex _mutex;  // guards what follows
  std::deque<std::unique_ptr<Transfer>> _waiting;
  bool _isStopping = false;
  std::thread _thread;
};
