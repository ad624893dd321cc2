#include "services/DatabaseService.h"

#include <algorithm>

#include "engine/core/Calendar.h"
#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/data/JsonValue.h"
#include "engine/data/JsonWriter.h"

namespace {
constexpr size_t MostPaths = 1000;        // of one update: each is checked and stored by itself, while all others wait
constexpr size_t LargestWrite = 2 << 20;  // these two are a few times what the save of a late player takes
constexpr int64_t MostValues = 120'000;
constexpr size_t MostStreams = 40;     // of one player; a game has less than half as many
constexpr int64_t EarlyLineMs = 2000;  // most clocks of games are less ahead
const HttpAnswer Denied = HttpAnswer::Error(401, "Permission denied");
const HttpAnswer Early = HttpAnswer::Error(503, "The key is of a time to come.");
const HttpAnswer Unreadable = HttpAnswer::Error(400, "Invalid data; couldn't parse JSON object, array, or value.");

std::string ETagOf(std::string_view json) {
  return json == "null" ? "null_etag" : Ciphers::ToBase64(Ciphers::Md5(json));
}

/// With the content's mark where the client wants it.
HttpAnswer AnswerOf(const HttpCall& call, std::string json, int status = 200) {
  HttpAnswer answer{.Status = status};
  if (call.Header("x-firebase-etag") == "true" || status == 412) answer.Headers = {{"ETag", ETagOf(json)}};
  if (call.Parameter("print") == "silent" && status == 200) {
    answer.Status = 204;
  } else {
    answer.Body = std::move(json);
  }
  return answer;
}

/// Sorted, a path stands right before the first of those that lie below it.
bool Overlap(const std::vector<DataChange>& changes) {
  std::vector<const DataPath*> paths;
  for (auto& change : changes) paths.push_back(&change.Path);
  std::ranges::sort(paths, {}, &DataPath::Keys);
  return std::ranges::adjacent_find(paths, [](auto* path, auto* next) { return next->StartsWith(*path); }) !=
         paths.end();
}

/// The key of the chat line that lies there; empty for another place.
std::string LineAt(const DataPath& place) {
  if (place[1] == "raid_notify") return place[2];
  return place[1] == "chat" || place[1] == "RaidChat" ? place[3] : "";
}

/// From here on it is copied, weighed and stored as one text.
DataNode Packed(const JsonValue& json) { return DataNode::OfJson(DataNode(json).ToJson()); }

/// Answers when the write is safe.
DatabaseHost::Done After(const std::shared_ptr<HttpExchange>& exchange, HttpAnswer answer) {
  return [exchange, answer = std::move(answer)](bool isSafe) {
    exchange->Answer(isSafe ? answer : HttpAnswer::Error(503, "The data can't be stored at the moment."));
  };
}
}  // namespace

void DatabaseService::Handle(const std::shared_ptr<HttpExchange>& exchange, std::string_view place) {
  if (auto* hosted = _database.Hosted()) {
    // No redirect, which clients would follow anew with each request: games remember this one.
    auto moved = HttpAnswer::Error(421, "The database is at " + hosted->Address());
    moved.Headers = {{"Location", hosted->Address()}};
    return exchange->Answer(std::move(moved));
  }
  auto& call = exchange->Call();
  constexpr std::string_view ending = ".json";
  if (!place.ends_with(ending)) return exchange->Answer(HttpAnswer::Error(404, "Addresses end with .json"));
  auto path = DataPath::Check(place.substr(0, place.size() - ending.size()));
  if (!path) return exchange->Answer(HttpAnswer::Error(400, "Invalid path: bad key, or too deep"));

  Request request{exchange, {}, std::move(*path)};
  if (auto token = call.Token(); !token.empty()) {
    auto player = _accounts.Find(token);
    if (!player) player = _accounts.FindVisitor(token);
    if (!player) return exchange->Answer(HttpAnswer::Error(401, "Auth token is expired"));
    request.player = std::move(*player);
  }

  if (!request.player.IsOperator &&
      (call.Body.size() > LargestWrite || DataNode::CountValues(call.Body) > MostValues)) {
    return exchange->Answer(HttpAnswer::Error(413, "The body is too large."));
  }
  if (request.player.Uid.empty() && call.Method != "GET") return exchange->Answer(Denied);

  try {
    if (call.Method == "GET") return Read(request);
    if (call.Method == "DELETE") return Write(request, {});
    if (call.Method == "PATCH") return Update(request);
    if (call.Method == "POST") return Add(request);
    if (call.Method != "PUT") return exchange->Answer(HttpAnswer::Error(405, "Unknown method"));

    auto json = JsonValue::Read(call.Body);
    if (!DataNode::Accepts(json, request.path.Size())) return exchange->Answer(Unreadable);
    Write(request, Packed(json));
  } catch (const DataError&) {
    exchange->Answer(Unreadable);
  }
}

void DatabaseService::Read(const Request& request) {
  auto& call = request.Call();
  if (!_rights.MayRead(request.player, request.path)) return request.exchange->Answer(Denied);
  if (call.Header("accept").contains("text/event-stream")) return Listen(request);

  DataQuery query;
  try {
    query = DataQuery::Of(call.Query);
  } catch (const DataError& error) {
    return request.exchange->Answer(HttpAnswer::Error(400, error.what()));
  }
  auto& node = _database[request.path];
  bool isShallow = call.Parameter("shallow") == "true";
  if (!node.HasChildren() || (query.IsWhole() && !isShallow)) {
    return request.exchange->Answer(AnswerOf(call, node.ToJson()));
  }
  auto result = query.Of(node);
  JsonWriter writer;
  if (result.empty()) {
    writer.Null();
  } else {
    writer.BeginObject();
    for (auto& [key, child] : result) {
      writer.Name(key);
      isShallow && child->HasChildren() ? writer.Bool(true) : child->WriteTo(writer);
    }
    writer.EndObject();
  }
  request.exchange->Answer(AnswerOf(call, writer.Take()));
}

void DatabaseService::Listen(const Request& request) {
  if (!_rights.MayListen(request.player, request.path)) return request.exchange->Answer(Denied);
  DataQuery query;
  try {
    query = DataQuery::Of(request.Call().Query);
  } catch (const DataError& error) {
    return request.exchange->Answer(HttpAnswer::Error(400, error.what()));
  }
  auto* exchange = request.exchange.get();
  const std::string listener = request.player.Uid.empty() ? request.Call().Peer : request.player.Uid;
  exchange->OpenStream("text/event-stream", [this, exchange, listener] {
    _streams.erase(exchange);
    std::erase(_streamsOf[listener], exchange);
    if (_streamsOf[listener].empty()) _streamsOf.erase(listener);
  });
  _streamsOf[listener].push_back(exchange);
  if (!request.player.IsOperator) CloseSurplusStreams(listener);
  auto& stream = _streams[exchange] = {request.exchange, request.player, nullptr};
  stream.subscription =
      _database.Watches().Add(request.path, query, [exchange](const DataWatches::Text& text) { exchange->Send(text); });
}

/// The oldest, which may well be left over from a game that was killed.
void DatabaseService::CloseSurplusStreams(const std::string& listener) {
  for (auto& open = _streamsOf[listener]; open.size() > MostStreams; open.pop_front()) {
    open.front()->CloseStream();
    _streams[open.front()].subscription = nullptr;
  }
}

void DatabaseService::KeepAlive() {
  static const auto alive = DataWatches::EventOf("keep-alive", "null");
  static const auto over = DataWatches::EventOf("auth_revoked", "\"credential is no longer valid\"");
  int64_t now = Calendar::UnixSeconds();
  for (auto& [exchange, stream] : _streams) {
    bool isOver = !stream.player.Uid.empty() && stream.player.Until <= now;
    exchange->Send(isOver ? over : alive);
    if (isOver) exchange->CloseStream();
  }
}

void DatabaseService::Write(const Request& request, DataNode node) {
  auto& [exchange, player, path] = request;
  // The condition comes first: what others have changed meanwhile can make an allowed write look like a forbidden one,
  // and its sender would give up instead of trying with the new value.
  if (auto& expected = request.Call().Header("if-match"); !expected.empty()) {
    if (!_rights.MayRead(player, path)) return exchange->Answer(Denied);
    std::string present = _database[path].ToJson();
    if (ETagOf(present) != expected) return exchange->Answer(AnswerOf(request.Call(), std::move(present), 412));
  }
  auto answer = AnswerOf(request.Call(), node.ToJson());
  Store(request, path, {{{}, std::move(node)}}, std::move(answer));
}

void DatabaseService::Update(const Request& request) {
  auto& [exchange, player, path] = request;
  auto json = JsonValue::Read(request.Call().Body);
  auto* members = json.As<JsonValue::Members>();
  if (!members) return exchange->Answer(HttpAnswer::Error(400, "Invalid data; an update is a JSON object."));
  if (members->size() > MostPaths && !player.IsOperator) {
    return exchange->Answer(HttpAnswer::Error(413, "The update has too many paths."));
  }

  std::vector<DataChange> changes;
  for (auto& [name, value] : *members) {
    auto child = DataPath::Check(name);
    if (!child || child->IsRoot() || !DataNode::Accepts(value, path.Size() + child->Size())) {
      return exchange->Answer(Unreadable);
    }
    changes.push_back({std::move(*child), Packed(value)});
  }
  if (Overlap(changes)) {
    return exchange->Answer(HttpAnswer::Error(400, "Invalid data; a path is an ancestor of another."));
  }
  auto answer = AnswerOf(request.Call(), request.Call().Body);
  if (changes.empty()) return exchange->Answer(std::move(answer));
  Store(request, path, std::move(changes), std::move(answer));
}

void DatabaseService::Add(const Request& request) {
  auto& [exchange, player, path] = request;
  auto json = JsonValue::Read(request.Call().Body);
  if (!DataNode::Accepts(json, path.Size() + 1)) return exchange->Answer(Unreadable);
  std::string key = DatabaseHost::NewKey();
  Store(request, path / DataPath(key), {{{}, Packed(json)}},
        AnswerOf(request.Call(), JsonValue(JsonValue::Members{{"name", key}}).Write()));
}

/// Old logs make room for new ones: who plays for months could save no more, since the game takes a refusal for a
/// fault.
bool DatabaseService::TakeShare(const std::string& uid, const DataPath& base, const std::vector<DataChange>& changes) {
  if (_shares.Take(uid, base, changes)) return true;
  auto old = base[1] == "log_db" ? _shares.RemovalOfOldLogs(uid) : std::vector<DataChange>();
  if (old.empty()) return false;
  _database.Update({}, std::move(old));
  return _shares.Take(uid, base, changes);
}

/// Games hear the last few keys only: lines from the future, and very many, would hide what all others say. An early
/// one is asked for again, by which time it may be due.
const HttpAnswer* DatabaseService::RefusalOfLine(const std::string& uid, const std::string& key) {
  if (key > DatabaseHost::KeyBegin(Calendar::UnixMs() + EarlyLineMs)) return &Early;
  return _lines.Take(uid) ? nullptr : &Denied;
}

void DatabaseService::Store(const Request& request, const DataPath& base, std::vector<DataChange> changes,
                            HttpAnswer answer) {
  auto& [exchange, player, path] = request;
  std::vector<DataPath> entered;  // raid rooms
  for (auto& change : changes) {
    const DataPath place = base / change.Path;
    if (!_rights.MayWrite(player, place, change.Node)) return exchange->Answer(Denied);
    if (player.IsOperator) continue;
    if (const std::string line = LineAt(place); !line.empty()) {
      if (auto* refusal = RefusalOfLine(player.Uid, line)) return exchange->Answer(*refusal);
    } else if (place[1].starts_with("Raid") && !_raidWrites.Take(player.Uid)) {  // each goes to all who are in a room
      return exchange->Answer(Denied);
    }
    if (place[1] != "Raid") continue;
    const DataPath room = DataPath(place[0]) / "Raid" / place[2];
    auto isChanged = [&](const char* field) {
      auto& value = place == room ? change.Node[field] : change.Node;
      return (place == room || place[3] == field) && value.ToInteger() != _database[room][field].ToInteger();
    };
    const bool isNew = isChanged("CreateTs");
    if (!isNew && !isChanged("UserCount")) continue;
    if ((isNew && !_newRooms.Take(player.Uid)) || !_entries.Take(player.Uid)) return exchange->Answer(Denied);
    entered.push_back(room);
  }
  if (!player.IsOperator && !TakeShare(player.Uid, base, changes)) {
    return exchange->Answer(HttpAnswer::Error(413, "The player's share of the database is used up."));
  }
  for (auto& room : entered) _seats.Seat(room, player.Uid);
  _database.Update(base, std::move(changes), After(exchange, std::move(answer)));
}
