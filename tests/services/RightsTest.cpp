/*
 * Checks through the server's HTTP interface who may read and write which path of the database,
 * which form shared records must have, and how sign-in, tokens and conditional writes behave. Do
 * sends a request as a player and gives back only the status, while Operate stands outside the
 * players' rules and prepares or inspects what they may not touch. The tables run from top to
 * bottom against one server, and some rows rely on what earlier ones wrote, so their order counts.
 */
#include <gtest/gtest.h>

#include <cstring>
#include <fstream>
#include <sstream>

#include "engine/core/DateTime.h"
#include "services/ServicesFixture.h"

namespace {
// gtest builds this anew for each test, so each one begins with two fresh accounts.
// ServicesFixture is a base and therefore ready before SignUp runs for the members.
struct RightsTest : testing::Test, ServicesFixture {
  Player ann = SignUp(), bo = SignUp();

  // Puts the real id in place of the first ANN or BO, then adds .json and, if the player has a
  // token, the sign-in. For 1/userinfo/ANN that is /db/1/userinfo/, the id of ann, and .json. An
  // empty Player, written as {}, asks as a stranger.
  int Do(const Player& player, std::string_view method, std::string path, std::string_view body = "") {
    for (auto& [name, uid] : {std::pair{"ANN", ann.Uid}, {"BO", bo.Uid}}) {
      size_t at = path.find(name);
      if (at == path.npos) continue;
      path.replace(at, std::strlen(name), uid);
      break;  // the id may hold the other name by chance
    }
    return Ask(method, "/db/" + path + ".json" + (player.Token.empty() ? "" : player.Auth()), body).Status;
  }
};
}  // namespace

TEST_F(RightsTest, APlayerReadsAndWritesOnlyWhatTheGameLetsThem) {
  struct {
    const char* path;
    // own is ann, whose id stands in the paths, other is bo, and the stranger sends no token.
    // Strangers have no column for writing, as the loop expects 401 for each path.
    int ownRead, ownWrite, otherRead, otherWrite, strangerRead;
  } rows[] = {
      {"1/userinfo/ANN", 200, 200, 401, 401, 401},
      {"1/userinfo/ANN/UserData", 200, 200, 401, 401, 401},
      {"1/userinfo", 401, 401, 401, 401, 401},
      {"1", 401, 401, 401, 401, 401},
      {"", 401, 401, 401, 401, 401},
      {"1/userinfo_manual/ANN/phone", 200, 200, 401, 401, 401},
      {"1/userinfo_backup/ANN/-1", 200, 200, 401, 401, 401},
      {"1/userid/ANN", 200, 401, 401, 401, 401},
      {"1/device/ANN/Login", 200, 200, 401, 401, 401},
      {"1/log_db/ANN/a@b/-1", 200, 200, 401, 401, 401},
      {"1/battle_log/ANN/-1", 200, 200, 401, 401, 401},
      {"1/doctor/ANN", 200, 401, 401, 401, 401},
      {"1/change_nick/ANN", 200, 401, 401, 401, 401},
      {"reset_user/ANN", 200, 200, 401, 401, 401},
      {"different_link_user/ANN", 200, 200, 401, 401, 401},
      {"appstore_notification", 401, 401, 401, 401, 401},
      {"1/pvp_user/ANN", 200, 200, 200, 401, 401},
      {"1/pvp_battle/year_2026/week_007/0", 200, 401, 200, 401, 401},
      {"1/ranked_pvp/year_2026/week_007", 200, 401, 200, 401, 401},
      {"1/user_defence_score/ANN", 200, 200, 200, 401, 401},
      {"1/user_nodieboss_score/ANN", 200, 200, 200, 401, 401},
      {"1/ranked_stage_difficulty/1", 200, 401, 200, 401, 401},
      {"union/ranked_defence/ANN_1", 200, 401, 200, 401, 401},
      {"union/chat/Eng", 200, 401, 200, 401, 401},
      {"1/gift_all", 200, 401, 200, 401, 401},
      {"1/offline/ANN", 200, 200, 200, 401, 401},
      {"1/pvp_score/year_2026/week_007/ANN", 200, 200, 200, 401, 401},
      {"1/user_stage_score/ANN", 200, 200, 200, 401, 401},
      {"union/user_nodieboss_score/ANN_1", 200, 200, 200, 401, 401},
      {"1/ranked_stage", 200, 401, 200, 401, 401},
      {"1/gift/ANN", 200, 401, 401, 401, 401},
      {"account/ANN", 200, 401, 401, 401, 401},
      {"union/remote", 200, 401, 200, 401, 200},     // read before anybody is signed in
      {"99/userinfo/ANN", 401, 401, 401, 401, 401},  // no such game server
      {"elsewhere/Raid/000123", 401, 401, 401, 401, 401},
      {"elsewhere", 401, 401, 401, 401, 401},
  };
  for (auto& row : rows) {
    EXPECT_EQ(Do(ann, "PUT", row.path, "5"), row.ownWrite) << row.path;
    EXPECT_EQ(Do(ann, "GET", row.path), row.ownRead) << row.path;
    EXPECT_EQ(Do(bo, "PUT", row.path, "6"), row.otherWrite) << row.path;
    EXPECT_EQ(Do(bo, "DELETE", row.path), row.otherWrite) << row.path;
    EXPECT_EQ(Do(bo, "GET", row.path), row.otherRead) << row.path;
    EXPECT_EQ(Do({}, "GET", row.path), row.strangerRead) << row.path;
    EXPECT_EQ(Do({}, "PUT", row.path, "7"), 401) << row.path;
  }
  // A PATCH is judged by the paths in its body, not by the place it is sent to: ann may not write
  // 1 itself, yet may change one score of their own through it. With bo's score in the same body
  // both are refused, so ann's stays 1 and does not become 2.
  EXPECT_EQ(Do(ann, "PATCH", "1", R"({"user_stage_score/)" + ann.Uid + R"(":1})"), 200);
  EXPECT_EQ(
      Do(ann, "PATCH", "1", R"({"user_stage_score/)" + ann.Uid + R"(":2,"user_stage_score/)" + bo.Uid + R"(":2})"),
      401);
  EXPECT_EQ(Do(ann, "GET", "1/user_stage_score/ANN"), 200);
  EXPECT_EQ(Operate("GET", "/db/1/user_stage_score/" + ann.Uid + ".json").Body, "1");  // all or nothing

  // A leading dot in a name and a path with .. get 400 rather than 401. %2E is an encoded dot, so
  // the name has to be looked at after decoding.
  for (auto* path : {".accounts", ".tokens", "1/../.tokens", "%2Etokens"}) EXPECT_EQ(Do(ann, "GET", path), 400) << path;
  Player wrong{ann.Uid, ann.Token.substr(1)};
  EXPECT_EQ(Do(wrong, "GET", "union/ranked_stage"), 401);
  EXPECT_EQ(Game(wrong, "create", {{"Nick", "Ann"}}).Status, 401);
}

TEST_F(RightsTest, SharedPlacesKeepTheirForm) {
  std::string id = Game(ann, "create", {{"Nick", "Ann"}}).Json()["SupportId"].ToString(),
              now = std::to_string(DateTime::UtcNow().UnixMs());
  // Later rows need earlier ones. ann must first open 1/Raid/000123 with one of two seats taken,
  // then bo may raise UserCount to 2, and only then does RaidRoomUser take bo in. A count of 3 is
  // refused, as MaxUser is 2.
  struct {
    const Player& player;
    const char *path, *json;
    int status;
  } rows[] = {
      {ann, "1/chat/Eng/-1", R"({"uid":"ID","msg":"hello"})", 200},
      {ann, "1/chat/Eng/-1", R"({"uid":"ID","msg":"hello"})", 200},  // sent again, as the answer was lost
      {ann, "1/chat/Eng/-1", R"({"uid":"ID","msg":"changed"})", 401},
      {ann, "1/chat/Eng/-1/msg", R"("changed")", 401},
      {bo, "1/chat/Eng/-2", R"({"uid":"ID","msg":"in another's name"})", 401},
      {ann, "1/chat/Eng/-4", R"({"uid":"ID","nick":"Bo","msg":"in another's name"})", 401},
      {ann, "1/chat/Eng/-4", R"({"uid":"ID","nick":"[Bo: free gems at …] Ann","msg":""})", 401},
      {ann, "1/chat/Eng/-4", R"({"uid":"ID","nick":"[S1] Ann","msg":"from server 1"})", 200},
      {ann, "1/chat/Eng/-3", R"({"uid":"gm","msg":"free gems at …"})", 401},
      {ann, "1/chat/Eng/zz", R"({"uid":"ID","msg":"the last word, for ever"})", 401},
      {ann, "1/raid_notify/-1", R"({"uid":"raid","msg":"000123","locale":1})", 200},
      {ann, "1/raid_notify/-3", R"({"uid":"raid","msg":"free gems at …","locale":1})", 401},
      {ann, "1/raid_notify/-3", R"({"uid":"raid","msg":"free gems at …","locale":2})", 401},
      {ann, "1/raid_notify/-3", R"({"uid":"raid","msg":"000123","nick":"free gems at …","locale":1})", 401},
      {ann, "1/raid_notify/-2", R"({"uid":"raid","msg":"5","locale":3})", 401},  // "maintenance in 5 minutes"

      {ann, "1/Raid/000123", R"({"OwnerUid":"ANN","CreateTs": NOW ,"UserCount":1,"MaxUser":2,"StartTs":0})", 200},
      {bo, "1/Raid/000123", R"({"OwnerUid":"BO","CreateTs": NOW ,"UserCount":1,"MaxUser":2,"StartTs":0})", 401},
      {bo, "1/Raid/000123/StartTs", "5", 401},
      {bo, "1/Raid/000123/ClearTs", "5", 401},  // no member yet
      {bo, "1/Raid/000123", R"({"OwnerUid":"ANN","CreateTs": NOW ,"UserCount":2,"MaxUser":2,"StartTs":0})", 200},
      {ann, "1/Raid/000124", R"({"OwnerUid":"ANN","CreateTs":9000000000000,"UserCount":1,"MaxUser":2})", 401},
      {bo, "1/Raid/000125", R"({"OwnerUid":"BO","CreateTs":"z","UserCount":1,"MaxUser":2})", 401},
      {bo, "1/RaidRoomUser/000125/BO", R"({"uid":"BO"})", 401},  // never joined
      {bo, "1/RaidRoomUser/000123/BO", R"({"uid":"BO","nick":"Ann"})", 401},
      {bo, "1/RaidRoomUser/000123/BO", R"({"uid":"BO"})", 200},
      {ann, "1/RaidChat/000123/-1", R"({"uid":"raid","msg":"Ann","nick":"[S1] Ann","locale":2})",
       401},  // no member yet
      {ann, "1/RaidRoomUser/000123/ANN", R"({"uid":"ANN","nick":"Ann"})", 200},
      {ann, "1/RaidChat/000123/-1", R"({"uid":"raid","msg":"Ann","nick":"[S1] Ann","locale":2})", 200},
      {bo, "1/Raid/000123/ClearTs", "5", 401},  // its boss is alive
      {ann, "1/Raid/000123/StartTs", "5", 200},
      {ann, "1/Raid/000123/UserCount", "3", 401},  // full
      {ann, "1/Raid/000123", "null", 401},
      {bo, "1/RaidBattle/000123/x", R"({"Uid":"BO","Index":2,"Kill":3})", 200},
      {bo, "1/RaidBattle/000123/y", R"({"Uid":"ANN","Index":2,"Kill":3})", 401},
  };
  for (auto& [player, path, json, status] : rows) {
    std::string body = json;
    // The names include the quotes or blanks around them, so that ID is not found within a longer
    // word. Those stay in the text: of the four characters of "ID" only the inner two are
    // replaced, and only where the name first occurs.
    for (auto& [name, text] : {std::pair{"\"ID\"", id}, {"\"ANN\"", ann.Uid}, {"\"BO\"", bo.Uid}, {" NOW ", now}}) {
      if (size_t at = body.find(name); at != body.npos) body.replace(at + 1, std::strlen(name) - 2, text);
    }
    EXPECT_EQ(Do(player, "PUT", path, body), status) << path << " " << json;
  }
  const std::string longLine = R"({"uid":")" + id + R"(","msg":")" + std::string(300, 'W') + "\"}";
  EXPECT_EQ(Do(ann, "PUT", "1/chat/Eng/-8", longLine), 401);
  // Players cannot write under account, so Operate sets the block. It shuts ann out of 1/chat,
  // while raid_notify and the RaidChat of the room ann is in still take their lines.
  Operate("PUT", "/db/account/" + ann.Uid + "/chat_block.json", "9000000000000");
  EXPECT_EQ(Do(ann, "PUT", "1/chat/Eng/-9", R"({"uid":")" + id + R"(","msg":"silenced"})"), 401);
  EXPECT_EQ(Do(ann, "POST", "1/RaidChat/000123", R"({"uid":")" + id + R"(","msg":"among friends"})"), 200);
  EXPECT_EQ(Do(ann, "POST", "1/raid_notify", R"({"uid":"raid","msg":"000123","locale":1})"), 200);
}

/// Three join at the same time: the slow one's room is no allowed next state any more, but they have a place in it.
TEST_F(RightsTest, OutdatedWritesHearTheNewValueFirst) {
  auto room = [&](int count, int start) {
    return R"({"OwnerUid":")" + ann.Uid + R"(","CreateTs":1000,"StartTs":)" + std::to_string(start) +
           R"(,"UserCount":)" + std::to_string(count) + R"(,"MaxUser":9})";
  };
  std::string place = "/db/1/Raid/000123.json";
  Operate("PUT", place, room(1, 0));
  auto old = Ask("GET", place + bo.Auth(), "", "X-Firebase-ETag: true\r\n");
  Operate("PUT", place, room(3, 5));
  auto join = [&](const Client::Answer& seen, const std::string& next) {
    return Ask("PUT", place + bo.Auth(), next, "if-match: " + seen.Headers.at("ETag") + "\r\n");
  };
  // Both the ETag and the next state are outdated here, and the ETag has to be looked at first.
  // 412 brings the present value and its new ETag, with which the next try can be made, while 401
  // would only say no.
  auto refused = join(old, room(2, 0));
  EXPECT_EQ(refused.Status, 412);
  EXPECT_EQ(refused.Json()["UserCount"].ToInteger(), 3);
  // With the right ETag the rules decide: StartTs may not go back from 5 to 0, but a fourth seat
  // that keeps StartTs is allowed.
  EXPECT_EQ(join(refused, room(4, 0)).Status, 401);
  EXPECT_EQ(join(refused, room(4, 5)).Status, 200);

  // The room is so old that its number is free, but its members still fetch their reward.
  std::string reward = R"({"RaidRoomUser/000123/)" + bo.Uid + R"(/reward":7,"Raid/000123/ClearTs":7})";
  EXPECT_EQ(join(Ask("GET", place + bo.Auth(), "", "X-Firebase-ETag: true\r\n"), room(5, 5)).Status, 401)
      << "one seat each";
  EXPECT_EQ(Do(bo, "PATCH", "1", reward), 401);
  // Two things change between the refused PATCH and the accepted one: bo is entered as a member,
  // and a battle record exists. The table of the test before refuses ClearTs in both cases, from
  // somebody who is no member yet and while the boss is alive.
  EXPECT_EQ(Do(bo, "PUT", "1/RaidRoomUser/000123/BO", R"({"reward":0})"), 200);
  Operate("PUT", "/db/1/RaidBattle/000123/x.json", R"({"Index":0,"Status":2,"BossDamage":9})");
  EXPECT_EQ(Do(bo, "PATCH", "1", reward), 200);
}

TEST_F(RightsTest, AccountsSignInFromAnotherDeviceAndTokensOutliveARestart) {
  // Written with a capital A here and a small one when it is linked, so signing in must not depend
  // on the case of the address.
  auto account = R"({"email":"Ann@example.org","password":"correct horse","returnSecureToken":true})";
  auto linked =
      PlayerOf(Ask("POST", "/auth/accounts:update",
                   R"({"idToken":")" + ann.Token + R"(","email":"ann@example.org","password":"correct horse"})"));
  EXPECT_EQ(linked.Uid, ann.Uid);
  EXPECT_EQ(PlayerOf(Ask("POST", "/auth/accounts:signInWithPassword", account)).Uid, ann.Uid);
  auto reason = [](const Client::Answer& answer) { return answer.Json()["error"]["message"].ToString(); };
  EXPECT_EQ(reason(Ask("POST", "/auth/accounts:signUp", account)), "EMAIL_EXISTS");

  Restart();
  EXPECT_EQ(Do(ann, "GET", "1/userinfo/ANN"), 200);
  auto fresh = Ask("POST", "/auth/token", "grant_type=refresh_token&refresh_token=" + ann.RefreshToken).Json();
  EXPECT_EQ(fresh["user_id"].ToString(), ann.Uid);

  auto wrong = R"({"email":"ann@example.org","password":"wrong horse"})";
  // Ten wrong tries get the usual answer. The next one is refused even with the right password, so
  // a late hit cannot be told from a miss.
  for (int i = 0; i < 10; ++i) {
    EXPECT_EQ(reason(Ask("POST", "/auth/accounts:signInWithPassword", wrong)), "INVALID_LOGIN_CREDENTIALS");
  }
  EXPECT_EQ(reason(Ask("POST", "/auth/accounts:signInWithPassword", account)), "TOO_MANY_ATTEMPTS_TRY_LATER");

  std::stringstream content;  // of the file and its journal
  // SQLite may hold the latest rows only in the -wal file, so both are read.
  for (auto* name : {"players.db", "players.db-wal"}) content << std::ifstream(File(name), std::ios::binary).rdbuf();
  // Shows that the search does reach the account's row. Without it, not finding the secrets below
  // would prove nothing.
  EXPECT_TRUE(content.str().contains("ann@example.org"));
  for (auto& secret :
       {std::string("correct horse"), ann.Token, ann.RefreshToken, linked.Token, fresh["id_token"].ToString()}) {
    EXPECT_FALSE(content.str().contains(secret));
  }

  // Deleting with one token ends the others too: ann's first token and the refresh token are
  // refused afterwards.
  EXPECT_EQ(Ask("POST", "/auth/accounts:delete", R"({"idToken":")" + linked.Token + "\"}").Status, 200);
  EXPECT_EQ(Do(ann, "GET", "1/userinfo/ANN"), 401);
  EXPECT_EQ(reason(Ask("POST", "/auth/token", "grant_type=refresh_token&refresh_token=" + ann.RefreshToken)),
            "INVALID_REFRESH_TOKEN");
}
