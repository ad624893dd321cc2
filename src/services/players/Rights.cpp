#include "services/players/Rights.h"

#include <algorithm>
#include <map>

#include "engine/core/Format.h"
#include "engine/data/JsonValue.h"
#include "framework/network/RequestRecords.h"
#include "services/players/Forms.h"

namespace {
enum class Who { Nobody, Everybody, Players, Owner };

// Of a record, as JSON. Once it is looked into it takes up to twenty times as much.
constexpr size_t LargestRecord = 4 << 10, LargestWeek = 16 << 10, LargestTeam = 32 << 10;
constexpr size_t ByShare = SIZE_MAX;  // saves and logs, which lie packed: all of a player's together have a limit

/// Games write the token of their login into the save, with all of it or beside the children that they change. A device
/// that hasn't heard of a later login yet would replace the newer save with its own.
bool IsFromReplacedLogin(const DatabaseHost& database, const DataPath& path, const DataNode& node) {
  if (path.Size() < 3 || path[1] != "userinfo") return false;
  // The same holds while an operator works on the save, until the login that brings what they have written.
  if (database[DataPath("account") / DataPath(path[2]) / "login_code" / path[0]].ToInteger() != 0) return true;
  bool isWhole = path.Size() == 3;
  if (!isWhole && path[3] != "Session") return false;
  std::string session = (isWhole ? node["Session"] : node).ToText();
  std::string latest = database[DataPath(path[0]) / "device" / DataPath(path[2]) / "Login/Session"].ToText();
  return !session.empty() && !latest.empty() && session != latest;
}

/// A place and everything below it. "{server}" stands for a game server's number, "{shared}" for that or a place that
/// several of them share, "{player}" for a player's id, "*" for any key. An owner is the player who is named. With a
/// form, the place is a record that only changes as the form says.
struct Rule {
  struct Details {
    const Form* form = nullptr;
    size_t largest = LargestRecord;
    const char* index = "";   // the child by which games, the server and operators ask for the records of this place
    bool wantsProof = false;  // that the session is the owner's: it ends the account, see `Accounts`
  };
  DataPath place;
  Who reads, writes;
  Details details = {};
};

const std::vector<Rule>& Rules() {
  using enum Who;
  using namespace Forms;
  static const std::vector<Rule> rules = {
      {"union/remote", Everybody, Nobody},
      {"{server}/userinfo/{player}", Owner, Owner, {.largest = ByShare}},
      {"{server}/userinfo_manual/{player}", Owner, Owner, {.largest = ByShare}},
      {"{server}/userinfo_backup/{player}", Owner, Owner, {.largest = ByShare}},
      {"{server}/userid/{player}", Owner, Nobody},
      {"{server}/device/{player}", Owner, Owner},
      {"{server}/offline/{player}", Players, Owner, {&Free}},
      {"{server}/log_db/{player}", Owner, Owner, {.largest = ByShare}},
      {"{server}/battle_log/{player}", Owner, Owner, {.largest = ByShare}},
      {"{server}/doctor/{player}", Owner, Nobody},
      {"{server}/gift/{player}", Owner, Nobody},
      {"{server}/gift_all", Players, Nobody},
      {"{server}/change_nick/{player}", Owner, Nobody},
      {"account", Nobody, Nobody, {.index = "open_id"}},
      {"account/{player}", Owner, Nobody},
      {"push/{player}", Owner, Nobody},
      {"push_all", Players, Nobody},
      {"reset_user/{player}", Owner, Owner, {.wantsProof = true}},
      {"different_link_user/{player}", Owner, Owner},

      {"{server}/pvp_score/*/*/{player}", Players, Owner, {&Free, LargestWeek}},
      {"{server}/pvp_user/{player}", Players, Owner, {&Free, LargestTeam}},
      {"{server}/pvp_battle", Players, Nobody},
      {"{server}/user_stage_score/{player}", Players, Owner, {&Free}},
      {"{server}/user_defence_score/{player}", Players, Owner, {&Free}},
      {"{server}/user_nodieboss_score/{player}", Players, Owner, {&Free}},
      {"union/user_nodieboss_score/{player}_{server}", Players, Owner, {&Free}},
      {"{shared}/ranked_stage", Players, Nobody, {.index = "Rank"}},
      {"{shared}/ranked_stage_difficulty/*", Players, Nobody, {.index = "Rank"}},
      {"{shared}/ranked_defence", Players, Nobody, {.index = "Rank"}},
      {"{shared}/ranked_nodieboss", Players, Nobody, {.index = "Rank"}},
      {"{server}/ranked_pvp/*/*", Players, Nobody, {.index = "Score"}},

      {"{shared}/chat/*", Players, Nobody},
      {"{shared}/chat/*/*", Players, Players, {&OpenMessage}},
      {"{shared}/raid_notify", Players, Nobody},
      {"{shared}/raid_notify/*", Players, Players, {&OpenMessage}},
      {"{shared}/RaidChat/*", Players, Nobody},
      {"{shared}/RaidChat/*/*", Players, Players, {&RoomMessage}},
      {"{shared}/Raid", Players, Nobody, {.index = "CreateTs"}},
      {"{shared}/Raid/*", Players, Players, {&RaidRoom}},
      {"{shared}/RaidRoomUser/*", Players, Nobody},
      {"{shared}/RaidRoomUser/*/{player}", Players, Owner, {&RaidMember, LargestTeam}},
      {"{shared}/RaidBattle/*", Players, Nobody},
      {"{shared}/RaidBattle/*/*", Players, Players, {&RaidLog}},
  };
  return rules;
}

/// Whether the settings name such a game server, or such a place that several of them share for their raids.
bool IsKnown(const DatabaseHost& database, std::string_view key, std::string_view field) {
  return std::ranges::any_of(database["union/remote/ServerLive/Servers"].Children(), [&](auto& server) {
    auto& value = server.second[field];
    return !key.empty() && key == (field == "RaidPath" ? value.ToText() : std::to_string(value.ToInteger()));
  });
}
bool IsServer(const DatabaseHost& database, std::string_view key) { return IsKnown(database, key, "ServerIndex"); }

/// Whether a path lies at or below the rule's place; if so, whose place it is.
bool Matches(const DatabaseHost& database, const Rule& rule, const DataPath& path, std::string_view& owner) {
  if (path.Size() < rule.place.Size()) return false;
  for (size_t i = rule.place.Size(); i-- > 0;) {
    std::string_view wanted = rule.place[i], key = path[i];
    if (wanted == "{player}") {
      owner = key;
    } else if (wanted == "{player}_{server}") {
      size_t end = key.rfind('_');
      if (end == key.npos || !IsServer(database, key.substr(end + 1))) return false;
      owner = key.substr(0, end);
    } else if (wanted == "{server}") {
      if (!IsServer(database, key)) return false;
    } else if (wanted == "{shared}") {
      if (key != "union" && !IsServer(database, key) && !IsKnown(database, key, "RaidPath")) return false;
    } else if (wanted != "*" && wanted != key) {
      return false;
    }
  }
  return true;
}

/// A ban from one game server also holds where several of them meet.
bool IsBannedAt(const DatabaseHost& database, const std::string& uid, const std::string& root) {
  return IsServer(database, root) ? Rights::IsBanned(database, uid, root) : Rights::IsBanned(database, uid);
}

bool Is(const PlayerSession& player, Who who, std::string_view owner) {
  switch (who) {
    case Who::Nobody: return false;
    case Who::Everybody: return true;
    case Who::Players: return !player.Uid.empty();
    case Who::Owner: return !player.Uid.empty() && player.Uid == owner;
  }
  return false;
}
}  // namespace

bool Rights::MayRead(const PlayerSession& player, const DataPath& path) const {
  if (player.IsOperator) return !path.IsRoot();
  return std::ranges::any_of(Rules(), [&](auto& rule) {
    std::string_view owner;
    return Matches(_database, rule, path, owner) && Is(player, rule.reads, owner) &&
           (rule.reads != Who::Players || !IsBannedAt(_database, player.Uid, path[0]));
  });
}

bool Rights::MayListen(const PlayerSession& player, const DataPath& path, const DataQuery& query) const {
  if (!MayRead(player, path)) return false;
  if (player.IsOperator || path[0] == "push") return true;
  const bool isRanking = path[1].starts_with("ranked_") || path[1].starts_with("pvp_");
  if (isRanking || query.IsWhole()) return !isRanking || path.Last().starts_with(player.Uid);
  return std::ranges::count(path.Keys(), player.Uid) == 0 && std::ranges::any_of(Rules(), [&](auto& rule) {
           std::string_view owner;
           return path.Size() == rule.place.Size() && Matches(_database, rule, path, owner) &&
                  query.IsForLast(rule.details.index);
         });
}

bool Rights::IsBanned(const DatabaseHost& database, std::string_view uid, std::string_view server) {
  return database.Root()["account"][uid]["login_code"][server].ToInteger() == int64_t(ErrorCode::BLACK_USER);
}

bool Rights::IsBanned(const DatabaseHost& database, std::string_view uid) {
  return std::ranges::any_of(database.Root()["account"][uid]["login_code"].Children(),
                             [&](auto& code) { return IsBanned(database, uid, code.first); });
}

bool Rights::MayWrite(const PlayerSession& player, const DataPath& base, const std::vector<DataChange>& changes) const {
  if (player.IsOperator)
    return std::ranges::none_of(changes, [&](auto& change) { return (base / change.Path).IsRoot(); });
  struct Changed {
    const Rule* rule;
    DataPath place;
    DataNode after;
  };
  std::map<std::string, Changed> records;
  for (auto& [path, node] : changes) {
    const DataPath place = base / path;
    if (IsFromReplacedLogin(_database, place, node)) return false;
    auto rule = std::ranges::find_if(Rules(), [&](auto& each) {
      std::string_view owner;
      return Matches(_database, each, place, owner) && Is(player, each.writes, owner);
    });
    if (rule == Rules().end() || (rule->details.wantsProof && !player.IsFresh())) return false;
    if (rule->details.largest == ByShare) continue;
    DataPath record = place;
    while (record.Size() > rule->place.Size()) record = record.Parent();
    auto [changed, isNew] = records.try_emplace(record.ToText(), &*rule, record);
    if (isNew) changed->second.after = DataNode(_database[record]);
    changed->second.after.Set(place.After(record.Size()), node);
  }
  return std::ranges::all_of(records, [&](auto& entry) {
    auto& [rule, record, after] = entry.second;
    const Form* form = rule->details.form;
    if (form && IsBannedAt(_database, player.Uid, record[0])) return false;
    auto& before = _database[record];
    const std::string json = after.ToJson();
    if (json == before.ToJson()) return true;  // whoever got no answer sends the same again
    return json.size() <= rule->details.largest &&
           (!form || form->Fits({_database, _seats, _fights, player.Uid, record, before, after}));
  });
}

namespace {
std::string Replaced(std::string text, std::string_view old, std::string_view now) {
  for (size_t at = 0; (at = text.find(old, at)) != text.npos; at += now.size()) text.replace(at, old.size(), now);
  return text;
}

std::string ConditionOf(Who who, const std::string& owner) {
  switch (who) {
    case Who::Nobody: return "";
    case Who::Everybody: return "true";
    case Who::Players: return "auth !== null";
    case Who::Owner: return "auth !== null && " + owner;
  }
  return "";
}

/// The rule with its place in the form that hosted databases take, below one root.
void AddTo(JsonValue& rules, const Rule& rule, const std::string& root) {
  const bool isShared = rule.place[0] == "{shared}";
  std::string owner = "auth.uid === $player", known;
  if (root == "$root")
    known = std::string("root.child('server/roots').child($root)") + (isShared ? ".exists()" : ".val() === true");
  JsonValue* node = &rules.Ensure(root);
  for (size_t depth = 1; depth < rule.place.Size(); ++depth) {
    std::string key = rule.place[depth];
    if (key == "*") key = depth == 2 ? "$room" : "$id";
    if (key == "{player}") key = "$player";
    if (key == "{player}_{server}") {
      key = "$row";
      owner =
          "$row.beginsWith(auth.uid + '_') && "
          "root.child('server/roots').child($row.replace(auth.uid + '_', '')).val() === true";
    }
    node = &node->Ensure(key);
  }
  auto add = [&](const char* kind, Who who, const std::string& more) {
    std::string condition = ConditionOf(who, owner);
    if (condition.empty()) return;
    for (auto& part : {known, more}) condition += part.empty() ? "" : " && " + part;
    node->Ensure(kind) = Replaced(condition, "$root", root == "$root" ? "$root" : "'" + root + "'");
  };
  const std::string me = "root.child('account').child(auth.uid)";
  auto banAt = [&](const std::string& server) {
    return me + ".child('login_code').child(" + server +
           ").val() !== " + std::to_string(int64_t(ErrorCode::BLACK_USER));
  };
  std::string ban;
  if (root == "$root") ban = banAt(root);
  if (root == "union") ban = "(!" + me + ".child('at').exists() || " + banAt(me + ".child('at/Server').val()") + ")";
  const std::string session = "root.child($root).child('device').child($player).child('Login/Session')";
  std::string form;
  if (rule.details.form)
    form = ban + (rule.details.form->Condition.empty() ? "" : " && (" + rule.details.form->Condition + ")");
  if (rule.place[1] == "userinfo")
    form = "!" + me + ".child('login_code').child($root).exists() && (!newData.child('Session').exists() || !" +
           session + ".exists() || newData.child('Session').val() === " + session + ".val())";
  if (rule.details.wantsProof) form = Format("auth.provenAt > now / 1000 - {0}", PlayerSession::FreshSeconds);
  add(".read", rule.reads, rule.reads == Who::Players ? ban : "");
  add(".write", rule.writes, form);
  if (*rule.details.index) node->Ensure(".indexOn") = JsonValue::List{rule.details.index};
}
}  // namespace

std::string Rights::HostedRules() {
  JsonValue rules = JsonValue::Members{};
  for (auto& rule : Rules()) {
    const std::string root = rule.place[0];
    if (!root.starts_with('{')) {
      AddTo(rules, rule, root);
      continue;
    }
    AddTo(rules, rule, "$root");
    if (root == "{shared}") AddTo(rules, rule, "union");
  }
  return JsonValue(JsonValue::Members{{"rules", std::move(rules)}}).Write(true) + "\n";
}
