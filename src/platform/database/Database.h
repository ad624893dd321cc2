#pragma once
#include <chrono>
#include <map>

#include "engine/core/Handle.h"
#include "platform/database/DatabaseListener.h"
#include "platform/database/DatabaseReference.h"
#include "platform/database/PushKeys.h"

class Account;
class DatabaseFeed;
class DatabaseWatch;
struct HttpRequest;
struct HttpResponse;

/// A realtime database: one JSON tree that many players read, change and watch at the same time. It speaks the REST
/// form of hosted ones, so the address alone decides whose it is. A server whose database has moved tells the new one.
///
/// Every call ends by itself; until its time is over, a break or a busy server is tried again. The calls of one client
/// take effect in their order wherever they concern the same place or its neighbours.
class Database : public Object {
public:
  /// With an account, each request carries its token. Patience is the longest that a call lasts, in seconds. Our own
  /// server can tell of all that is watched on one connection.
  explicit Database(std::string address, Ref<Account> account = nullptr, float patience = 15, bool isOwnServer = false);
  ~Database() override;

  DatabaseReference Root() { return {Ref(this), ""}; }
  /// Whether the latest request got an answer, if only a refusal. Without one each is asked again until its time is up.
  bool IsAnswering() const { return _isAnswering; }

private:
  friend class DatabaseFeed;
  friend class DatabaseQuery;
  friend class DatabaseReference;
  friend class DatabaseWatch;
  using Moment = std::chrono::steady_clock::time_point;
  class Turn;

  Task<DatabaseSnapshot> ReadAsync(std::string path, DatabaseOrder order);
  Task<WriteResult> WriteAsync(std::string method, std::string path, std::string body);
  Task<WriteResult> TransactAsync(std::string path, std::function<bool(JsonValue&)> change);
  Ref<DatabaseListener> Listen(const std::string& path, const DatabaseOrder& order, DatabaseListener::Event event,
                               DatabaseQuery::Handler handler);
  std::string NewKey();

  Task<WriteResult> SendWriteAsync(std::string method, std::string path, std::string body);
  Task<WriteResult> SendTransactionAsync(std::string path, std::function<bool(JsonValue&)> change);
  Task<Ref<HttpResponse>> SendAsync(HttpRequest request, std::string path, DatabaseOrder order, Moment end);
  Task<> WaitToTryAgain(double seconds);
  std::string Url(std::string_view path, const DatabaseOrder& order, std::string_view token) const;
  /// How the order is told in an address.
  static std::vector<std::pair<std::string, std::string>> ParametersOf(const DatabaseOrder& order);
  std::string JointUrl(std::string_view wishes, std::string_view token) const;
  Ref<DatabaseFeed> FeedForWatch();
  void SplitFeeds() { _hasJointFeed = false; }
  Task<std::string> TokenAsync(std::string refused) const;
  bool Follow(const HttpResponse& answer);
  void SetClock(const HttpResponse& answer);

  Moment EndOfPatience() const;

  std::string _address;
  Ref<Account> _account;
  float _patience;
  bool _isAnswering = true;

  std::map<int64_t, std::string> _writes;  // paths of those under way, by their number
  int64_t _lastWrite = 0;
  int32_t _pauses = 0;  // of the app
  std::map<std::pair<std::string, DatabaseOrder>, Handle<DatabaseWatch>> _watches;
  bool _hasJointFeed;
  Handle<DatabaseFeed> _feed;  // the joint one

  PushKeys _keys;
  int64_t _clockError = 0;  // ms by which this device is behind the server
};
