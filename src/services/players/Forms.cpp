#include "services/players/Forms.h"

#include <algorithm>

#include "engine/core/Calendar.h"
#include "engine/core/Format.h"

namespace {
const DataNode& AccountOf(const SharedRecord& record) { return record.database[DataPath("account") / record.player]; }

bool IsOwnNick(const SharedRecord& record, std::string_view nick) {
  return std::ranges::any_of(AccountOf(record).Children(), [&](auto& onServer) {
    return std::isdigit(onServer.first[0]) && onServer.second.ToText() == nick;
  });
}

/// Where several game servers meet, the sign of the sender's own stands in front: "[S2] " or "[2] ", and nothing else,
/// or a player could speak as "[GM] Eve".
bool IsUnderOwnNick(const SharedRecord& record) {
  const std::string shown = record.after["nick"].ToText();
  if (shown.empty()) return !record.after["nick"].HasChildren();
  return std::ranges::any_of(AccountOf(record).Children(), [&](auto& onServer) {
    const std::string& server = onServer.first;
    const std::string nick = onServer.second.ToText();
    return std::isdigit(server[0]) && !nick.empty() &&
           (shown == nick || shown == "[S" + server + "] " + nick || shown == "[" + server + "] " + nick);
  });
}

/// A game's input has one line: with more, a player could write others' words below the own ones.
bool IsOneLine(std::string_view text) {
  return std::ranges::all_of(text, [](unsigned char c) { return c >= ' '; });
}

/// The best are shown with their rank, in colours of their own.
bool IsOfOwnRank(const SharedRecord& record) {
  const int64_t shown = record.after["rank"].ToInteger();
  return shown == 0 || std::ranges::any_of(record.database.Root().Children(), [&](auto& server) {
           return server.second["ranked_stage"][record.player]["Rank"].ToInteger() == shown;
         });
}

/// A line of the game itself: one of its two fixed texts, with the number of a new room or the name of the member who
/// leaves. It has no room for other words.
bool IsRaidNotice(const SharedRecord& record) {
  auto& line = record.after;
  const bool hasOtherWords = std::ranges::any_of(line.Children(), [&](auto& field) {
    auto& [name, value] = field;
    const bool isWords = value.HasChildren() || !value.ToText().empty();
    return isWords && name != "uid" && name != "msg" && name != "nick";
  });
  if (line["uid"].ToText() != "raid" || hasOtherWords || !IsUnderOwnNick(record)) return false;
  const std::string argument = line["msg"].ToText();
  switch (line["locale"].ToInteger()) {
    case 1: return argument.size() == 6 && std::ranges::all_of(argument, ::isdigit);
    case 2: return IsOwnNick(record, argument);
    default: return false;
  }
}

/// A chat line: new, no longer than what a game lets its player type, and under the player's own name; those of the
/// operators ("gm") come from operators only. Games listen to the last few keys, so that keys from the future would
/// hide everything that is said after them.
bool IsMessage(const SharedRecord& record) {
  constexpr size_t mostBytes = 256;  // of 60 letters
  const std::string text = record.after["msg"].ToText();
  if (!record.before.IsEmpty() || text.size() > mostBytes || !IsOneLine(text) ||
      record.path.Last() > DatabaseHost::KeyBegin(Calendar::UnixMs() + Forms::ClockErrorMs))
    return false;
  auto sender = record.after["uid"].ToText();
  return IsRaidNotice(record) || (!sender.empty() && sender == AccountOf(record)["open_id"].ToText() &&
                                  IsUnderOwnNick(record) && IsOfOwnRank(record));
}

/// Operators can silence a player in the open channels, though not in a raid's own room.
bool IsOpenMessage(const SharedRecord& record) {
  return IsMessage(record) &&
         (IsRaidNotice(record) || AccountOf(record)["chat_block"].ToInteger() <= Calendar::UnixMs());
}

DataPath RoomOf(const SharedRecord& record) { return DataPath(record.path[0]) / "Raid" / record.path[2]; }

bool IsRoomMessage(const SharedRecord& record) {
  return record.seats.IsMember(RoomOf(record), record.player) && IsMessage(record);
}

/// An entry of a raid's battle log: new, and about a member's own fight.
bool IsRaidLog(const SharedRecord& record) {
  return record.before.IsEmpty() && record.after["Uid"].ToText() == record.player &&
         record.seats.IsMember(RoomOf(record), record.player) &&
         record.fights.IsPlausible(record.path.Parent(), record.player, record.after);
}

/// The mark of a reward that was taken stays. So does the name, also when the player takes another one.
bool IsRaidMember(const SharedRecord& record) {
  if (record.before["nick"].ToJson() != record.after["nick"].ToJson() && !IsUnderOwnNick(record)) return false;
  const int64_t rewarded = record.before["reward"].ToInteger();
  if (rewarded != 0 && record.after["reward"].ToInteger() != rewarded) return false;
  return !record.after.IsEmpty() && record.seats.IsMemberOrSeated(RoomOf(record), record.player);
}

/// Lists order rooms by these, and a text would come after every number.
bool HasOnlyNumbers(const DataNode& room) {
  return std::ranges::all_of(room.Children(), [](auto& field) {
    return field.first == "OwnerUid" || field.first == "Nick" || std::holds_alternative<int64_t>(field.second.Plain());
  });
}

/// A raid room: made by its owner where there is none, joined one by one until it is full, started and opened by the
/// owner, cleared by its members, who may fetch their reward long after. One from the future would stay the newest in
/// everybody's list.
bool IsRaidRoom(const SharedRecord& record) {
  auto& [database, seats, fights, player, path, before, after] = record;
  if (!HasOnlyNumbers(after)) return false;
  const std::string nick = after["Nick"].ToText();
  bool isNew = after["OwnerUid"].ToText() == player && (nick.empty() || IsOwnNick(record, nick)) &&
               after["UserCount"].ToInteger() == 1 &&
               after["CreateTs"].ToInteger() <= Calendar::UnixMs() + Forms::ClockErrorMs;
  if (before.IsEmpty()) return isNew;
  auto mayChange = [&](std::string_view field) {
    if (before[field].ToJson() == after[field].ToJson()) return true;
    if (field == "StartTs" || field == "Public") return before["OwnerUid"].ToText() == player;
    if (field == "ClearTs")
      return seats.IsMember(path, player) && fights.IsBossWounded(DataPath(path[0]) / "RaidBattle" / path[2]);
    if (seats.IsMemberOrSeated(path, player)) return false;
    int64_t count = after[field].ToInteger();
    return field == "UserCount" && count == before[field].ToInteger() + 1 && count <= before["MaxUser"].ToInteger();
  };
  auto mayChangeAll = [&](const DataNode& node) {
    return std::ranges::all_of(node.Children(), [&](auto& child) { return mayChange(child.first); });
  };
  return !after.IsEmpty() && mayChangeAll(before) && mayChangeAll(after);
}

/// The conditions' words for what occurs more than once. The game server notes at "at" where and under which name
/// somebody plays, as these rules can't look through all game servers.
const std::string Me = "root.child('account').child(auth.uid)", Name = Me + ".child('at/Nick').val()",
                  Member = "root.child($root).child('RaidRoomUser').child($room).child(auth.uid).exists()";

std::string Own(const std::string& name) {
  const std::string signedName = Me + ".child('at/Server').val() + '] ' + " + Name;
  return "(" + name + " === " + Name + " || " + name + " === '[S' + " + signedName + " || " + name + " === '[' + " +
         signedName + ")";
}

std::string Field(const std::string& name) { return "newData.child('" + name + "').val()"; }

const std::string UnderOwnNick =
    "(" + Field("nick") + " === null || " + Field("nick") + " === '' || " + Own(Field("nick")) + ")";
const std::string RaidNotice = "(" + Field("uid") + " === 'raid' && !newData.child('equip').exists() && " +
                               UnderOwnNick + " && ((" + Field("locale") + " === 1 && " + Field("msg") +
                               ".matches(/^[0-9]{6}$/)) || (" + Field("locale") + " === 2 && " + Field("msg") +
                               " === " + Name + ")))";
const std::string OwnWords = "(newData.child('uid').isString() && " + Field("uid") + " === " + Me +
                             ".child('open_id').val() && " + UnderOwnNick + " && (" + Field("rank") + " === null || " +
                             Field("rank") + " === 0 || " + Field("rank") + " === root.child(" + Me +
                             ".child('at/Server').val()).child('ranked_stage').child(auth.uid).child('Rank').val()))";
const std::string NewLine = "!data.exists() && newData.child('msg').isString() && " + Field("msg") +
                            ".length <= 256 && " + Field("msg") + ".matches(/^.*$/)";

/// All fields of a raid's room that a game writes; those that may change say how.
std::string RoomChange() {
  const std::string owner = "data.child('OwnerUid').val() === auth.uid";
  const std::pair<const char*, std::string> fields[] = {
      {"RaidLevel", ""},
      {"OwnerUid", ""},
      {"CreateTs", ""},
      {"HeroId", ""},
      {"MaxUser", ""},
      {"Nick", ""},
      {"EntryEquipLevel", ""},
      {"Public", owner},
      {"StartTs", owner},
      {"ClearTs", Member},
      {"UserCount", "!" + Member + " && " + Field("UserCount") + " === data.child('UserCount').val() + 1 && " +
                        Field("UserCount") + " <= data.child('MaxUser').val()"}};
  std::string all = "data.exists() && newData.exists()";
  for (auto& [name, change] : fields) {
    const std::string same = Field(name) + " === data.child('" + name + "').val()";
    all += " && " + (change.empty() ? same : "(" + same + " || (" + change + "))");
  }
  return all;
}

std::string RoomStart() {
  return "!data.exists() && newData.child('CreateTs').isNumber() && " + Field("CreateTs") +
         Format(" <= now + {0} && ", Forms::ClockErrorMs) + Field("OwnerUid") + " === auth.uid && " +
         Field("UserCount") + " === 1 && (" + Field("Nick") + " === null || " + Field("Nick") + " === " + Name + ")";
}
}  // namespace

const Form Forms::Free = {[](const SharedRecord&) { return true; }, ""};
const Form Forms::OpenMessage = {IsOpenMessage, NewLine + " && (" + RaidNotice + " || (" + OwnWords + " && (!" + Me +
                                                    ".child('chat_block').exists() || " + Me +
                                                    ".child('chat_block').val() <= now)))"};
const Form Forms::RoomMessage = {IsRoomMessage,
                                 NewLine + " && " + Member + " && (" + RaidNotice + " || " + OwnWords + ")"};
const Form Forms::RaidRoom = {IsRaidRoom, "(" + RoomStart() + ") || (" + RoomChange() + ")"};
const Form Forms::RaidMember = {
    IsRaidMember, "newData.exists() && root.child($root).child('Raid').child($room).exists() && (" + Field("nick") +
                      " === data.child('nick').val() || " + UnderOwnNick +
                      ") && (!data.child('reward').exists() || "
                      "data.child('reward').val() === 0 || " +
                      Field("reward") + " === data.child('reward').val())"};
const Form Forms::RaidLog = {IsRaidLog, "!data.exists() && " + Field("Uid") + " === auth.uid && " + Member};
