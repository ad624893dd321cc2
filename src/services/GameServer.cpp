#include "services/GameServer.h"

#include <algorithm>
#include <array>
#include <ranges>

#include "engine/core/Calendar.h"
#include "engine/core/Entropy.h"
#include "engine/core/Log.h"
#include "engine/data/Ciphers.h"
#include "engine/data/DataError.h"
#include "engine/data/Files.h"
#include "engine/data/JsonValue.h"
#include "engine/data/JsonWriter.h"
#include "framework/network/RequestRecords.h"
#include "framework/util/StringUtility.h"

namespace {
using Members = JsonValue::Members;

constexpr size_t LongestNick = 64, LongestText = 256, LongestReceipt = 64 << 10;  // in bytes
// The codes of a login. With the first three, the save in the cloud replaces that on the device.
constexpr int DifferentDevice = 1, Repair = 2, Rollback = 3, FirstCooltime = 1000, LastCooltime = 1999;
// The codes of a receipt.
constexpr int Confirmed = 0, AlreadyUsed = 1, InvalidReceipt = 2;

std::string RandomText(std::string_view letters, size_t size) {
  std::string text = Entropy::Bytes(size);
  for (char& c : text) c = letters[static_cast<unsigned char>(c) % letters.size()];
  return text;
}

std::string Upper(std::string text) {
  std::ranges::transform(text, text.begin(), [](unsigned char c) { return char(std::toupper(c)); });
  return text;
}

/// "Ann" and "ann" would be taken for each other. Any text fits into a key this way.
std::string NickKey(std::string nick) {
  std::ranges::transform(nick, nick.begin(), [](unsigned char c) { return char(std::tolower(c)); });
  return Ciphers::ToHex(nick);
}

DataPath PlaceOfPlayer(const std::string& uid) { return DataPath(".players") / DataPath(uid); }
DataPath PlaceOfReceipt(const std::string& receipt) {
  return DataPath(".receipts") / DataPath(Ciphers::ToHex(Ciphers::HmacSha256(receipt, "receipt")));
}

/// Those of the operators and of the game itself, however they are dressed up: "g.m.", "GM Tom", or "GM" with a Greek M
/// would be believed, too.
bool IsReserved(const std::string& nick) {
  constexpr std::string_view words[] = {"gm", "operator", "admin", "administrator", "moderator"};
  constexpr std::string_view titles[] = {"운영자", "運営", "管理员", "客服"};
  if (std::ranges::any_of(titles, [&](auto title) { return nick.contains(title); })) return true;
  const std::string plain =
      StringUtility::ReplaceAny(StringUtility::ReplaceAny(nick, {"Ｇ", "ｇ"}, "g"), {"Ｍ", "ｍ", "М", "м", "Μ"}, "m");
  std::string letters, word;
  bool isReserved = false;
  for (const char c : plain + ' ') {
    if (static_cast<unsigned char>(c) >= 128 || std::isalpha(static_cast<unsigned char>(c))) {
      word += char(std::tolower(static_cast<unsigned char>(c)));
    } else {
      isReserved |= std::ranges::count(words, word) > 0;
      letters += std::exchange(word, "");
    }
  }
  return isReserved || std::ranges::count(words, letters) > 0 || letters == "raid";
}

/// Most of what a game says is kept. A coupon is only looked up: games repeat one until they hear that it doesn't
/// exist.
bool HasShortTexts(const JsonValue& body) {
  auto* members = body.As<JsonValue::Members>();
  return members && std::ranges::all_of(*members, [](auto& member) {
           return member.first == "Coupon" ||
                  member.second.ToString().size() <= (member.first == "Receipt" ? LongestReceipt : LongestText);
         });
}

/// A mistake in it is told with its name.
JsonValue ReadFile(const std::string& file, const char* absent) {
  try {
    return JsonValue::Read(Files::Read(file).value_or(absent));
  } catch (const DataError& error) {
    throw DataError(file + ": " + error.what());
  }
}

void WriteCommon(JsonWriter& writer) {
  writer.Name("Common");
  writer.BeginObject();
  writer.Field("UnixTime", Calendar::UnixSeconds());
  writer.EndObject();
}

HttpAnswer Refusal(ErrorCode code, std::string_view message) {
  JsonWriter writer;
  writer.BeginObject();
  writer.Field("Code", int64_t(code));
  writer.Field("Message", message);
  WriteCommon(writer);
  writer.EndObject();
  return {.Status = 400, .Body = writer.Take()};
}
}  // namespace

struct GameServer::Request {
  std::shared_ptr<HttpExchange> exchange;
  JsonValue body;
  std::string uid, server;

  std::string Text(std::string_view name) const { return body[name].ToString(); }
  /// How many logins the device knows of.
  int64_t SentCount() const { return body["LCount"].ToInteger(); }
  /// What this server knows of the player, and what it knows of them on the game server they play on.
  DataPath Player() const { return PlaceOfPlayer(uid); }
  DataPath Here() const { return Player() / "Servers" / DataPath(server); }
  DataPath Nick(const std::string& nick) const {
    return DataPath(".nicks") / DataPath(server) / DataPath(NickKey(nick));
  }
  /// What holds for the player on all game servers, where their games can read it.
  DataPath Account() const { return DataPath("account") / DataPath(uid); }
  /// A node of the player below the game server's root.
  DataPath Own(const char* collection) const { return DataPath(server) / collection / DataPath(uid); }

  void Refuse(ErrorCode code, std::string_view message) const { exchange->Answer(Refusal(code, message)); }
  /// `write` adds the fields of the answer.
  void Answer(const std::function<void(JsonWriter&)>& write) const {
    JsonWriter writer;
    writer.BeginObject();
    WriteCommon(writer);
    write(writer);
    writer.EndObject();
    exchange->Answer({.Body = writer.Take()});
  }
  /// Answers once the write is safe.
  DatabaseHost::Done Then(std::function<void(JsonWriter&)> write) const {
    return [self = *this, write = std::move(write)](bool isSafe) {
      isSafe ? self.Answer(write)
             : self.exchange->Answer(HttpAnswer::Error(503, "The data can't be stored at the moment."));
    };
  }
};

GameServer::GameServer(DatabaseHost& database, const Accounts& accounts, const RemoteSettings& settings,
                       FilePaths files)
    : _database(database), _accounts(accounts), _settings(settings), _files(std::move(files)) {}

void GameServer::Handle(const std::shared_ptr<HttpExchange>& exchange, std::string_view path) {
  static const std::map<std::string_view, void (GameServer::*)(const Request&)> calls = {
      {"/live_qv/login", &GameServer::Login},
      {"/live_qv/create", &GameServer::Create},
      {"/live_qv/coupon", &GameServer::UseCoupon},
      {"/live_qv/change_nick", &GameServer::ChangeNick},
      {"/live_qv/receipt_and", &GameServer::CheckReceipt},
  };
  auto& call = exchange->Call();
  if (call.Method != "POST") return exchange->Answer(HttpAnswer::Error(405, "Only POST"));
  if (path == "/api/env/connect") return TellAddresses(exchange);
  auto found = calls.find(path);
  if (found == calls.end()) return exchange->Answer(HttpAnswer::Error(404, "No such call"));

  auto player = _accounts.Find(call.Token());
  if (!player || player->IsOperator) return exchange->Answer(HttpAnswer::Error(401, "No valid session"));
  if (!_calls.Take(player->Uid)) return exchange->Answer(HttpAnswer::Error(429, "Too many calls today."));
  Request request{exchange, {}, player->Uid, ""};
  try {
    request.body = JsonValue::Read(call.Body);
  } catch (const DataError& error) {
    return exchange->Answer(Refusal(ErrorCode::UnknownError, error.what()));
  }
  if (!HasShortTexts(request.body)) return request.Refuse(ErrorCode::UnknownError, "a text is too long");
  int64_t server = request.body["Common"]["Server"].ToInteger();
  if (!_settings.HasServer(server)) return request.Refuse(ErrorCode::UnknownError, "no such game server");
  request.server = std::to_string(server);
  auto run = [this, request, call = found->second](bool isFetched) {
    if (!isFetched) return request.exchange->Answer(HttpAnswer::Error(503, "The database doesn't answer."));
    try {
      (this->*call)(request);
    } catch (const DataError& error) {  // a mistake in one of the files that people edit
      LogError(request.exchange->Call().Path + " failed: " + error.what());
      request.exchange->Answer(HttpAnswer::Error(500, "Internal error."));
    }
  };
  std::vector<DataPath> places = {request.Player(), request.Account(), request.Own("userinfo"), request.Own("device"),
                                  DataPath("reset_user") / DataPath(request.uid)};
  if (const std::string receipt = request.Text("Receipt"); !receipt.empty()) places.push_back(PlaceOfReceipt(receipt));
  _database.Fetch(std::move(places), [this, request, run = std::move(run)](bool isFetched) {
    isFetched ? FetchNicks(request, run) : run(false);
  });
}

/// Whether a name is free depends on who has taken it. One may be asked for, or come back with an old save; then the
/// present one is given up.
void GameServer::FetchNicks(const Request& request, DatabaseHost::Done done) const {
  const std::string present = _database[request.Here()]["Nick"].ToText(),
                    saved = _database[request.Own("userinfo") / "UserData" / "Nickname"].ToText();
  std::vector<DataPath> nicks;
  for (auto& nick : {request.Text("Nick"), request.Text("TargetNick"), saved == present ? "" : saved}) {
    if (!nick.empty()) nicks.push_back(request.Nick(nick));
  }
  if (!nicks.empty() && !present.empty()) nicks.push_back(request.Nick(present));
  _database.Fetch(nicks, [=, this](bool isFetched) {
    std::vector<DataPath> owners;
    for (auto& nick : nicks) {
      const std::string owner = _database[nick].ToText();
      if (!owner.empty() && owner != request.uid) owners.push_back(PlaceOfPlayer(owner));
    }
    isFetched ? _database.Fetch(std::move(owners), done) : done(false);
  });
}

void GameServer::NoteWherePlayersAre() {
  std::vector<DataChange> changes;
  for (auto& [uid, player] : _database[".players"].Children()) {
    const DataPath place = DataPath("account") / DataPath(uid) / "at";
    for (auto& [server, here] : player["Servers"].Children()) {
      if (_database[place].IsEmpty() && !here["Nick"].IsEmpty())
        changes.push_back({place, JsonValue(Members{{"Server", server}, {"Nick", here["Nick"].ToText()}})});
    }
  }
  if (!changes.empty()) _database.Update({}, std::move(changes));
}

/// The newest device has the account. Another one that comes back gets the save that the cloud holds.
void GameServer::Login(const Request& request) {
  if (_settings.IsClosed(request.server, request.uid, request.body["Common"]["ApplicationVersion"].ToString()))
    return request.Refuse(ErrorCode::Maintenance, "the server is under maintenance");
  auto& here = _database[request.Here()];
  if (here.IsEmpty()) return request.Refuse(ErrorCode::NOT_FOUND_USER, "no account on this server");

  const DataPath ordered = request.Account() / "login_code" / DataPath(request.server);
  const int64_t order = _database[ordered].ToInteger();
  if (order == int64_t(ErrorCode::BLACK_USER)) return request.Refuse(ErrorCode::BLACK_USER, "the account is banned");
  if (order >= FirstCooltime && order <= LastCooltime) {
    return request.Answer([&](JsonWriter& writer) {
      writer.Field("Code", order);
      // Without one the game would mark a login by itself, which ends that of another device.
      writer.Field("Session", "paused");
    });
  }

  const bool isRepaired = order == Repair || order == Rollback;
  const int64_t code = isRepaired ? order : CodeOfDevice(request), sentCount = request.SentCount();
  // A device counts its logins on all servers together. Always beyond what it has sent, so that none comes twice.
  const int64_t count = std::max(here["LCount"].ToInteger(), sentCount) + 1;
  const std::string device = request.Text("Device");
  const std::string session = RandomText("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789", 8);

  std::vector<DataChange> changes;
  changes.push_back({request.Here() / "Device", JsonValue(device)});
  changes.push_back({request.Here() / "LCount", JsonValue(count)});
  changes.push_back(
      {request.Here() / "Replaced", code ? JsonValue(Members{{"LCount", sentCount}, {"Code", code}}) : JsonValue()});
  if (isRepaired) {
    changes.push_back({ordered, {}});
    changes.push_back(
        {request.Own("userinfo") / "Logins", {}});  // so that no device takes its own save for a later one
  }
  // Games hear only changes: from here on, each number that an operator writes is one.
  changes.push_back({request.Account() / "server_status" / DataPath(request.server), JsonValue(0)});
  // Whoever comes back after a data reset that was broken off keeps the account.
  auto resetWish = DataPath("reset_user") / DataPath(request.uid);
  if (!_database[resetWish].IsEmpty()) changes.push_back({resetWish, {}});
  FitNickToSave(request, code, changes);
  // The device's mark of this login, which all devices of the account watch. It opens nothing. The one that it replaces
  // leaves its newest state to it, also where this device must ask twice. Once that has saved, it has gone on already.
  auto& last = _database[request.Own("device")]["Login"];
  const bool hasSaved = _database[request.Own("userinfo")]["Session"].ToText() == last["Session"].ToText();
  const bool asksAgain = last["Device"].ToText() == device && !hasSaved;
  const std::string before = last[asksAgain ? "Before" : "Session"].ToText();
  changes.push_back(
      {request.Own("device") / "Login",
       JsonValue(Members{{"Device", device}, {"Session", session}, {"Ts", Calendar::UnixMs()}, {"Before", before}})});
  _database.Update({}, std::move(changes), AnswerLogin(request, code, count, session));
}

/// A save from before a change of name holds the old one, under which nobody may speak or join a raid, and the gems
/// that the new one has cost. So the old name comes back with it, unless it is somebody else's by now. The new one
/// stays theirs: the save of a device may have paid for it, which then asks for it again. An operator takes nothing
/// away by giving back an old save.
void GameServer::FitNickToSave(const Request& request, int64_t code, std::vector<DataChange>& changes) const {
  const DataPath place = request.Own("userinfo") / "UserData" / "Nickname";
  const std::string nick = _database[request.Here()]["Nick"].ToText(), saved = _database[place].ToText();
  const bool differs = !saved.empty() && saved != nick, isRepaired = code == Repair || code == Rollback;
  if (differs && !isRepaired && IsNickFree(request, saved)) {
    changes.push_back({request.Here() / "LeftNick", JsonValue(nick)});
    return SetNick(request, saved, changes);
  }
  if (differs) changes.push_back({place, JsonValue(nick)});
  changes.push_back({request.Account() / "at", JsonValue(Members{{"Server", request.server}, {"Nick", nick}})});
}

/// Whether the save in the cloud replaces that on the device, and why.
int64_t GameServer::CodeOfDevice(const Request& request) const {
  auto& here = _database[request.Here()];
  const std::string known = here["Device"].ToText();
  if (!known.empty() && known != request.Text("Device")) return DifferentDevice;
  // A device that asks with the same count again never got the answer. It must hear once more that its save is the old
  // one, or that would replace the new one.
  auto& replaced = here["Replaced"];
  return replaced["LCount"].ToInteger(-1) == request.SentCount() ? replaced["Code"].ToInteger() : 0;
}

DatabaseHost::Done GameServer::AnswerLogin(const Request& request, int64_t code, int64_t count,
                                           std::string session) const {
  return request.Then([=, this](JsonWriter& writer) {
    auto& save = _database[request.Own("userinfo")];
    writer.Name("UserData");
    save["UserData"].IsEmpty() ? writer.Null() : save.WriteTo(writer);
    writer.Field("Code", save.IsEmpty() ? 0 : code);
    writer.Field("OpenId", _database[request.Player()]["SupportId"].ToText());
    const std::string nick = _database[request.Here()]["Nick"].ToText();
    writer.Field("ChangeNick", _settings.IsBadNick(nick) || IsReserved(nick));
    writer.Field("Session", session);
    writer.Field("LCount", count);
  });
}

void GameServer::Create(const Request& request) {
  // Whoever got no answer asks again, and has the account already.
  if (_database.Find(request.Here()) && _database.Find(request.Own("userinfo") / "UserData")) {
    return _database.WhenSafe(AnswerCreated(request));
  }
  std::string nick = request.Text("Nick");
  if (!IsNickFree(request, nick))
    return request.Refuse(ErrorCode::NICKNAME_DUPLICATION_WRONG, "the nickname can't be used");

  JsonValue save = ReadFile(_files.StartingSave, "");
  auto known = _database[request.Player()]["SupportId"].ToText();
  std::string supportId = known.empty() ? NewSupportId() : known;
  int64_t now = Calendar::UnixMs();
  auto& user = save.Ensure("UserData");
  user.Ensure("OpenId") = supportId;
  user.Ensure("Nickname") = nick;
  user.Ensure("Device") = request.Text("Device");
  user.Ensure("Server") = std::atoi(request.server.c_str());
  user.Ensure("CreateTs") = now / 1000 * 1000;
  save.Ensure("SaveTs") = now;

  std::vector<DataChange> changes;
  changes.push_back({request.Player() / "SupportId", JsonValue(supportId)});
  changes.push_back({DataPath(".support") / DataPath(supportId), JsonValue(request.uid)});
  changes.push_back({request.Here() / "Device", JsonValue(request.Text("Device"))});
  changes.push_back({request.Here() / "Replaced", {}});
  SetNick(request, nick, changes);
  changes.push_back({request.Account() / "open_id", JsonValue(supportId)});
  changes.push_back({request.Own("userid"), JsonValue(now)});
  changes.push_back({request.Own("userinfo"), save});
  _database.Update({}, std::move(changes), AnswerCreated(request));
}

DatabaseHost::Done GameServer::AnswerCreated(const Request& request) const {
  return request.Then([this, request](JsonWriter& writer) {
    writer.Field("Uid", request.uid);
    writer.Field("SupportId", _database[request.Player()]["SupportId"].ToText());
    writer.Field("Nick", _database[request.Here()]["Nick"].ToText());
    writer.Name("Repository");
    _database[request.Own("userinfo")].WriteTo(writer);
  });
}

/// It is its owner's as long as they bear it: whoever deletes their account to begin anew, may want the old name.
bool GameServer::IsNickFree(const Request& request, const std::string& nick) const {
  bool isText = !nick.empty() && nick.size() <= LongestNick && !nick.starts_with(' ') && !nick.ends_with(' ') &&
                std::ranges::none_of(nick, [](unsigned char c) { return c < 32 || c == 127 || c == '<'; });  // no tags
  if (!isText || StringUtility::HoldsInvisible(nick) || _settings.IsBadNick(nick) || IsReserved(nick)) return false;
  const std::string owner = _database[request.Nick(nick)].ToText();
  auto& bearer = _database[PlaceOfPlayer(owner) / "Servers" / DataPath(request.server)];
  return owner.empty() || owner == request.uid || std::ranges::none_of(std::array{"Nick", "LeftNick"}, [&](auto* name) {
           return NickKey(bearer[name].ToText()) == NickKey(nick);
         });
}

void GameServer::SetNick(const Request& request, const std::string& nick, std::vector<DataChange>& changes) const {
  changes.push_back({request.Nick(nick), JsonValue(request.uid)});
  changes.push_back({request.Here() / "Nick", JsonValue(nick)});
  changes.push_back({request.Account() / DataPath(request.server), JsonValue(nick)});
  changes.push_back({request.Account() / "at", JsonValue(Members{{"Server", request.server}, {"Nick", nick}})});
}

/// Short, for players to read out to the support: without letters that look alike.
std::string GameServer::NewSupportId() const {
  std::string id;
  do {
    id = RandomText("ABCDEFGHJKLMNPQRSTUVWXYZ23456789", 10);
  } while (_database.Find(DataPath(".support") / DataPath(id)));
  return id;
}

/// Null where there is none. Neither players nor those who edit the file need mind capital letters. A mistake in the
/// file is the operator's to hear of: a game asks at each login for what has had no answer, and wouldn't get in without
/// one.
JsonValue GameServer::FindCoupon(const std::string& code) const {
  try {
    const auto coupons = ReadFile(_files.Coupons, "null");
    if (auto* all = coupons.As<Members>()) {
      for (auto& [name, coupon] : *all) {
        if (Upper(name) != code) continue;
        if (coupon["Gem"].ToInteger() > 0) return coupon;
        throw DataError(_files.Coupons + ": " + name + " has no \"Gem\"");
      }
    }
  } catch (const DataError& error) {
    LogError(std::string("A coupon is refused: ") + error.what());
  }
  return {};
}

/// A request that is sent again, as its answer was lost, carries the number of the first attempt: it gets the same
/// answer, whatever has become of the coupon since. That may be on another device, where the player goes on without the
/// save that holds the gems. Older games send a time only, which two devices may share. A login that another has ended
/// uses up no coupon, since it can't save the gems.
void GameServer::UseCoupon(const Request& request) {
  if (!_database.Find(request.Here())) return request.Refuse(ErrorCode::NOT_FOUND_USER, "no account on this server");
  std::string session = request.Text("Session"), newest = _database[request.Own("device")]["Login"]["Session"].ToText();
  if (!session.empty() && !newest.empty() && session != newest)
    return request.Refuse(ErrorCode::UnknownError, "the account has logged in elsewhere");
  const std::string code = Upper(request.Text("Coupon")), device = request.Text("Device");
  if (!DataPath::IsKey(code)) return request.Refuse(ErrorCode::COUPON_NOT_FOUND, "no such coupon");
  auto place = request.Here() / "Coupons";
  auto& used = _database[place];
  const int64_t attempt = request.body["Attempt"].ToInteger();
  const int64_t sent = attempt > 0 ? attempt : request.body["Common"]["UnixTime"].ToInteger();
  const bool isRepeated =
      sent > 0 && used[code]["Sent"].ToInteger() == sent && (attempt > 0 || used[code]["Device"].ToText() == device);
  auto pay = [&request](int64_t gem) { return request.Then([gem](JsonWriter& writer) { writer.Field("Gem", gem); }); };
  if (isRepeated && !used[code]["Gem"].IsEmpty()) return _database.WhenSafe(pay(used[code]["Gem"].ToInteger()));

  const JsonValue coupon = FindCoupon(code);
  if (coupon.IsNull()) return request.Refuse(ErrorCode::COUPON_NOT_FOUND, "no such coupon");
  if (coupon["Until"].ToInteger(INT64_MAX) < Calendar::UnixSeconds()) {
    return request.Refuse(ErrorCode::COUPON_EXPIRED, "the coupon's time is over");
  }

  const std::string group = coupon["Group"].ToString(code);
  if (!used[code].IsEmpty() && !isRepeated) return request.Refuse(ErrorCode::COUPON_USED, "the coupon is used");
  for (auto& [other, use] : used.Children()) {
    if (other != code && use["Group"].ToText() == group)
      return request.Refuse(ErrorCode::COUPON_USED_SAME_TYPE, "one of its kind is used");
  }
  const int64_t gem = coupon["Gem"].ToInteger();
  _database.Set(place / DataPath(code),
                JsonValue(Members{{"Group", group}, {"Sent", sent}, {"Device", device}, {"Gem", gem}}), pay(gem));
}

void GameServer::ChangeNick(const Request& request) {
  std::string nick = request.Text("TargetNick"), old = _database[request.Here()]["Nick"].ToText();
  if (old.empty()) return request.Refuse(ErrorCode::NOT_FOUND_USER, "no account on this server");
  auto answer = [](int64_t code) { return [code](JsonWriter& writer) { writer.Field("Code", code); }; };
  if (!IsNickFree(request, nick)) return request.Answer(answer(int64_t(ErrorCode::NICKNAME_DUPLICATION_WRONG)));

  std::vector<DataChange> changes;
  SetNick(request, nick, changes);
  if (NickKey(nick) != NickKey(old)) changes.push_back({request.Nick(old), {}});
  if (nick != old) {
    changes.push_back({request.Own("change_nick") / DataPath(DatabaseHost::NewKey()),
                       JsonValue(Members{{"from", old}, {"to", nick}, {"time", Calendar::UnixMs()}})});
  }
  _database.Update({}, std::move(changes), request.Then(answer(0)));
}

/// A purchase counts once. Where the answer was lost, or the game closed before it gave out the goods, the same player
/// may ask again until the purchase stands in their save. Even then the answer names the product to them alone,
/// so that their game knows that it may close the purchase at the store. The goods belong to the game server on which
/// they were bought, also where the player has gone on to another one before the store heard of them. That one may
/// close the purchase, too, once they are given.
void GameServer::CheckReceipt(const Request& request) {
  std::string product = request.Text("PurchaseKey"), receipt = request.Text("Receipt");
  auto answer = [=](int64_t code, bool isOwn = true) {
    return [=](JsonWriter& writer) {
      if (isOwn) {
        writer.Name("Product");
        writer.BeginObject();
        writer.Field("transactionId", receipt);
        writer.Field("productId", product);
        writer.EndObject();
      }
      writer.Field("Code", code);
    };
  };
  if (product.empty() || receipt.empty()) return request.Answer(answer(InvalidReceipt));

  const DataPath place = PlaceOfReceipt(receipt);
  if (auto* known = _database.Find(place)) {
    const bool isSame = (*known)["Uid"].ToText() == request.uid && (*known)["Product"].ToText() == product;
    const std::string noted = (*known)["Server"].ToText();
    std::map<std::string, DataPath> saves;  // of the player, by their game servers
    for (auto& server : _database[request.Player()]["Servers"].Children()) saves[server.first];
    if (!noted.empty()) saves[noted];
    for (auto& [server, save] : saves) save = DataPath(server) / "userinfo" / DataPath(request.uid);
    const auto places = std::views::values(saves);
    return _database.Fetch({places.begin(), places.end()}, [=, this](bool isFetched) {
      if (!isFetched) return request.exchange->Answer(HttpAnswer::Error(503, "The database doesn't answer."));
      const auto holder = std::ranges::find_if(saves, [&](auto& save) {
        return std::ranges::any_of(_database[save.second / "UserData/IAP"].Children(),
                                   [&](auto& log) { return log.second["Tid"].ToText() == receipt; });
      });
      const bool isGranted = holder != saves.end();
      const std::string server = !noted.empty() ? noted : isGranted ? holder->first : request.server;
      auto done = request.Then(answer(isSame && !isGranted ? Confirmed : AlreadyUsed, isSame));
      if (isSame && server != request.server) {
        done = request.Then([=](JsonWriter& writer) {
          writer.Field("Code", int64_t(AlreadyUsed));
          writer.Field("GivenElsewhere", int64_t(isGranted));
        });
      }
      // Older versions didn't note the server.
      isSame&& noted.empty() ? _database.Set(place / "Server", JsonValue(server), done) : _database.WhenSafe(done);
    });
  }
  _database.Set(
      place,
      JsonValue(
          Members{{"Uid", request.uid}, {"Product", product}, {"Server", request.server}, {"Ts", Calendar::UnixMs()}}),
      request.Then(answer(Confirmed)));
}

void GameServer::TellAddresses(const std::shared_ptr<HttpExchange>& exchange) const {
  std::string origin = exchange->Call().Origin();
  exchange->Answer({.Body = JsonValue(Members{{"Common", Members{{"UnixTime", Calendar::UnixSeconds()}}},
                                              {"ApiURL", origin + "/game/"},
                                              {"ResourceUrl", origin + "/files/Bundles/"},
                                              {"MasterUrl", origin + "/files/Master/"}})
                                .Write()});
}
