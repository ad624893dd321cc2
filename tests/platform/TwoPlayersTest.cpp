/*
 * Plays two phones, ann and bob, against one real server, each with its own folder and guest
 * account. The tests write on one phone and listen on the other, also across a restart of the
 * server, and check who may read or write what. Requests with the operator key stand for somebody
 * outside both phones. Everything moves through the frame loop of PlatformTest, so nothing arrives
 * on a phone while no frames are stepped.
 */
#include "Folder.h"
#include "PlatformTest.h"
#include "engine/core/DateTime.h"
#include "engine/data/Files.h"
#include "platform/Platform.h"
#include "platform/PlatformError.h"
#include "services/Client.h"
#include "services/Services.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {
/// Two phones on one server.
struct TwoPlayersTest : PlatformTest {
  Folder data;
  // Port 0 lets the system choose. Serve then keeps the port it got, so a restarted server is
  // found at the same address. It must be set before services, whose initializer reads it.
  uint16_t port = 0;
  std::unique_ptr<Services> services = Serve();
  Platform ann{At("ann")}, bob{At("bob")};
  std::string annId = Get(ann.Account->SignInGuestAsync())->Id, bobId = Get(bob.Account->SignInGuestAsync())->Id;

  std::unique_ptr<Services> Serve() {
    auto server =
        std::make_unique<Services>(Services::Options{.DataFolder = data / "", .Port = port, .OperatorKey = "operator"});
    const std::string& address = server->Address();
    // Takes what follows the last colon, so an address ending in :8080 gives 8080.
    port = uint16_t(std::stoi(address.substr(address.rfind(':') + 1)));
    return server;
  }
  Platform::Options At(const char* name) const {
    // Both know the same account elsewhere.
    auto account = [](std::string) -> Task<std::optional<Credential>> {
      co_return Credential{"google.com", "ann@example.com", "a long secret"};
    };
    return {.Address = services->Address() + "/", .Folder = data / name, .AskForAccount = account};
  }

  // Puts the path below 1, whatever it is; chats and saves go through here as well.
  static DatabaseReference Raid(const Platform& phone, const char* path) {
    return phone.Database->Root().Child("1").Child(path);
  }
};
}  // namespace

TEST_F(TwoPlayersTest, ARoomFillsAndBothSeeIt) {
  std::vector<std::string> heard;
  auto rooms = Raid(bob, "Raid").OrderByChild("CreateTs").LimitToLast(5);
  auto added = rooms.OnChildAdded([&](auto& room) { heard.push_back("room " + room.Key()); });
  auto room = Raid(ann, "Raid/123456");
  auto value = room.OnValue([&](auto& now) { heard.push_back("users " + now.Child("UserCount").Json()); });
  // Waits for the first value, null, so that the listener is surely there before the room is made.
  ASSERT_TRUE(StepUntil([&] { return heard.size() == 1; }));

  // Returning false gives the transaction up. Ann finds nothing and makes the room; bob finds it
  // there and gets Cancelled.
  auto create = [&](JsonValue& node) {
    if (!node.IsNull()) return false;
    node = JsonValue::Members{
        {"OwnerUid", annId}, {"CreateTs", DateTime::UtcNow().UnixMs()}, {"UserCount", 1}, {"MaxUser", 2}};
    return true;
  };
  EXPECT_EQ(Get(room.TransactAsync(create)), WriteResult::Done);
  EXPECT_EQ(Get(Raid(bob, "Raid/123456").TransactAsync(create)), WriteResult::Cancelled);

  // Two games want the place that is left, both at once.
  auto join = [](JsonValue& node) {
    // The old count decides, not the raised one. With MaxUser 2, the first to join sees 1 and
    // writes 2; the other must then be asked again with 2, and 2 < 2 refuses it.
    int64_t count = node["UserCount"].ToInteger();
    node.Ensure("UserCount") = count + 1;
    return count > 0 && count < node["MaxUser"].ToInteger();
  };
  // A second Database for the same account makes the two joins compete as two separate games
  // would.
  auto other = New<Database>(services->Address() + "/db", bob.Account);
  std::vector tasks{Raid(bob, "Raid/123456").TransactAsync(join),
                    other->Root().Child("1/Raid/123456").TransactAsync(join)};
  std::vector<WriteResult> results;
  for (auto& task : tasks) results.push_back(Get(task));
  // Either game may win, so only the number of winners and losers is checked.
  EXPECT_EQ(std::ranges::count(results, WriteResult::Done), 1);
  EXPECT_EQ(std::ranges::count(results, WriteResult::Cancelled), 1);
  ASSERT_TRUE(StepUntil([&] { return heard.size() == 4; }));
  // The two listeners belong to different phones, so the order between them isn't fixed.
  EXPECT_THAT(heard, testing::UnorderedElementsAre("users null", "room 123456", "users 1", "users 2"));
}

TEST_F(TwoPlayersTest, NothingIsMissedWhileTheServerRestarts) {
  JsonValue room = JsonValue::Members{{"OwnerUid", annId}, {"CreateTs", DateTime::UtcNow().UnixMs()}, {"UserCount", 1}};
  ASSERT_EQ(Get(Raid(ann, "Raid/7").SetAsync(room)), WriteResult::Done);
  ASSERT_EQ(Get(Raid(ann, "RaidRoomUser/7").Child(annId).SetAsync(JsonValue::Members{{"reward", 0}})),
            WriteResult::Done);
  auto write = [&](int number) {
    JsonValue entry = JsonValue::Members{{"Uid", annId}, {"Index", number}};
    return Raid(ann, "RaidBattle/7").Push().SetAsync(entry);
  };
  std::vector<int64_t> heard;
  auto added = Raid(bob, "RaidBattle/7").OnChildAdded([&](auto& entry) {
    heard.push_back(entry.Child("Index").Value().ToInteger());
  });
  EXPECT_EQ(Get(write(1)), WriteResult::Done);
  ASSERT_TRUE(StepUntil([&] { return heard.size() == 1; }));

  // Both writes start while no server is there, and ten frames pass without one. They must wait
  // and be sent later, not fail.
  services.reset();
  auto second = write(2), third = write(3);
  for (int i = 0; i < 10; ++i) loop.Step(0.01);
  services = Serve();
  EXPECT_EQ(Get(second), WriteResult::Done);
  EXPECT_EQ(Get(third), WriteResult::Done);
  ASSERT_TRUE(StepUntil([&] { return heard.size() == 3; }));
  // The order holds across the break, and entry 1 isn't told a second time when bob's listener
  // connects again.
  EXPECT_THAT(heard, ElementsAre(1, 2, 3));
}

TEST_F(TwoPlayersTest, MoreLinesThanTheListenerAskedForComeAfterABreak) {
  std::string heard;
  // The limit is 3, so of the first four lines a is left out and bcd is heard.
  auto added = Raid(bob, "chat/Eng").LimitToLast(3).OnChildAdded([&](auto& line) { heard += line.Key(); });
  auto write = [&](std::string_view keys) {  // between two frames, so that nobody can connect meanwhile
    for (char key : keys) {
      Client(services->Address()).Ask("PUT", "/db/1/chat/Eng/" + std::string(1, key) + ".json?auth=operator", "1");
    }
  };
  write("abcd");
  ASSERT_TRUE(StepUntil([&] { return heard.size() == 3; }));

  services.reset();
  services = Serve();
  // Seven lines come while the listener is cut off, more than twice its limit. All of them are
  // expected, since a player would otherwise miss part of the chat: bcd, then efghijk, then l.
  write("efghijk");
  ASSERT_TRUE(StepUntil([&] { return heard.size() > 3; }));
  write("l");
  StepUntil([&] { return heard.ends_with('l'); });
  EXPECT_EQ(heard, "bcdefghijkl");
}

TEST_F(TwoPlayersTest, ASaveIsForItsPlayerOnAnyOfTheirPhones) {
  auto save = Raid(ann, "userinfo").Child(annId);
  // The count is too large for a signed 32-bit number and has to come back whole.
  EXPECT_EQ(Get(save.SetJsonAsync(R"({"Item":[{"Id":1,"Count":4000000000}],"Mission":{"1":2,"3":4}})")),
            WriteResult::Done);
  // An update replaces what lies at its path: Mission loses 1 and 3 and holds only 5, while Item
  // beside it stays.
  EXPECT_EQ(Get(save.UpdateAsync({{"/Mission", JsonValue::Members{{"5", 6}}}})), WriteResult::Done);
  // A write that isn't allowed ends with Failed, but a read throws, as it has no value to give.
  EXPECT_EQ(Get(Raid(bob, "userinfo").Child(annId).SetAsync(1)), WriteResult::Failed);
  EXPECT_THROW(Get(Raid(bob, "userinfo").Child(annId).GetAsync()), PlatformError);

  EXPECT_TRUE(Get(ann.DeviceAccount->SignInAsync()));
  EXPECT_TRUE(Get(bob.DeviceAccount->SignInAsync()));
  auto link = ann.Account->LinkAsync(*ann.DeviceAccount->GetCredential());
  ASSERT_TRUE(StepUntil([&] { return link.IsDone(); }));
  EXPECT_FALSE(link.HasFailed());
  // Both phones hold the same credential, so after ann has linked it bob signs in as her and
  // leaves his guest account.
  EXPECT_EQ(Get(bob.Account->SignInAsync(*bob.DeviceAccount->GetCredential()))->Id, annId);
  auto found = Get(Raid(bob, "userinfo").Child(annId).GetAsync());
  EXPECT_EQ(found.Child("Item/0/Count").Value(), JsonValue(4000000000));
  EXPECT_EQ(found.Child("Mission").ToMap(), (JsonValue::Members{{"5", 6}}));

  // The other phone hears of it when it asks.
  auto unlink = ann.Account->UnlinkAsync("google.com");
  ASSERT_TRUE(StepUntil([&] { return unlink.IsDone(); }));
  EXPECT_FALSE(unlink.HasFailed());
  EXPECT_EQ(Get(save.GetAsync()).ChildCount(), 2u);

  // Bob's phone still has the user as it was at sign-in; only the reload shows that no linked
  // account is left.
  auto reload = bob.Account->ReloadAsync();
  ASSERT_TRUE(StepUntil([&] { return reload.IsDone(); }));
  EXPECT_TRUE(bob.Account->CurrentUser()->IsAnonymous());

  auto end = ann.Account->DeleteAsync();
  ASSERT_TRUE(StepUntil([&] { return end.IsDone(); }));
  EXPECT_FALSE(ann.Account->CurrentUser());
  EXPECT_THROW(Get(save.GetAsync()), PlatformError);
}

TEST_F(TwoPlayersTest, AMistypedAccountIsAskedForAgain) {
  Get(ann.DeviceAccount->SignInAsync());
  Credential right = *ann.DeviceAccount->GetCredential();
  // This first sign-in creates the account, so that there is a right password for the wrong ones
  // to differ from.
  Get(ann.Account->SignInAsync(right));
  EXPECT_TRUE(ann.DeviceAccount->IsSignedIn());

  // A wrong password, one that is too short, and an address without an at sign.
  for (auto& wrong : {Credential{.Email = right.Email, .Secret = "a wrong secret"},
                      {.Email = right.Email, .Secret = "a"},
                      {.Email = "ann", .Secret = right.Secret}}) {
    // Signed in anew for each case, because the refusal is expected to sign the device account
    // out, so that the player is asked again. Bob stays the guest he was.
    Get(bob.DeviceAccount->SignInAsync());
    EXPECT_THROW(Get(bob.Account->SignInAsync(wrong)), PlatformError);
    EXPECT_FALSE(bob.DeviceAccount->IsSignedIn()) << wrong.Email << " " << wrong.Secret;
    EXPECT_EQ(bob.Account->CurrentUser()->Id, bobId);
  }
}

TEST_F(TwoPlayersTest, OperatorsReachPlayersBySettingsAndMessages) {
  EXPECT_TRUE(DateTime::Parse(Get(HttpRequest{.Url = ann.TimeAddress}.SendAsync())->Body));
  auto fetch = ann.Settings->FetchAsync();
  ASSERT_TRUE(StepUntil([&] { return fetch.IsDone(); }));
  // Fetched settings are held back until Activate, so that they don't change in the middle of
  // play.
  EXPECT_EQ(ann.Settings->Text(), "");
  ann.Settings->Activate();
  EXPECT_THAT(ann.Settings->Text(), HasSubstr("\"ServerLive\""));

  std::vector<std::string> heard;
  ann.Push->OnMessage().Subscribe(ann.Push.get(), [&](const PushMessage& message) { heard.push_back(message.Sender); });
  auto send = [&](const std::string& path, const char* body) {
    HttpRequest request{
        .Url = services->Address() + "/db/" + path + ".json?auth=operator", .Method = "PUT", .Body = body};
    EXPECT_EQ(Get(request.SendAsync())->Status, 200);
  };
  auto isListening = [&] { return Files::Read(data / "ann" + "/push.json").value_or("").contains("push_all"); };
  // A message sent before the phone has noted push_all would count as an old one and not be told.
  ASSERT_TRUE(StepUntil(isListening));
  send("push_all/a", R"({"From":"gm"})");
  ASSERT_TRUE(StepUntil([&] { return !heard.empty(); }));
  EXPECT_THAT(heard, ElementsAre("gm"));
}
