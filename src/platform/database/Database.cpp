#include "platform/database/Database.h"

#include <algorithm>

#include "engine/core/Calendar.h"
#include "engine/core/DateTime.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/data/DataError.h"
#include "engine/net/HttpRequest.h"
#include "engine/scene/Scenes.h"
#include "platform/PlatformError.h"
#include "platform/account/Account.h"
#include "platform/database/DatabaseFeed.h"
#include "platform/database/DatabaseTree.h"
#include "platform/database/DatabaseWatch.h"

using namespace std::chrono_literals;

namespace {
constexpr int32_t mostRuns = 25;  // of one transaction
// Of a clock that is less wrong than this, an answer with whole seconds says nothing.
constexpr int64_t smallClockError = 5000;

bool IsPassing(int32_t status) { return status == 0 || status == 408 || status == 429 || status >= 500; }

/// A network that wants a login first answers in the place of the database, with a page of its own.
bool IsForeign(const HttpResponse& answer) { return answer.Succeeded() && answer.Body.starts_with('<'); }
}  // namespace

/// Holds a call back until the earlier writes to its place are through, and later calls until this one is.
class Database::Turn {
public:
  Turn(Database& database, std::string path, bool writes)
      : _database(database), _path(std::move(path)), _number(++database._lastWrite) {
    if (writes) _database._writes.emplace(_number, _path);
  }
  ~Turn() { _database._writes.erase(_number); }
  Turn(const Turn&) = delete;

  bool HasCome() const {
    auto earlier = std::ranges::subrange(_database._writes.begin(), _database._writes.lower_bound(_number));
    return std::ranges::none_of(earlier, [&](auto& write) { return DatabaseTree::Overlap(write.second, _path); });
  }

private:
  Database& _database;
  std::string _path;
  int64_t _number;
};

Database::Database(std::string address, Ref<Account> account, float patience, bool isOwnServer)
    : _address(std::move(address)), _account(std::move(account)), _patience(patience), _hasJointFeed(isOwnServer) {
  while (_address.ends_with('/')) _address.pop_back();
  Scenes::OnPaused().Subscribe(this, [this] { ++_pauses; });
}

Database::~Database() = default;

Database::Moment Database::EndOfPatience() const {
  auto seconds = std::chrono::duration<float>(_patience);
  return Calendar::Steady() + std::chrono::duration_cast<Moment::duration>(seconds);
}

Task<DatabaseSnapshot> Database::ReadAsync(std::string path, DatabaseOrder order) {
  Moment end = EndOfPatience();
  Turn turn(*this, path, false);
  while (!turn.HasCome()) co_await NextFrame();

  auto answer = co_await SendAsync({}, path, order, end);
  if (!answer->Succeeded()) throw PlatformError("can't read " + path + ": " + answer->Error);
  co_return DatabaseSnapshot(path.substr(path.rfind('/') + 1), JsonValue::Read(answer->Body), order);
}

Task<WriteResult> Database::WriteAsync(std::string method, std::string path, std::string body) {
  if (method == "PATCH" && body == "{}") co_return WriteResult::Done;
  try {
    co_return co_await SendWriteAsync(std::move(method), std::move(path), std::move(body));
  } catch (const Cancelled&) {
    co_return WriteResult::Cancelled;
  }
}

Task<WriteResult> Database::SendWriteAsync(std::string method, std::string path, std::string body) {
  // Whoever listens to the parent hears new children in the order in which they were written.
  Turn turn(*this, method == "PATCH" ? path : path.substr(0, path.rfind('/')), true);
  Moment end = EndOfPatience();
  while (!turn.HasCome()) co_await NextFrame();

  HttpRequest request{.Method = method, .Headers = {{"Content-Type", "application/json"}}, .Body = std::move(body)};
  auto answer = co_await SendAsync(std::move(request), path, {}, end);
  if (answer->Succeeded()) co_return WriteResult::Done;
  LogWarning("can't write " + path + ": " + answer->Error);
  co_return WriteResult::Failed;
}

Task<WriteResult> Database::TransactAsync(std::string path, std::function<bool(JsonValue&)> change) {
  try {
    co_return co_await SendTransactionAsync(std::move(path), std::move(change));
  } catch (const Cancelled&) {
    co_return WriteResult::Cancelled;
  } catch (const DataError& error) {  // an answer that nobody can read
    LogWarning(std::string("a transaction failed: ") + error.what());
    co_return WriteResult::Failed;
  }
}

Task<WriteResult> Database::SendTransactionAsync(std::string path, std::function<bool(JsonValue&)> change) {
  Turn turn(*this, path, true);
  Moment end = EndOfPatience();
  while (!turn.HasCome()) co_await NextFrame();

  auto answer = co_await SendAsync({.Headers = {{"X-Firebase-ETag", "true"}}}, path, {}, end);
  for (int32_t run = 0; run < mostRuns && (answer->Succeeded() || answer->Status == 412); ++run) {
    auto value = JsonValue::Read(answer->Body);
    if (!change(value)) co_return WriteResult::Cancelled;

    HttpRequest request{.Method = "PUT",
                        .Headers = {{"Content-Type", "application/json"}, {"if-match", answer->Header("ETag")}},
                        .Body = value.Write()};
    answer = co_await SendAsync(std::move(request), path, {}, end);
    if (answer->Succeeded()) co_return WriteResult::Done;
  }
  LogWarning("can't change " + path + ": " + answer->Error);
  co_return WriteResult::Failed;
}

Task<Ref<HttpResponse>> Database::SendAsync(HttpRequest request, std::string path, DatabaseOrder order, Moment end) {
  // Whoever can't tell whether a conditional write has arrived, must not write again.
  bool isRepeatable = std::ranges::find(request.Headers, "if-match", [](auto& header) { return header.first; }) ==
                      request.Headers.end();
  std::string refused;
  bool hasFollowed = false;
  for (auto pause = 250ms;; pause = std::min(pause * 2, 2000ms)) {
    std::string token;
    auto answer = New<HttpResponse>();
    try {
      token = co_await TokenAsync(refused);
      std::chrono::duration<float> left = end - Calendar::Steady();
      request.Url = Url(path, order, token);
      // The answer would repeat all that was sent.
      if (request.Method != "GET" && isRepeatable)
        request.Url += request.Url.contains('?') ? "&print=silent" : "?print=silent";
      request.Timeout = std::max(left.count(), 0.1f);
      answer = co_await request.SendAsync();
      SetClock(*answer);
      if (IsForeign(*answer)) {
        answer->Status = 0;
        answer->Error = "somebody else answers";
      }
    } catch (const PlatformError& error) {  // no token to be had: for now, or for good
      answer->Status = error.Code.empty() ? 0 : 403;
      answer->Error = error.what();
    }

    _isAnswering = !IsPassing(answer->Status);  // a proxy also speaks for a server that is gone
    if (_isAnswering) {
      for (auto& [place, watch] : _watches) {
        if (watch) watch->Hurry();
      }
    }
    if (Follow(*answer) && !std::exchange(hasFollowed, true)) continue;
    if (answer->Status == 401 && !token.empty() && refused.empty()) {
      refused = token;
      continue;
    }
    bool isLast = Calendar::Steady() + pause >= end;
    if (!IsPassing(answer->Status) || !isRepeatable || isLast) co_return answer;
    co_await WaitToTryAgain(std::chrono::duration<double>(pause).count());
  }
}

/// When the app is paused, it may never get another chance.
Task<> Database::WaitToTryAgain(double seconds) {
  const double end = Time::Now(Clock::Real) + seconds;
  for (const int32_t pauses = _pauses; pauses == _pauses && Time::Now(Clock::Real) < end;) co_await NextFrame();
}

std::string Database::Url(std::string_view path, const DatabaseOrder& order, std::string_view token) const {
  std::string url = _address;
  for (std::string_view name : DatabaseTree::Split(path)) url += "/" + UrlEscape(name);
  url += path.empty() ? "/.json" : ".json";

  char separator = '?';
  auto add = [&](std::string_view name, std::string_view value) {
    url += std::exchange(separator, '&') + std::string(name) + "=" + UrlEscape(value);
  };
  for (auto& [name, value] : ParametersOf(order)) add(name, value);
  if (!token.empty()) add("auth", token);
  return url;
}

std::vector<std::pair<std::string, std::string>> Database::ParametersOf(const DatabaseOrder& order) {
  std::vector<std::pair<std::string, std::string>> parameters;
  // Without a limit the order is the client's to make; databases want an index for it.
  if (order.IsLimited())
    parameters.emplace_back("orderBy", JsonValue(order.Child.empty() ? "$key" : order.Child).Write());
  if (order.First > 0) parameters.emplace_back("limitToFirst", std::to_string(order.First));
  if (order.Last > 0) parameters.emplace_back("limitToLast", std::to_string(order.Last));
  return parameters;
}

std::string Database::JointUrl(std::string_view wishes, std::string_view token) const {
  return _address + "/.streams?to=" + UrlEscape(wishes) + (token.empty() ? "" : "&auth=" + UrlEscape(token));
}

Ref<DatabaseFeed> Database::FeedForWatch() {
  if (!_hasJointFeed) return New<DatabaseFeed>(Ref(this), false);
  Ref<DatabaseFeed> feed(_feed.get());
  if (!feed) _feed = feed = New<DatabaseFeed>(Ref(this), true);
  return feed;
}

Task<std::string> Database::TokenAsync(std::string refused) const {
  if (!_account) co_return "";
  co_return co_await _account->TokenAsync(refused);
}

Ref<DatabaseListener> Database::Listen(const std::string& path, const DatabaseOrder& order,
                                       DatabaseListener::Event event, DatabaseQuery::Handler handler) {
  std::erase_if(_watches, [](auto& watch) { return !watch.second; });
  auto& known = _watches[{path, order}];
  Ref<DatabaseWatch> watch(known.get());
  if (!watch || watch->IsOver()) known = watch = New<DatabaseWatch>(Ref(this), path, order);
  return New<DatabaseListener>(watch, event, std::move(handler));
}

std::string Database::NewKey() { return _keys.Next(DateTime::UtcNow().UnixMs() + _clockError); }

/// Whether the answer says that the database is elsewhere; all further requests go there.
bool Database::Follow(const HttpResponse& answer) {
  std::string address = answer.Header("Location");
  if (answer.Status != 421 || !(address.starts_with("http://") || address.starts_with("https://"))) return false;
  if (std::exchange(_address, address) != address && _account) _account->DropToken();  // it may be from before the move
  return true;
}

/// A player whose clock is wrong would otherwise make keys that sort in front of everybody's, and never be read.
void Database::SetClock(const HttpResponse& answer) {
  auto server = DateTime::Parse(answer.Header("Date"));
  if (!server) return;
  int64_t error = server->UnixMs() - DateTime::UtcNow().UnixMs();
  _clockError = std::abs(error) < smallClockError ? 0 : error;
}
