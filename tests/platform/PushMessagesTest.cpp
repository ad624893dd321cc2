/*
 * Runs PushMessages against a small local server that signs a guest in as u1 and streams a list of
 * messages. Whatever PushMessages tells, be it token, message or link, goes into one list, so the
 * order between the kinds is checked too. The object is then thrown away and made anew on the same
 * push.json, which has to carry over what was already heard.
 */
#include "platform/PushMessages.h"

#include <mutex>

#include "PlatformTest.h"
#include "engine/data/Files.h"

using testing::ElementsAre;
using Visit = LocalServer::Visit;

TEST_F(PlatformTest, MessagesComeOnceAndOldOnesNever) {
  std::mutex mutex;
  std::string messages = R"({"-a":{"From":"gm"}})";
  LocalServer server([&](const Visit& visit) {
    if (visit.Request.starts_with("POST"))
      return visit.Answer("200 OK", R"({"localId":"u1","idToken":"t","refreshToken":"r"})");
    std::string content = "null";
    if (visit.Request.starts_with("GET /db/push/u1.json")) {
      // The handler and restart share the list, so both take the lock.
      std::lock_guard lock(mutex);
      content = messages;
    }
    visit.Send("HTTP/1.1 200 OK\r\n\r\nevent: put\ndata: {\"path\":\"/\",\"data\":" + content + "}\n\n");
    visit.Hang();
  });
  auto account = New<Account>(server.Url() + "auth", New<Keychain>(folder));
  auto database = New<Database>(server.Url() + "db", account);
  std::vector<std::string> heard;
  auto start = [&] {
    auto push = New<PushMessages>(database, account, folder + "/push.json");
    push->OnToken().Subscribe(push.get(), [&](const std::string& token) { heard.push_back(token); });
    push->OnMessage().Subscribe(push.get(),
                                [&](const PushMessage& message) { heard.push_back(message.Sender + message.Id); });
    push->OnLink().Subscribe(push.get(), [&](const std::string& link) { heard.push_back(link); });
    return push;
  };
  auto push = start();
  EXPECT_EQ(Get(push->GetTokenAsync()), "");
  Get(account->SignInGuestAsync());
  auto hasKept = [&](const char* place) { return Files::Read(folder + "/push.json").value_or("").contains(place); };
  // Both places must be in the file before the restart, or the next object would have nothing to
  // compare with. Message -a was there at the first start and counts as old, so only the token u1
  // is heard.
  ASSERT_TRUE(StepUntil([&] { return hasKept("push/u1") && hasKept("push_all"); }));
  EXPECT_THAT(heard, ElementsAre("u1"));

  auto restart = [&](std::string content, size_t count) {
    // The old object goes first, so that it can't hear the new list or write to push.json beside
    // its successor.
    push = nullptr;
    {
      std::lock_guard lock(mutex);
      messages = content;
    }
    push = start();
    StepUntil([&] { return heard.size() >= count; });
  };
  // Four entries are the token, gm-b, its link and ann-c. The next restart brings -b and -c again,
  // yet only bob-d is added as the fifth.
  restart(R"({"-a":{"From":"gm"},"-b":{"From":"gm","Link":"https://a.b"},"-c":{"From":"ann"}})", 4);
  restart(R"({"-b":{"From":"gm","Link":"https://a.b"},"-c":{"From":"ann"},"-d":{"From":"bob"}})", 5);
  EXPECT_THAT(heard, ElementsAre("u1", "gm-b", "https://a.b", "ann-c", "bob-d"));
}
