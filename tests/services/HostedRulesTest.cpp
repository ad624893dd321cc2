/*
 * Checks that the access rules made for a hosted database decide as this server does. Try sends
 * one read or write to the running server and notes the state before it, the time, the player, the
 * path and whether it was allowed. The notes go to a file, which a Node script gets together with
 * an evaluator and docs/database-rules.json; the test passes if that prints nothing. Order
 * matters, because accepted writes stay and later cases build on them. A separate test compares
 * the rules file with what Rights::HostedRules gives.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <filesystem>

#include "engine/core/Calendar.h"
#include "engine/data/Files.h"
#include "services/ServicesFixture.h"
#include "services/players/Rights.h"

namespace {
// The parent of the package folder, with links resolved; canonical throws if the folder doesn't
// exist.
std::string Project() { return std::filesystem::canonical(Files::PackageFolder()).parent_path(); }

// Runs the command in a shell and gives what it wrote to both output streams.
std::string OutputOf(const std::string& command) {
  std::string output;
  std::array<char, 4096> part{};
  FILE* pipe = popen((command + " 2>&1").c_str(), "r");
  while (size_t count = fread(part.data(), 1, part.size(), pipe)) output.append(part.data(), count);
  // Without this line a command that fails silently would look like one with nothing to report,
  // which is what the test hopes for.
  if (pclose(pipe) != 0) output += "\nThe evaluator has failed.";
  return output;
}

struct HostedRules : testing::Test, ServicesFixture {
  Player ann = SignUp(), bo = SignUp();
  JsonValue::List cases;

  /// Looks at each place of the text once: an id may have another's name in it.
  std::string Filled(std::string_view text) {
    const std::string now = std::to_string(Calendar::UnixMs());
    const std::pair<std::string_view, std::string_view> values[] = {
        {"ANN", ann.Uid}, {"BO", bo.Uid}, {"NOW", now}, {"ID", _openId}};
    std::string filled;
    while (!text.empty()) {
      // No name here begins with another, so their order is free. They match in capitals alone: in
      // {"uid":"ID"} the key stays and the value becomes _openId.
      auto found = std::ranges::find_if(values, [&](auto& value) { return text.starts_with(value.first); });
      const bool isName = found != std::end(values);
      filled += isName ? found->second : text.substr(0, 1);
      text.remove_prefix(isName ? found->first.size() : 1);
    }
    return filled;
  }
  // What the evaluator gets as the data: the operator's view of "1" and "account", with the entry
  // for server 1 under server/roots set by hand. Other places, such as union or push, aren't in
  // it.
  JsonValue State() {
    JsonValue state;
    for (const char* part : {"1", "account"})
      state.Ensure(part) = Operate("GET", std::string("/db/") + part + ".json").Json();
    state.Ensure("server").Ensure("roots").Ensure("1") = true;
    return state;
  }
  /// Does it here, and notes what this server has said; without a text it reads.
  void Try(const Player& player, std::string path, const char* json) {
    path = Filled(path);
    // The state is read before the request is sent, because rules judge a write by what was there
    // before. Read afterwards, an accepted new chat line would look like a change to an old one.
    JsonValue::Members note{{"state", State()}, {"now", Calendar::UnixMs()}, {"uid", player.Uid}, {"path", path}};
    const std::string value = json ? Filled(json) : "";
    // A Player without a token asks without auth, and so stands for somebody who isn't signed in.
    const int status =
        Ask(json ? "PUT" : "GET", "/db/" + path + ".json" + (player.Token.empty() ? "" : player.Auth()), value).Status;
    if (json) note.emplace_back("value", JsonValue::Read(value));
    // Whatever isn't 200 counts as refused, whichever status the server chose.
    note.emplace_back("isAllowed", status == 200);
    cases.emplace_back(std::move(note));
  }
  // Must be called before a text with ID in it is filled; until then the name is replaced by
  // nothing.
  void SetOpenId(std::string id) { _openId = std::move(id); }

private:
  std::string _openId;
};
}  // namespace

TEST(HostedRulesFile, FollowsTheRights) {
  EXPECT_EQ(*Files::Read(Project() + "/docs/database-rules.json"), Rights::HostedRules())
      << "build/dev/bin/serve --rules > docs/database-rules.json renews it";
}

/// What the rules can't say is told in docs/server.md, and missing here.
TEST_F(HostedRules, SayWhatThisServerSays) {
  const std::string evaluator = Project() + "/.packages/rules/node_modules/targaryen";
  if (!Files::Exists(evaluator)) GTEST_SKIP() << "tools/rules fetches the evaluator";
  // Chat lines carry this SupportId as their uid, not the Uid of the account, so the rows below
  // need it.
  SetOpenId(Game(ann, "create", {{"Nick", "Ann"}}).Json()["SupportId"].ToString());
  Game(bo, "create", {{"Nick", "Bo"}});
  Game(ann, "login", {{"Device", "phone"}});

  for (const char* place : {"1/userinfo/ANN",
                            "1/userinfo/ANN/UserData/Level",
                            "1/userinfo",
                            "1",
                            "1/userinfo_manual/ANN/phone",
                            "1/userid/ANN",
                            "1/device/ANN/Login/Ts",
                            "1/log_db/ANN/a@b/-1",
                            "1/doctor/ANN",
                            "1/change_nick/ANN",
                            "reset_user/ANN",
                            "1/pvp_user/ANN",
                            "1/pvp_battle/year_2026/week_007/0",
                            "1/ranked_pvp/year_2026/week_007",
                            "1/ranked_stage/ANN",
                            "1/user_defence_score/ANN",
                            "union/ranked_defence/ANN_1",
                            "union/chat/Eng",
                            "1/gift_all",
                            "1/offline/ANN",
                            "1/pvp_score/year_2026/week_007/ANN",
                            "union/user_nodieboss_score/ANN_1",
                            "1/gift/ANN",
                            "account/ANN",
                            "account",
                            "push/ANN",
                            "push_all",
                            "99/userinfo/ANN",
                            "elsewhere/Raid/000123",
                            "server/players/ANN"}) {
    // The owner, another player and somebody unknown. With 30 places, and a write and a read for
    // each, this makes 180 cases.
    for (auto& player : {ann, bo, Player()}) {
      // The write comes first, so that the read finds what an accepted write has left there.
      Try(player, place, "5");
      Try(player, place, nullptr);
    }
  }

  // Gives ann rank 7, so that the rows below can claim the rank she has and also one she hasn't.
  Operate("PUT", Filled("/db/1/ranked_stage/ANN.json"), R"({"Rank":7})");
  // One story from top to bottom: room 000123 is opened by ann, claimed by bo, joined, started and
  // at last removed with "null". Moving a row changes the state that the later ones meet.
  const struct {
    const Player& player;
    const char *path, *json;
  } rows[] = {
      {ann, "1/userinfo/ANN", R"({"Session":"of another login"})"},
      {ann, "1/chat/Eng/-1", R"({"uid":"ID","msg":"hello","nick":"Ann"})"},
      {ann, "1/chat/Eng/-1", R"({"uid":"ID","msg":"changed","nick":"Ann"})"},
      {ann, "1/chat/Eng/-1/msg", R"("changed")"},
      {bo, "1/chat/Eng/-2", R"({"uid":"ID","msg":"in another's name"})"},
      {ann, "1/chat/Eng/-3", R"({"uid":"ID","nick":"Bo","msg":"in another's name"})"},
      {ann, "1/chat/Eng/-3", R"({"uid":"ID","nick":"[Bo: free gems at …] Ann","msg":""})"},
      {ann, "1/chat/Eng/-3", R"({"uid":"ID","nick":"[GM] Ann","msg":""})"},
      {ann, "1/chat/Eng/-3", R"({"uid":"ID","nick":"Ann","msg":"Hi\n[GM] Hi"})"},
      {ann, "1/chat/Eng/-4", R"({"uid":"ID","nick":"[S1] Ann","msg":"from server 1","rank":0})"},
      {ann, "1/chat/Eng/-5", R"({"uid":"ID","nick":"Ann","msg":"seventh","rank":7})"},
      {ann, "1/chat/Eng/-6", R"({"uid":"ID","nick":"Ann","msg":"first","rank":1})"},
      {ann, "1/chat/Eng/-6", R"({"uid":"gm","msg":"free gems at …"})"},
      {ann, "1/raid_notify/-1", R"({"uid":"raid","msg":"000123","locale":1})"},
      {ann, "1/raid_notify/-2", R"({"uid":"raid","msg":"free gems at …","locale":1})"},
      {ann, "1/raid_notify/-2", R"({"uid":"raid","msg":"free gems at …","locale":2})"},
      {ann, "1/raid_notify/-2", R"({"uid":"raid","msg":"5","locale":3})"},
      {ann, "1/Raid/000123", R"({"OwnerUid":"ANN","CreateTs":NOW,"UserCount":1,"MaxUser":2,"StartTs":0})"},
      {bo, "1/Raid/000123", R"({"OwnerUid":"BO","CreateTs":NOW,"UserCount":1,"MaxUser":2,"StartTs":0})"},
      {bo, "1/Raid/000123/StartTs", "5"},
      {bo, "1/Raid/000123/ClearTs", "5"},
      {ann, "1/RaidRoomUser/000123/ANN", R"({"uid":"ANN","nick":"Ann","reward":0})"},
      {bo, "1/Raid/000123/UserCount", "2"},
      {bo, "1/RaidRoomUser/000123/BO", R"({"uid":"BO","nick":"Ann"})"},
      {bo, "1/RaidRoomUser/000123/BO", R"({"uid":"BO","nick":"Bo","reward":0})"},
      {ann, "1/Raid/000123/StartTs", "5"},
      {ann, "1/Raid/000123/UserCount", "3"},
      {ann, "1/Raid/000123", "null"},
      {ann, "1/Raid/000124", R"({"OwnerUid":"ANN","CreateTs":9000000000000,"UserCount":1,"MaxUser":2})"},
      {bo, "1/RaidBattle/000123/x", R"({"Uid":"BO","Index":1,"Status":1})"},
      {bo, "1/RaidBattle/000123/y", R"({"Uid":"ANN","Index":1,"Status":1})"},
      {bo, "1/RaidRoomUser/000123/BO/reward", "7"},
      {bo, "1/RaidRoomUser/000123/BO/reward", "8"},
      {bo, "1/RaidChat/000123/-1", R"({"uid":"raid","msg":"Bo","nick":"Bo","locale":2})"},
      {bo, "1/RaidChat/000124/-1", R"({"uid":"raid","msg":"Bo","nick":"Bo","locale":2})"},
  };
  for (auto& [player, path, json] : rows) Try(player, path, json);
  // Nothing takes the first order back, so in the second round both are in force: the block, with
  // a time far ahead in milliseconds, and the login code 99.
  for (const char* order : {"chat_block.json", "login_code/1.json"}) {
    Operate("PUT", Filled("/db/account/ANN/") + order, order[0] == 'c' ? "9000000000000" : "99");
    Try(ann, "1/chat/Eng/-9", R"({"uid":"ID","nick":"Ann","msg":"silenced"})");
    Try(ann, "1/user_stage_score/ANN", "5");
    // Reading is tried as well, since an order may stop writing and leave reading as it was, or
    // stop both.
    Try(ann, "1/chat/Eng", nullptr);
  }

  const Folder folder;
  ASSERT_TRUE(Files::Write(folder / "cases.json", JsonValue(std::move(cases)).Write()));
  // The error stream is part of the output, so even a warning from Node fails the test.
  EXPECT_EQ(OutputOf("node " + Project() + "/tests/services/rules.js " + evaluator + " " + Project() +
                     "/docs/database-rules.json " + (folder / "cases.json")),
            "");
}
