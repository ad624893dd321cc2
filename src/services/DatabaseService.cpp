/*
 * Answers REST requests on a tree of JSON data and streams its changes to listeners. Handle finds
 * the player by token, checks path and size, and passes the request on by its method. Writes of
 * each kind come together in Store, which checks rights, gifts and limits and answers once the
 * data is safe. OpenStream enters a stream in _streams, _streamsOf and _signs; its closing
 * function clears the first two, and KeepAlive drops what is left in the third.
 */
#include "services/DatabaseService.h"

#include <algorithm>

#include "engine/core/Calendar.h"
#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/data/JsonReader.h"
#include "engine/data/JsonValue.h"
#include "engine/data/JsonWriter.h"
#include "master/define/ConstExtension.h"
#include "master/define/ItemEnums.h"
#include "services/data/ClientJson.h"

namespace {
constexpr size_t MostPaths = 1000;        // of one update: each is checked and stored by itself, while all others wait
constexpr size_t LargestWrite = 1 << 20;  // these two are twice what the save of a late player takes, or more
constexpr int64_t MostValues = 70'000;
// Bodies above 32 KiB also count against what one peer may send in large writes.
constexpr size_t LargeWrite = 32 << 10;
constexpr size_t MostPlaces = 40;  // to which one player listens; a game has less than half as many
constexpr auto SignOfLife = std::chrono::seconds(30);
constexpr int64_t EarlyLineMs = 2000;  // most clocks of games are less ahead
const HttpAnswer Denied = HttpAnswer::Error(401, "Permission denied");
const HttpAnswer Early = HttpAnswer::Error(503, "The key is of a time to come.");
const HttpAnswer Crowded = HttpAnswer::Error(429, "Too much at once.");
const HttpAnswer Unreadable = HttpAnswer::Error(400, "Invalid data; couldn't parse JSON object, array, or value.");

// The mark depends on the JSON text alone, so Write can compare a client's mark with one made anew
// from the present value.
std::string ETagOf(std::string_view json) {
  return json == "null" ? "null_etag" : Ciphers::ToBase64(Ciphers::Md5(json));
}

/// With the content's mark where the client wants it.
HttpAnswer AnswerOf(const HttpCall& call, std::string json, int status = 200) {
  HttpAnswer answer{.Status = status};
  // A failed condition brings the mark unasked, so that the client can try again with the value
  // and mark of this answer.
  if (call.Header("x-firebase-etag") == "true" || status == 412) answer.Headers = {{"ETag", ETagOf(json)}};
  // Only a success loses its body: a 412 keeps it even with "silent", since the client needs the
  // present value.
  if (call.Parameter("print") == "silent" && status == 200) {
    answer.Status = 204;
  } else {
    answer.Body = std::move(json);
  }
  return answer;
}

/// Sorted, a path stands right before the first of those that lie below it.
bool Overlap(const std::vector<DataChange>& changes) {
  // Pointers are sorted, so the changes themselves keep their order. "a/b", "c" and "a" become
  // "a", "a/b", "c", and the first two overlap.
  std::vector<const DataPath*> paths;
  for (auto& change : changes) paths.push_back(&change.Path);
  std::ranges::sort(paths, {}, &DataPath::Keys);
  return std::ranges::adjacent_find(paths, [](auto* path, auto* next) { return next->StartsWith(*path); }) !=
         paths.end();
}

/// The key of the chat line that lies there; empty for another place.
std::string LineAt(const DataPath& place) {
  // The key is the third part in "x/raid_notify/KEY" and the fourth in "x/chat/y/KEY".
  if (place[1] == "raid_notify") return place[2];
  return place[1] == "chat" || place[1] == "RaidChat" ? place[3] : "";
}

/// Why games would drop a present, or give nothing for it; empty where they give it.
std::string FaultOfPresent(const DataNode& present) {
  using enum E_ItemType;
  const std::string name = present["ItemType"].ToText();
  // An unknown or missing name becomes Stamina too, so one test below refuses these and Stamina
  // itself.
  const auto kind =
      E_ItemType(MembersOf(E_ItemType()).Find(name).value_or(int32_t(Stamina)));  // which is given nowhere
  if (kind == Stamina) return "No ItemType: " + (name.empty() ? "nothing" : name);
  const auto has = [&](const char* field) {
    const int64_t number = present[field].ToInteger();
    // The number must fit a positive int32_t: 2147483647 passes, while 0 and 2147483648 don't.
    return number >= 1 && number <= INT32_MAX;
  };
  if (!ConstExtension::IsCurrencyItemType(kind) && !has("ItemId")) return name + " without ItemId";
  // For these four kinds a present passes without a Count.
  const bool isOneAtLeast = kind == Equip || kind == Treasure || kind == Character || kind == MonthlyFee;
  return isOneAtLeast || has("Count") ? "" : name + " without Count, or with too high a one";
}

/// Of the first that is wrong in what is written to this place.
std::string FaultOfGifts(const DataPath& place, const DataNode& gifts) {
  // A write may hold many gifts, one gift or a single present. The search goes down until the
  // parent is "RewardItems"; what lies there is a present, and a write straight to such a place is
  // checked at once.
  if (place.Parent().Last() == "RewardItems") return FaultOfPresent(gifts);
  // Needed only where presents are included: a node without any passes this test and its children
  // are looked through.
  if (gifts["RewardItems"].HasChildren() && gifts["GiftId"].ToText().empty()) return "A gift without GiftId";
  for (auto& [name, child] : gifts.Children()) {
    if (const std::string fault = FaultOfGifts(place / name, child); !fault.empty()) return fault;
  }
  return "";
}

/// In a room that is no older, its owner may still be playing.
constexpr int64_t RaidLastsMs = 24 * 3600 * 1000ll;

/// Answers when the write is safe.
DatabaseHost::Done After(const std::shared_ptr<HttpExchange>& exchange, HttpAnswer answer) {
  // The exchange is held by the returned function, and so stays alive until the database has told
  // whether the write is safe.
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
  constexpr std::string_view ending = ".json", many = "/.streams";
  const bool isForMany = place == many && call.Method == "GET";
  // "/.streams" goes on as the root, to pass the same checks as other requests; the places it asks
  // for are checked one by one in OpenStream.
  if (isForMany) place = ending;
  if (!place.ends_with(ending)) return exchange->Answer(HttpAnswer::Error(404, "Addresses end with .json"));
  auto path = DataPath::Check(place.substr(0, place.size() - ending.size()));
  if (!path) return exchange->Answer(HttpAnswer::Error(400, "Invalid path: bad key, or too deep"));

  Request request{exchange, {}, std::move(*path)};
  // Without a token the request goes on with an empty Uid. A token that belongs to neither an
  // account nor a visitor ends here.
  if (auto token = call.Token(); !token.empty()) {
    auto player = _accounts.Find(token);
    if (!player) player = _accounts.FindVisitor(token);
    if (!player) return exchange->Answer(HttpAnswer::Error(401, "Auth token is expired"));
    request.player = std::move(*player);
  }
  if (request.player.IsOperator) exchange->AllowAnySize();

  // The size is compared first, so the values of a body that is too long aren't counted as well.
  if (!request.player.IsOperator &&
      (call.Body.size() > LargestWrite || DataNode::CountValues(call.Body) > MostValues)) {
    return exchange->Answer(HttpAnswer::Error(413, "The body is too large."));
  }
  if (request.player.Uid.empty() && call.Method != "GET") return exchange->Answer(Denied);
  // Zero for an operator, whose writes thus never count as large.
  const size_t size = request.player.IsOperator ? 0 : call.Body.size();
  if (size > LargeWrite && !_largeAtHome.Take(call.Peer, int64_t(size))) return exchange->Answer(Crowded);

  // A DataError from reading a body or the list of wishes becomes a 400 below. Read and Listen
  // catch that of a bad query themselves, to send its message.
  try {
    if (isForMany) return ListenToMany(request);
    if (call.Method == "GET") return Read(request);
    // An empty node deletes what lies at the path, so a deletion passes the same checks as other
    // writes.
    if (call.Method == "DELETE") return Write(request, {});
    if (call.Method == "PATCH") return Update(request);
    if (call.Method == "POST") return Add(request);
    if (call.Method != "PUT") return exchange->Answer(HttpAnswer::Error(405, "Unknown method"));

    auto json = ClientJson::Tidy(call.Body, request.path.Size());
    if (!json) return exchange->Answer(Unreadable);
    Write(request, DataNode::OfJson(std::move(*json)));
  } catch (const DataError&) {
    exchange->Answer(Unreadable);
  }
}

void DatabaseService::Read(const Request& request) {
  auto& call = request.Call();
  // A listener must pass this as well as MayListen, which also looks at the query.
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
  // A value without children is sent as it is, whatever the query asks; so is a whole node, unless
  // only its keys are wanted.
  if (!node.HasChildren() || (query.IsWhole() && !isShallow)) {
    return request.exchange->Answer(AnswerOf(call, node.ToJson()));
  }
  auto result = query.Of(node);
  JsonWriter writer;
  // Where the query finds nothing the answer is null, not an empty object.
  if (result.empty()) {
    writer.Null();
  } else {
    writer.BeginObject();
    for (auto& [key, child] : result) {
      writer.Name(key);
      // Shallow, {"a":{"b":1},"c":2} becomes {"a":true,"c":2}: only children that have children
      // themselves are cut short.
      isShallow && child->HasChildren() ? writer.Bool(true) : child->WriteTo(writer);
    }
    writer.EndObject();
  }
  request.exchange->Answer(AnswerOf(call, writer.Take()));
}

void DatabaseService::Listen(const Request& request) {
  DataQuery query;
  try {
    query = DataQuery::Of(request.Call().Query);
  } catch (const DataError& error) {
    return request.exchange->Answer(HttpAnswer::Error(400, error.what()));
  }
  if (!_rights.MayListen(request.player, request.path, query)) return request.exchange->Answer(Denied);
  OpenStream(request, {{request.path, query}}, false);
}

/// A place that is refused gets a "cancel"; the others go on.
void DatabaseService::ListenToMany(const Request& request) {
  std::vector<Wish> wishes;
  const auto json = JsonValue::Read(request.Call().Parameter("to"));
  const auto* list = json.As<JsonValue::List>();
  // As gives null for JSON that is no list. Forty places still pass; 41 are refused as a whole.
  if (!list || list->size() > MostPlaces) return request.exchange->Answer(Unreadable);
  for (auto& wish : *list) {
    DataQuery::Parameters parameters;
    const auto* members = wish.As<JsonValue::Members>();
    const auto path = DataPath::Check(wish["path"].ToString());
    if (!members || !path) return request.exchange->Answer(Unreadable);
    // The members carry the names of a query in an address, so the same DataQuery::Of can read
    // them; "path" is passed along with them.
    for (auto& [name, value] : *members) parameters[name] = value.ToString();
    wishes.push_back({*path, DataQuery::Of(parameters)});
  }
  OpenStream(request, wishes, true);
}

void DatabaseService::OpenStream(const Request& request, const std::vector<Wish>& wishes, bool isNumbered) {
  static const auto refused = DataWatches::EventOf("cancel", "\"Permission denied\"");
  // The functions below keep a plain pointer, since the entry in _streams owns the exchange. The
  // subscriptions lie in that same entry and go with it.
  auto* exchange = request.exchange.get();
  // Whoever has no Uid is counted by peer, so all such listeners of one peer share the limit of
  // places.
  const std::string listener = request.player.Uid.empty() ? request.Call().Peer : request.player.Uid;
  exchange->OpenStream("text/event-stream", [this, exchange, listener] {
    _streams.erase(exchange);
    // From here on the pointer is only compared, as the entry that owned the exchange is gone. An
    // emptied list is removed too, or the map would grow with each listener who ever came.
    std::erase(_streamsOf[listener], exchange);
    if (_streamsOf[listener].empty()) _streamsOf.erase(listener);
  });
  _streamsOf[listener].push_back(exchange);
  // Only a weak pointer is kept here, so that waiting for the next sign doesn't hold a closed
  // exchange in memory.
  _signs.emplace_back(Calendar::SteadyThroughSleep() + SignOfLife, request.exchange);
  auto& stream =
      _streams[exchange] = {request.exchange, request.player, {}, Rights::IsBanned(_database, request.player.Uid)};
  for (size_t i = 0; i < wishes.size(); ++i) {
    auto number = isNumbered ? std::make_shared<const std::string>("id: " + std::to_string(i) + "\n") : nullptr;
    auto send = [exchange, number = std::move(number)](const DataWatches::Text& text) {
      // A blank line ends an event in such a stream, so the id must go ahead of the text it
      // belongs to.
      if (number) exchange->Send(number);
      exchange->Send(text);
    };
    auto& [path, query] = wishes[i];
    // A single place has been checked in Listen already, which answers with an error instead of an
    // event.
    if (isNumbered && !_rights.MayListen(request.player, path, query)) {
      send(refused);
    } else {
      stream.subscriptions.push_back(_database.Watches().Add(path, query, std::move(send)));
    }
  }
  // Comes last, so that the subscriptions of the new stream are counted.
  if (!request.player.IsOperator) CloseSurplusStreams(listener);
}

/// The oldest, which may well be left over from a game that was killed.
void DatabaseService::CloseSurplusStreams(const std::string& listener) {
  auto& open = _streamsOf[listener];
  size_t places = 0;
  for (auto newest = open.rbegin(); newest != open.rend(); ++newest) {
    auto& stream = _streams[*newest];
    // Counted from the newest: with 10, 15 and 20 places, oldest first, the sums are 20, 35 and
    // 45, so the oldest is closed. A stream without subscriptions counts as one place, and the
    // newest always stays.
    places += std::max<size_t>(stream.subscriptions.size(), 1);
    if (places <= MostPlaces || newest == open.rbegin()) continue;
    stream.subscriptions.clear();
    stream.exchange->CloseStream();
  }
}

void DatabaseService::End(Stream& stream, const DataWatches::Text& reason) {
  // The subscriptions end first, so that no change can follow the reason.
  stream.subscriptions.clear();
  stream.exchange->Send(reason);
  stream.exchange->CloseStream();
}

void DatabaseService::EndStreamsOf(const std::string& uid) {
  static const auto over = DataWatches::EventOf("auth_revoked", "\"credential is no longer valid\"");
  // Looked up with find, since [] would leave an empty list for a player without streams.
  const auto streams = _streamsOf.find(uid);
  if (streams == _streamsOf.end()) return;
  for (auto* exchange : streams->second) End(_streams[exchange], over);
}

/// Each stream at its own time: all at once would keep everybody else waiting.
void DatabaseService::KeepAlive() {
  static const auto alive = DataWatches::EventOf("keep-alive", "null");
  static const auto over = DataWatches::EventOf("auth_revoked", "\"credential is no longer valid\"");
  const auto now = Calendar::SteadyThroughSleep();
  // Each entry is added with the same 30 seconds from its present, so the deque stays sorted by
  // time and the loop may stop at the first that isn't due. What it appends lies after now and
  // waits for a later call.
  for (; !_signs.empty() && _signs.front().first <= now; _signs.pop_front()) {
    const auto exchange = _signs.front().second.lock();
    const auto stream = _streams.find(exchange.get());
    // The exchange is gone or its stream closed; without a new entry it isn't looked at again.
    if (!exchange || stream == _streams.end()) continue;
    auto& player = stream->second.player;
    // Sessions without a Uid aren't ended by time.
    const bool isOver = !player.Uid.empty() && player.Until <= Calendar::UnixSeconds();
    // A ban and the lifting of one both end the stream, because its places were allowed by the
    // rights at its opening.
    if (isOver || Rights::IsBanned(_database, player.Uid) != stream->second.isBanned) {
      End(stream->second, over);
    } else {
      exchange->Send(alive);
      _signs.emplace_back(now + SignOfLife, exchange);
    }
  }
}

void DatabaseService::Write(const Request& request, DataNode node) {
  auto& [exchange, player, path] = request;
  // The condition comes first: what others have changed meanwhile can make an allowed write look like a forbidden one,
  // and its sender would give up instead of trying with the new value.
  if (auto& expected = request.Call().Header("if-match"); !expected.empty()) {
    // The 412 below carries the present value, so the sender must be allowed to read it.
    if (!_rights.MayRead(player, path)) return exchange->Answer(Denied);
    std::string present = _database[path].ToJson();
    if (ETagOf(present) != expected) return exchange->Answer(AnswerOf(request.Call(), std::move(present), 412));
  }
  auto& call = request.Call();
  // The node is turned into text only if the body or the mark needs it, which spares the work for
  // large silent writes. This must happen before the node is moved into Store.
  const bool isTold = call.Parameter("print") != "silent" || call.Header("x-firebase-etag") == "true";
  auto answer = AnswerOf(call, isTold ? node.ToJson() : "");
  // The empty path of the one change stands for the base itself.
  Store(request, path, {{{}, std::move(node)}}, std::move(answer));
}

void DatabaseService::Update(const Request& request) {
  auto& [exchange, player, path] = request;
  JsonReader reader(request.Call().Body);
  if (reader.Peek() != JsonReader::Kind::Object)
    return exchange->Answer(HttpAnswer::Error(400, "Invalid data; an update is a JSON object."));
  std::vector<DataChange> changes;
  reader.BeginObject();
  for (std::string_view name; reader.NextMember(name);) {
    // A name may itself be a path: "a/b" in an update of "x" writes to "x/a/b" and leaves the rest
    // of "x/a" alone.
    auto child = DataPath::Check(name);
    // An empty name would mean the updated place itself, not something below it.
    if (!child || child->IsRoot()) return exchange->Answer(Unreadable);
    auto json = ClientJson::Tidy(reader.Whole(), path.Size() + child->Size());
    if (!json) return exchange->Answer(Unreadable);
    changes.push_back({std::move(*child), DataNode::OfJson(std::move(*json))});
    // Tested while reading, so that a body with far more paths is given up at the 1001st.
    if (changes.size() > MostPaths && !player.IsOperator)
      return exchange->Answer(HttpAnswer::Error(413, "The update has too many paths."));
  }
  reader.End();
  // With both "a" and "a/b" the result would depend on which is written first.
  if (Overlap(changes)) {
    return exchange->Answer(HttpAnswer::Error(400, "Invalid data; a path is an ancestor of another."));
  }
  auto answer = AnswerOf(request.Call(), request.Call().Body);
  if (changes.empty()) return exchange->Answer(std::move(answer));
  Store(request, path, std::move(changes), std::move(answer));
}

void DatabaseService::Add(const Request& request) {
  auto& [exchange, player, path] = request;
  // The value will lie one level below the path, under the new key.
  auto json = ClientJson::Tidy(request.Call().Body, path.Size() + 1);
  if (!json) return exchange->Answer(Unreadable);
  std::string key = DatabaseHost::NewKey();
  // The sender learns the key from the answer, as {"name": KEY}.
  Store(request, path / DataPath(key), {{{}, DataNode::OfJson(std::move(*json))}},
        AnswerOf(request.Call(), JsonValue(JsonValue::Members{{"name", key}}).Write()));
}

/// Who plays for months, or on many devices, could save no more, since the game takes a refusal for a fault.
bool DatabaseService::TakeShare(const Request& request, const DataPath& base, const std::vector<DataChange>& changes) {
  auto& uid = request.player.Uid;
  auto& peer = request.Call().Peer;
  if (_shares.Take(uid, peer, base, changes)) return true;
  // Only where the share doesn't suffice is old data of the player removed, and the write then
  // tried once more. The removals have paths from the root, hence the empty base. Where nothing is
  // old, the refusal stands.
  auto old = _shares.RemovalOfOld(uid, base);
  if (old.empty()) return false;
  _database.Update({}, std::move(old));
  return _shares.Take(uid, peer, base, changes);
}

/// Games hear the last few keys only: lines from the future, and very many, would hide what all others say. Games ask
/// again for an early one, and for one of a crowded home; by then it may be due.
const HttpAnswer* DatabaseService::RefusalOfLine(const Request& request, const std::string& key) {
  if (key > DatabaseHost::KeyBegin(Calendar::UnixMs() + EarlyLineMs)) return &Early;
  if (!_linesAtHome.Take(request.Call().Peer)) return &Crowded;
  // This refusal is a 401, unlike the two above, which a game answers by asking again.
  return _lines.Take(request.player.Uid) ? nullptr : &Denied;
}

bool DatabaseService::LeaveOwnRooms(const DataPath& rooms, const std::string& uid) {
  std::vector<DataChange> left;
  for (auto& [id, room] : _database[rooms].Children()) {
    // Whoever got no further than to make it isn't in it, though others may be.
    const bool isOpen = room["OwnerUid"].ToText() == uid && _seats.IsMemberOrSeated(rooms / id, uid) &&
                        room["ClearTs"].ToInteger() == 0 &&
                        room["CreateTs"].ToInteger() > Calendar::UnixMs() - RaidLastsMs &&
                        _database[RaidSeats::MemberPlace(rooms / id, uid)]["reward"].ToInteger() == 0;
    // Returns before any removal, as the rooms in "left" are deleted only after the loop: one room
    // with others in it keeps the rest in place too.
    if (isOpen && room["UserCount"].ToInteger() > 1) return false;
    if (isOpen) left.push_back({DataPath(id), {}});
  }
  if (!left.empty()) _database.Update(rooms, std::move(left));
  return true;
}

void DatabaseService::Store(const Request& request, const DataPath& base, std::vector<DataChange> changes,
                            HttpAnswer answer) {
  auto& [exchange, player, path] = request;
  if (!_rights.MayWrite(player, base, changes)) return exchange->Answer(Denied);
  for (auto& change : changes) {
    const DataPath place = base / change.Path;
    const bool isGift = place[1] == "gift" || place[1] == "gift_all";
    // Servers that move here write from the root, and bring along whatever they have stored.
    if (!isGift || base.IsRoot() || change.Node.IsEmpty()) continue;
    if (const std::string fault = FaultOfGifts(place, change.Node); !fault.empty())
      return exchange->Answer(HttpAnswer::Error(400, fault + ". docs/server.md tells what a gift may hold."));
  }
  std::vector<DataPath> entered;  // raid rooms
  for (auto& change : changes) {
    if (player.IsOperator) break;
    const DataPath place = base / change.Path;
    if (const std::string line = LineAt(place); !line.empty()) {
      if (auto* refusal = RefusalOfLine(request, line)) return exchange->Answer(*refusal);
    } else if (place[1].starts_with("Raid") && !_raidWrites.Take(player.Uid)) {  // each goes to all who are in a room
      return exchange->Answer(Denied);
    }
    if (place[1] != "Raid") continue;
    const DataPath rooms = DataPath(place[0]) / "Raid", room = rooms / place[2];
    auto isChanged = [&](const char* field) {
      // A change may write the whole room or a single field. With 2 stored, writing 3 to
      // "x/Raid/r/UserCount" changes UserCount but not CreateTs, which makes it an entry into a
      // room that exists.
      auto& value = place == room ? change.Node[field] : change.Node;
      return (place == room || place[3] == field) && value.ToInteger() != _database[room][field].ToInteger();
    };
    const bool isNew = isChanged("CreateTs");
    // Other changes to a room cost nothing from the limits of rooms and entries.
    if (!isNew && !isChanged("UserCount")) continue;
    // Evaluated from left to right and only as far as needed: entering an existing room takes
    // nothing from the limits for new ones, while a new room also counts as an entry.
    const bool hasNewRooms = !isNew || (_newRooms.Take(player.Uid) && _roomsAtHome.Take(request.Call().Peer));
    if (!hasNewRooms || !_entries.Take(player.Uid)) return exchange->Answer(Denied);
    if (isNew && !LeaveOwnRooms(rooms, player.Uid)) return exchange->Answer(Denied);
    entered.push_back(room);
  }
  if (!player.IsOperator && !TakeShare(request, base, changes)) {
    return exchange->Answer(HttpAnswer::Error(413, "The player's share of the database is used up."));
  }
  // Seats and fights are noted only here, when no check can refuse the write any more, and before
  // the changes are moved away below.
  for (auto& room : entered) _seats.Seat(room, player.Uid);
  for (auto& change : changes) {
    const DataPath place = base / change.Path;
    // Four parts, as in "x/RaidBattle/r/y"; the parent, "x/RaidBattle/r", names the fight.
    if (place[1] == "RaidBattle" && place.Size() == 4) _fights.Note(place.Parent(), player.Uid, change.Node);
  }
  // The client gets its answer from After, once the database reports whether the data is stored.
  _database.Update(base, std::move(changes), After(exchange, std::move(answer)));
}
