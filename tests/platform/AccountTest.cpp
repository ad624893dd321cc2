/*
 * Runs Account and DeviceAccount against a local server that plays the sign-in service, and checks
 * what survives restarts, refusals, a full disk and a damaged key. Start makes a new Account over
 * a keychain in the same folder, like a new start of the app, so what it shows must have been
 * saved. The server numbers its tokens by request, which lets tests tell a kept token from a
 * renewed one. Tests set refusal before the call that is to fail, since the next request uses it
 * up.
 */
#include "platform/account/Account.h"

#include <cstring>

#include "FullDisk.h"
#include "PlatformTest.h"
#include "engine/core/Calendar.h"
#include "engine/data/Ciphers.h"
#include "engine/data/Files.h"
#include "platform/PlatformError.h"
#include "platform/account/DeviceAccount.h"
#include "platform/database/Database.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using Visit = LocalServer::Visit;

namespace {
struct AccountTest : PlatformTest {
  std::string refusal;  // the next call gets this
  // Counts refused requests too, so the number in a token is that of the request.
  std::atomic<int> tokens = 0;
  LocalServer server{[this](const Visit& visit) {
    std::string number = std::to_string(++tokens);
    if (auto code = std::exchange(refusal, ""); !code.empty()) {
      visit.Answer("400 Bad Request", R"({"error":{"code":400,"message":")" + code + "\"}}");
    } else if (visit.Request.starts_with("POST /auth/token")) {
      visit.Answer("200 OK", R"({"id_token":"token)" + number + R"(","refresh_token":"fresh","expires_in":"3600"})");
    } else {
      visit.Answer("200 OK", R"({"localId":"u1","idToken":"token)" + number +
                                 R"(","refreshToken":"secret-refresh","expiresIn":"3600"})");
    }
  }};

  Ref<Keychain> OpenKeychain() { return New<Keychain>(folder); }
  Ref<Account> Start() { return New<Account>(server.Url() + "auth", OpenKeychain()); }
  static std::string FirstLine(const std::string& request) { return request.substr(0, request.find(" HTTP")); }

  // Get wants a value, so the task is wrapped in one that returns true. An exception passes
  // through the co_await and reaches EXPECT_THROW.
  void Finish(Task<> task) {
    Get(::Run([task]() -> Task<bool> {
      co_await task;
      co_return true;
    }));
  }
};
}  // namespace

TEST_F(AccountTest, AGuestOutlivesTheAppAndTheirSecretsAreUnreadable) {
  auto account = Start();
  EXPECT_FALSE(account->CurrentUser());
  EXPECT_EQ(Get(account->TokenAsync()), "");
  EXPECT_EQ(Get(account->SignInGuestAsync())->Id, "u1");
  // The number 1 shows that asking for a token while signed out sent no request.
  EXPECT_EQ(Get(account->TokenAsync()), "token1");

  account = Start();
  ASSERT_TRUE(account->CurrentUser());
  EXPECT_EQ(account->CurrentUser()->Id, "u1");
  EXPECT_TRUE(account->CurrentUser()->IsAnonymous());
  // The new start has no token yet. Both calls must share one renewal; two requests would give
  // token2 and token3.
  auto first = account->TokenAsync(), second = account->TokenAsync();
  EXPECT_EQ(Get(first), "token2");
  EXPECT_EQ(Get(second), "token2");
  EXPECT_THAT(server.Requests().back(), HasSubstr("grant_type=refresh_token&refresh_token=secret-refresh"));

  for (auto& file : std::filesystem::directory_iterator(folder)) {
    EXPECT_THAT(*Files::Read(file.path()), Not(HasSubstr("refresh"))) << file.path();
  }
  account->SignOut();
  EXPECT_FALSE(Start()->CurrentUser());
}

TEST_F(AccountTest, AGuestWhoCameWhileTheDiskWasFullIsKeptOnceThereIsRoom) {
  std::optional<FullDisk> full(0);
  auto account = Start();
  Get(account->SignInGuestAsync());
  full.reset();
  // Room alone changes nothing yet: the first account must stay alive and get time on the loop to
  // save its guest again.
  EXPECT_FALSE(Start()->CurrentUser());
  loop.Step(10);
  EXPECT_TRUE(Start()->CurrentUser());
}

TEST_F(AccountTest, AGuestOutlivesADamagedKeyWhateverItMakesOfTheSecrets) {
  Get(Start()->SignInGuestAsync());
  const std::string secrets = *Files::Read(folder + "/secrets");
  std::string key = *Files::Read(folder + "/key");
  // The file holds a seal of 32 bytes, a vector of 16 and then the encrypted text; the first 32
  // bytes of the key decrypt it.
  constexpr size_t seal = 32, vector = 16, cipherKey = 32;
  int32_t damage = 0;  // one in 256 keys makes something of them that ends like a text
  // Overwrites the first four bytes of the key with a rising count until decryption succeeds with
  // the wrong key, so that this case isn't left to chance.
  do std::memcpy(key.data(), &++damage, sizeof damage);
  while (!Ciphers::DecryptAes(secrets.substr(seal + vector), key.substr(0, cipherKey), secrets.substr(seal, vector)));
  ASSERT_TRUE(Files::Write(folder + "/key", key));
  EXPECT_TRUE(Start()->CurrentUser());
}

TEST_F(AccountTest, OnlyTheServiceItselfEndsASignIn) {
  for (auto& [code, stays] : {std::pair("UNAVAILABLE", true), {"USER_NOT_FOUND", false}}) {
    Get(Start()->SignInGuestAsync());
    refusal = code;
    // A fresh start must renew its token and so meets the refusal. UNAVAILABLE keeps the user,
    // USER_NOT_FOUND signs them out.
    auto account = Start();
    EXPECT_THROW(Get(account->TokenAsync()), PlatformError);
    EXPECT_EQ(bool(account->CurrentUser()), stays) << code;
  }
  // An answer of 200 without the fields of an account must not make a user.
  LocalServer stranger([](const Visit& visit) { visit.Answer("200 OK", R"({"status":"welcome"})"); });
  auto account = New<Account>(stranger.Url(), OpenKeychain());
  EXPECT_THROW(Get(account->SignInGuestAsync()), PlatformError);
  EXPECT_FALSE(account->CurrentUser());
}

TEST_F(AccountTest, AccountsAreLinkedAndUnlinked) {
  auto device = New<DeviceAccount>(OpenKeychain());
  EXPECT_FALSE(device->IsSignedIn());
  EXPECT_TRUE(Get(device->SignInAsync()));
  Credential google = *device->GetCredential();

  auto account = Start();
  auto user = Get(account->SignInGuestAsync());
  refusal = "EMAIL_EXISTS";
  EXPECT_THROW(Finish(account->LinkAsync(google)), PlatformError);
  EXPECT_TRUE(user->IsAnonymous());

  // The refusal is used up, so the same call now succeeds. The checks ask a fresh Start to see
  // that the link was saved.
  Finish(account->LinkAsync(google));
  EXPECT_THAT(Start()->CurrentUser()->Providers, ElementsAre(CloudUser::OwnProvider, "google.com"));
  EXPECT_EQ(Start()->CurrentUser()->Email, google.Email);

  refusal = "INTERNAL";
  EXPECT_THROW(Finish(account->UnlinkAsync("google.com")), PlatformError);
  EXPECT_FALSE(user->IsAnonymous());
  Finish(account->UnlinkAsync("google.com"));
  EXPECT_TRUE(Start()->CurrentUser()->IsAnonymous());

  // An account that the cloud doesn't know yet gets a user of its own.
  refusal = "EMAIL_NOT_FOUND";
  // The refused sign-in is followed by a sign-up, as the last request shows.
  EXPECT_EQ(Get(account->SignInAsync(google))->Email, google.Email);
  EXPECT_EQ(FirstLine(server.Requests().back()), "POST /auth/accounts:signUp");
}

/// Also after a start as a new guest, and where the server is too busy for the first try.
TEST_F(AccountTest, WhoHasLinkedSinceTheServersBackupComesBackToTheSameAccount) {
  std::atomic<int> users = 0;
  std::atomic<bool> isRestored = false, isBusy = true;
  LocalServer restored([&](const Visit& visit) {
    const auto refuse = [&](const std::string& code) {
      visit.Answer("400 Bad Request", R"({"error":{"code":400,"message":")" + code + "\"}}");
    };
    const std::string& asked = visit.Request;
    // The restored server has lost the link: it knows neither the password nor the refresh token
    // that came with it, but still knows guest1, given before.
    if (asked.contains("signInWithPassword")) return refuse("INVALID_LOGIN_CREDENTIALS");
    if (asked.contains("refresh_token=linked")) return refuse("INVALID_REFRESH_TOKEN");
    if (asked.contains("refresh_token=guest1"))
      return visit.Answer("200 OK", R"({"id_token":"token","refresh_token":"guest1","expires_in":"3600"})");
    const bool isLink = asked.contains("accounts:update");
    // The order of the conditions matters: exchange runs for links after the restore alone, so the
    // first link doesn't use up the busy answer.
    if (isLink && isRestored && isBusy.exchange(false)) return refuse("TOO_MANY_ATTEMPTS_TRY_LATER");
    const std::string number = isLink ? "" : std::to_string(++users);
    visit.Answer("200 OK", R"({"localId":"u)" + number + R"(","idToken":"token","refreshToken":")" +
                               (isLink ? "linked" : "guest" + number) + R"(","expiresIn":"3600"})");
  });
  const auto start = [&] { return New<Account>(restored.Url(), OpenKeychain()); };
  auto device = New<DeviceAccount>(OpenKeychain());
  Get(device->SignInAsync());
  const Credential google = *device->GetCredential();
  auto account = start();
  Get(account->SignInGuestAsync());
  Finish(account->LinkAsync(google));

  isRestored = true;
  account = start();
  EXPECT_THROW(Get(account->TokenAsync()), PlatformError);
  EXPECT_EQ(Get(account->SignInGuestAsync())->Id, "u2");
  account->SignOut();
  // The password is refused, the account falls back on guest1 and links again, and that link meets
  // the busy answer. The next try takes the same way and gets through, ending at u1 rather than at
  // a new u3.
  EXPECT_THROW(Get(account->SignInAsync(google)), PlatformError);
  EXPECT_EQ(Get(account->SignInAsync(google))->Id, "u1");
  EXPECT_EQ(start()->CurrentUser()->Email, google.Email);
}

TEST_F(AccountTest, TheDatabaseShowsItsToken) {
  LocalServer database([](const Visit& visit) {
    // token1 went to the sign-in, so token2 shows that the second start renewed its token and the
    // database sent it.
    bool isGood = visit.Request.find("auth=token2") != std::string::npos;
    visit.Answer(isGood ? "200 OK" : "401 Unauthorized", "7");
  });
  Get(Start()->SignInGuestAsync());
  auto node = New<Database>(database.Url(), Start(), 2.0f)->Root().Child("n");
  EXPECT_EQ(Get(node.GetAsync()).Value(), JsonValue(7));
}

/// A phone may fall asleep with the answer on its way, and read it hours later.
TEST_F(AccountTest, ATokenAgesWhileItIsOnItsWay) {
  SteppedCalendar calendar(loop);
  auto account = Start();
  Get(account->SignInGuestAsync());
  // Without the drop, token1 would still serve and nothing would be renewed.
  account->DropToken();
  auto renewal = account->TokenAsync();
  // token2 lasts 3600 seconds, less than the seven hours skipped. The waiting call still gets it;
  // handing it back brings token3.
  Calendar::Skip(TimeSpan::FromHours(7));
  EXPECT_EQ(Get(renewal), "token2");
  EXPECT_EQ(Get(account->TokenAsync("token2")), "token3");
}

TEST_F(AccountTest, AListenerOutlivesItsToken) {
  std::atomic<int> visits = 0;
  LocalServer database([&](const Visit& visit) {
    std::string number = std::to_string(++visits);
    visit.Send("HTTP/1.1 200 OK\r\n\r\nevent: put\ndata: {\"path\":\"/\",\"data\":" + number + "}\n\n");
    if (visits == 1) visit.Send("event: auth_revoked\ndata: null\n\n");
    // The connection stays open after auth_revoked, so the second visit must come from that event
    // and not from a break.
    visit.Hang();
  });
  auto account = Start();
  Get(account->SignInGuestAsync());
  std::vector<std::string> heard;
  auto listener = New<Database>(database.Url(), account)->Root().Child("n").OnValue([&](const DatabaseSnapshot& value) {
    heard.push_back(value.Json());
  });
  ASSERT_TRUE(StepUntil([&] { return heard.size() == 2; }));
  EXPECT_THAT(heard, ElementsAre("1", "2"));
}

/// A server that was set back to a backup knows the session, but not the token that it gave a moment ago.
TEST_F(AccountTest, AListenerOutlivesATokenThatWasForgottenAtOnce) {
  SteppedCalendar calendar(loop);
  LocalServer database([&](const Visit& visit) {
    // The space ends the query, so token10 wouldn't match.
    if (visit.Request.contains("auth=token1 ")) return visit.Answer("401 Unauthorized", "{}");
    visit.Send("HTTP/1.1 200 OK\r\n\r\nid: 0\nevent: put\ndata: {\"path\":\"/\",\"data\":7}\n\n");
    visit.Hang();
  });
  auto account = Start();
  Get(account->SignInGuestAsync());
  std::vector<std::string> heard;
  const auto hear = [&](const DatabaseSnapshot& value) { heard.push_back(value.Json()); };
  auto root = New<Database>(database.Url(), account, 2.0f, true)->Root();
  auto first = root.Child("n").OnValue(hear);
  const auto begin = Calendar::Steady();
  ASSERT_TRUE(StepUntil([&] { return Calendar::Steady() > begin + std::chrono::seconds(30); }));
  auto second = root.Child("m").OnValue(hear);
  ASSERT_TRUE(StepUntil([&] { return !heard.empty(); }));
  EXPECT_EQ(heard[0], "7");
  // The limits pull both ways: a value must come within 70 seconds of the start, yet with no more
  // than four requests.
  EXPECT_LT(Calendar::Steady(), begin + std::chrono::seconds(70));
  EXPECT_LE(database.Requests().size(), 4u);
}
