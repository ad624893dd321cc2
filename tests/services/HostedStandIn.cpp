/*
 * Plays a hosted Firebase database for tests, over HTTP and in memory. Handle redirects or passes
 * a call to Answer, which checks token and path and then reads, writes or opens an event stream.
 * Writes end in Change, which updates the tree and then tells the watching streams. Tests reach
 * the same tree through At and Put, whose jobs are posted to the HTTP loop and so don't meet a
 * request halfway.
 */
#include "services/HostedStandIn.h"

#include <algorithm>
#include <future>

#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/data/JsonValue.h"
#include "engine/net/HttpRequest.h"
#include "services/players/Rights.h"
#include "services/players/SignedToken.h"

namespace {
// Made from the text alone, so equal contents have equal marks; Read and Write have to build that
// text in the same way, with WithLists.
std::string MarkOf(const std::string& json) {
  return json == "null" ? "null_etag" : Ciphers::ToBase64(Ciphers::Md5(json));
}

/// A list where more than half of the places up to the highest number are taken.
JsonValue WithLists(const DataNode& node) {
  if (!node.HasChildren()) return JsonValue::Read(node.ToJson());
  size_t end = 0;
  JsonValue::Members members;
  bool hasNumbersOnly = true;
  for (auto& [key, child] : node.Children()) {
    // "0" and "12" are numbers, "007" isn't, as a list would lose its zeros. Fewer than five
    // digits keep the list below 10,001 places.
    const bool isNumber = key.size() < 5 && std::ranges::all_of(key, ::isdigit) && (key == "0" || key[0] != '0');
    hasNumbersOnly &= isNumber;
    if (isNumber) end = std::max(end, size_t(std::stoi(key)) + 1);
    members.emplace_back(key, WithLists(child));
  }
  // Keys 0, 1 and 3 have end 4, and 3 * 2 > 4 makes a list with a gap at 2. Keys 0 and 3 give 2 *
  // 2 = 4, not more than end, and stay an object.
  if (!hasNumbersOnly || members.size() * 2 <= end) return members;
  JsonValue::List list(end);
  for (auto& [key, value] : members) list[size_t(std::stoi(key))] = std::move(value);
  return list;
}

// Walks down the rules, which must be an object, and notes the first .indexOn entry of a place. A
// part that begins with $ becomes *, which Read takes as a match for whatever key stands there.
void FindIndexes(const JsonValue& rules, const std::string& place, std::map<std::string, std::string>& indexes) {
  for (auto& [name, value] : *rules.As<JsonValue::Members>()) {
    if (name == ".indexOn") indexes[place] = value[0].ToString();
    if (value.As<JsonValue::Members>()) FindIndexes(value, place + "/" + (name[0] == '$' ? "*" : name), indexes);
  }
}
}  // namespace

HostedStandIn::HostedStandIn(std::chrono::milliseconds line) : _line(line) {
  FindIndexes(JsonValue::Read(Rights::HostedRules())["rules"], "", _indexes);
  _http.Start([this](const std::shared_ptr<HttpExchange>& exchange) {
    ++_requests;
    if (_line.count() == 0) return Handle(exchange);
    // Each delayed request sleeps in a thread of its own, so delays run side by side and the loop
    // stays free. Handle is posted back, since the tree belongs to the loop.
    _delays.emplace_back([this, exchange] {
      std::this_thread::sleep_for(_line);
      _http.Post([this, exchange] { Handle(exchange); });
    });
  });
}

HostedStandIn::~HostedStandIn() {
  // The sleeping threads still post to _http, so they have to end before it stops.
  _delays.clear();
  _http.Stop();
}

// Waits until the loop has run the job, which may therefore refer to the caller's variables.
// Called from the loop itself it would wait forever.
void HostedStandIn::Do(const std::function<void()>& job) {
  std::promise<void> done;
  _http.Post([&] {
    job();
    done.set_value();
  });
  done.get_future().wait();
}

// A place without data gives "null", the same text as JSON has for nothing.
std::string HostedStandIn::At(const std::string& path) {
  std::string json = "null";
  Do([&] {
    if (auto* node = _root.Find(path)) json = node->ToJson();
  });
  return json;
}

void HostedStandIn::Put(const std::string& path, const std::string& json) {
  Do([&] { Change(path, {{{}, JsonValue::Read(json)}}); });
}

void HostedStandIn::Change(const DataPath& base, const std::vector<DataChange>& changes) {
  for (auto& [path, node] : changes) _root.Set(base / path, node);
  _watches.Changed(base, changes);
}

void HostedStandIn::Handle(const std::shared_ptr<HttpExchange>& exchange) {
  auto& call = exchange->Call();
  // Sends the caller on to localhost at the same port, so a client has to follow redirects to get
  // anywhere. 307 keeps method and body; the query, with its auth, is put together again.
  if (call.Header("host").starts_with("127.0.0.1")) {
    std::string address = "http://localhost:" + std::to_string(_http.Port()) + call.Path;
    for (auto& [name, value] : call.Query)
      address += (address.contains('?') ? "&" : "?") + name + "=" + UrlEscape(value);
    return exchange->Answer({.Status = 307, .Headers = {{"Location", address}}});
  }
  try {
    HttpAnswer answer = Answer(exchange);
    // Checked after Answer, so the write has taken effect and the caller is told otherwise.
    if (call.Method != "GET" && !_lost.empty() && call.Path == "/" + _lost + ".json")
      answer = HttpAnswer::Error(503, "Lost");
    // Status 0 comes from an opened stream, which has nothing more to be answered here.
    if (answer.Status != 0) exchange->Answer(std::move(answer));
  } catch (const DataError& error) {
    exchange->Answer(HttpAnswer::Error(400, error.what()));
  }
}

HttpAnswer HostedStandIn::Answer(const std::shared_ptr<HttpExchange>& exchange) {
  auto& call = exchange->Call();
  if (!call.Header("authorization").empty()) return HttpAnswer::Error(401, "Unauthorized request.");
  const std::string token = call.Parameter("auth");
  const auto session = SignedToken::Read(token, Secret);
  // Either the secret itself or a token signed with it opens the database; a token whose Until is
  // the present second is already over.
  if (token != Secret && (!session || session->Until <= std::time(nullptr)))
    return HttpAnswer::Error(401, token.empty() ? "Permission denied" : "Could not parse auth token.");
  const auto path = DataPath::Check(call.Path.substr(0, call.Path.rfind(".json")));
  if (!path || !call.Path.ends_with(".json")) return HttpAnswer::Error(404, "404 Not Found");
  if (!call.Header("accept").contains("text/event-stream"))
    return call.Method == "GET" ? Read(call, *path) : Write(call, *path);

  auto* stream = exchange.get();
  exchange->OpenStream("text/event-stream", [this, stream] { _streams.erase(stream); });
  // The stream's address is the key under which the watch is kept, and the callback above removes
  // it when the stream closes, before Send could meet an exchange that is gone.
  _streams[stream] = _watches.Add(*path, DataQuery::Of(call.Query), [stream](auto& text) { stream->Send(text); });
  return {.Status = 0};
}

HttpAnswer HostedStandIn::Read(const HttpCall& call, const DataPath& path) {
  const DataNode* node = _root.Find(path);
  // The parameter is JSON, so its quotes are taken off: "\"Score\"" becomes Score.
  const std::string order = call.Query.contains("orderBy") ? JsonValue::Read(call.Parameter("orderBy")).ToString() : "";
  if (!order.empty() && order != "$key") {
    const bool hasIndex = std::ranges::any_of(_indexes, [&](auto& index) {
      const DataPath place = index.first;
      return index.second == order && place.Size() == path.Size() &&
             std::ranges::equal(place.Keys(), path.Keys(), [](auto& a, auto& b) { return a == "*" || a == b; });
    });
    if (!hasIndex)
      return HttpAnswer::Error(400, "Index not defined, add \".indexOn\": \"" + order + "\", for path \"/" +
                                        path.ToText() + "\", to the rules");
  }
  DataNode found;
  const DataQuery query = DataQuery::Of(call.Query);
  if (node && query.IsWhole()) found = DataNode(*node);
  if (node && !query.IsWhole()) {
    for (auto& [key, child] : query.Of(*node)) found.Set(DataPath(key), *child);
  }
  HttpAnswer answer{.Body = WithLists(found).Write()};
  if (call.Header("x-firebase-etag") == "true") answer.Headers = {{"ETag", MarkOf(answer.Body)}};
  return answer;
}

HttpAnswer HostedStandIn::Write(const HttpCall& call, const DataPath& path) {
  const JsonValue value = JsonValue::Read(call.Method == "DELETE" ? "null" : call.Body);
  if (call.Method == "PATCH") {
    std::vector<DataChange> changes;
    // The names may be paths below the place. They go to Change together, so watchers hear of one
    // change with several parts.
    for (auto& [name, part] : *value.As<JsonValue::Members>()) changes.push_back({name, part});
    Change(path, changes);
  } else {
    const DataNode* node = _root.Find(path);
    const std::string present = node ? WithLists(*node).Write() : "null";
    // A writer that names a mark goes through only if nothing has changed since it read. Otherwise
    // it gets 412 with the present value and mark, enough to try again, and the tree stays as it
    // is.
    if (auto& expected = call.Header("if-match"); !expected.empty() && expected != MarkOf(present))
      return {.Status = 412, .Body = present, .Headers = {{"ETag", MarkOf(present)}}};
    Change(path, {{{}, value}});
  }
  return call.Parameter("print") == "silent" ? HttpAnswer{.Status = 204} : HttpAnswer{.Body = call.Body};
}
