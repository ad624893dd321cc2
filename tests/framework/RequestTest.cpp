/*
 * Sends requests to a local server and checks the whole way back: the answer, the error handlers,
 * the clock, the input block and the connection count. Send starts a request, steps the frame loop
 * until there is a result, and turns it into text. Handlers, clock and common setting are static,
 * so the fixture resets them around each test. The server answers from its own thread, which is
 * why visits are counted atomically.
 */
#include "framework/network/Request.h"

#include <unistd.h>

#include <atomic>

#include "engine/core/DateTime.h"
#include "engine/core/Log.h"
#include "engine/core/Waits.h"
#include "engine/data/DataError.h"
#include "engine/net/LocalServer.h"
#include "engine/net/Network.h"
#include "framework/DeviceFixture.h"
#include "framework/input/InputBlockController.h"
#include "framework/network/ConnectingCounter.h"
#include "framework/time/UnixTime.h"

namespace {
struct Greeting : Response {
  std::string Text;
  FIELDS(Text)
};
struct Greet : Request {
  std::string Name = "Mira";
  FIELDS(Name)
  Task<Ref<Greeting>> SendAsync() { return ConnectAsync<Greeting>("live/greet"); }
};

// Rethrows the inner exception to tell by its type whether the server gave a code or the answer
// could not be read. Other types pass through to the caller.
std::string CodeOf(const CompletedException& completed) {
  try {
    std::rethrow_exception(completed.Inner);
  } catch (const RequestException& error) {
    return std::to_string(error.Code);
  } catch (const DataError&) {
    return "unreadable";
  }
}

struct RequestTest : DeviceTest {
  // The network works on this loop, so the loop is declared first and destroyed last.
  FrameLoop loop;
  Network network{loop, 0.01};
  std::string told;

  RequestTest() {
    Request::ClearErrorHandlers();
    // The handler under 100 also hears codes that have none of their own, such as 500, 204 and 41
    // below.
    Request::AddErrorHandler(100,
                             ErrorHandler([this](const RequestException& e) { told += std::to_string(e.Code) + " "; }));
  }
  ~RequestTest() override {
    Request::ClearErrorHandlers();
    Request::OnCommonSetting = nullptr;
    // Tests move the clock, some of them by years; the next one has to start from the real time.
    UnixTime::SetNow(DateTime::UtcNow().UnixSeconds());
  }

  /// The answer's text, or why there is none.
  std::string Send(LocalServer& server, Ref<Greet> request = New<Greet>()) {
    // Each server has its own address, so it is set for every sending.
    Config::Instance()->Network->BaseURL = server.Url();
    std::string result;
    ::Run([&]() -> Task<> {
      try {
        auto answer = co_await request->SendAsync();
        result = answer ? answer->Text : "null";
      } catch (const CompletedException& e) {
        result = "completed " + CodeOf(e);
      }
    }).Forget();
    // The request runs up to its first wait before the loop takes a step, so input is blocked at
    // once and a second touch cannot slip in.
    EXPECT_TRUE(InputBlockController::IsBlocking());
    // Each step is 0.01 s for the game but about 0.2 ms of real time, in which the server's thread
    // can answer. After 20000 steps, 4 s or more, it gives up and the result stays empty.
    for (int i = 0; result.empty() && i < 20000; ++i) loop.Step(0.01), usleep(200);
    // Whatever the outcome, the block and the connection must be given back by the time the caller
    // has its result.
    EXPECT_FALSE(InputBlockController::IsBlocking());
    EXPECT_EQ(ConnectingCounter::ConnectCount().Get(), 0);
    return result;
  }
};
}  // namespace

TEST_F(RequestTest, SendsTheCommonBlockAndAdoptsTheServersClock) {
  LocalServer server(
      [](auto& visit) { visit.Answer("200 OK", R"({"Common":{"UnixTime":1700000000},"Text":"hello"})"); });
  Request::OnCommonSetting = [](Request&, Ref<CommonRequest> common) {
    // The hook returns a changed copy and leaves the block it was given alone; the one it returns
    // is sent.
    auto own = New<CommonRequest>(*common);
    own->MasterVersion = 12;
    return own;
  };
  std::vector<bool> connecting;
  auto listener = New<Object>();
  Request::IsConnecting().Subscribe(listener.get(), [&](bool is) { connecting.push_back(is); });
  EXPECT_EQ(Send(server), "hello");
  // The first false is the state at the moment of subscribing; the request then adds true and
  // false.
  EXPECT_EQ(connecting, (std::vector{false, true, false}));
  // The clock jumped to the server's time, and two seconds are allowed for the time that passed
  // since.
  EXPECT_NEAR(double(UnixTime::Now()), 1700000000, 2);
  std::string request = server.Requests().at(0);
  EXPECT_TRUE(request.starts_with("POST /live/greet "));
  // The common block stands in front of the request's own fields.
  EXPECT_NE(request.find(R"("OS":2},"Name":"Mira"})"), std::string::npos) << request;
  EXPECT_TRUE(request.contains(R"("MasterVersion":12)")) << request;
}

TEST_F(RequestTest, EachFailureReachesItsHandlerAndThenTheCaller) {
  struct Case {
    const char *status, *body, *result, *told;
  };
  // A 500 or 204 is told by its status. A 200 must hold a JSON object; an empty body, null or an
  // array is unreadable and reported as 100. A 400 is read for the server's own code, so 41 is
  // told rather than 400, and without readable JSON it becomes 100 too.
  for (auto& [status, body, result, heard] : {Case{"500 Oops", "broken", "completed 500", "500 "},
                                              {"204 No Content", "", "completed 204", "204 "},
                                              {"200 OK", "no json", "completed unreadable", "100 "},
                                              {"200 OK", "", "completed unreadable", "100 "},
                                              {"200 OK", "null", "completed unreadable", "100 "},
                                              {"200 OK", "[]", "completed unreadable", "100 "},
                                              {"400 Bad", "<html>", "completed unreadable", "100 "},
                                              {"400 Bad", R"({"Code":41,"Message":"taken"})", "completed 41", "41 "}}) {
    LocalServer server([=](auto& visit) { visit.Answer(status, body); });
    told.clear();
    EXPECT_EQ(Send(server), result);
    EXPECT_EQ(told, heard);
  }
}

TEST_F(RequestTest, ABrokenAnswerChangesNeitherTheClockNorTheNextAnswer) {
  std::atomic<int> visits = 0;
  LocalServer server([&](auto& visit) {
    // The first answer breaks off after a readable time, so a reader that applied the fields as
    // they came would set the clock to 1000.
    visit.Answer("200 OK", ++visits == 1 ? R"({"Common":{"UnixTime":1000},"Text":"hel)" : R"({"Text":"hello"})");
  });
  Request::ClearErrorHandlers();
  // Answering true sends the request again, here without asking anybody.
  Request::AddErrorHandler(100, RetryConfirmErrorHandler([](RequestException) -> Task<bool> { co_return true; }));
  const int64_t now = UnixTime::Now();
  EXPECT_EQ(Send(server), "hello");
  EXPECT_GE(UnixTime::Now(), now);

  // A time of the wrong type spoils neither the answer nor the clock; it is passed over.
  LocalServer timeless([](auto& visit) { visit.Answer("200 OK", R"({"Common":{"UnixTime":"?"},"Text":"hello"})"); });
  EXPECT_EQ(Send(timeless), "hello");
  EXPECT_GE(UnixTime::Now(), now);
}

TEST_F(RequestTest, ARequestMayDealWithItsRefusalItself) {
  LocalServer server([](auto& visit) { visit.Answer("400 Bad", R"({"Code":30})"); });
  auto request = New<Greet>();
  // True means that the refusal is dealt with: the caller gets null instead of an exception, and
  // the shared handlers are not asked.
  request->ErrorHandler = [](const Error& error) { return error.Code == 30; };
  EXPECT_EQ(Send(server, request), "null");
  EXPECT_EQ(told, "");
}

TEST_F(RequestTest, ThePlayerMaySendItAgain) {
  std::atomic<int> visits = 0;
  LocalServer server([&](auto& visit) {
    // The first two visits get no answer, which counts as code 0 and so reaches the handler under
    // 0.
    if (++visits == 3) visit.Answer("200 OK", R"({"Text":"at last"})");
  });
  // A coroutine lambda reads its captures from the closure object, which therefore has to live
  // until the coroutine ends. This one uses its captured pointer, so it is handed over through
  // Kept.
  Request::AddErrorHandler(0, RetryConfirmErrorHandler(Kept([this](RequestException) -> Task<bool> {
                             told += "again? ";
                             InputBlockController::ForceRelease();  // the player has to answer
                             // Moves the clock on, so that a stamp made anew would differ and the
                             // comparison of the requests at the end would show it.
                             UnixTime::SetNow(UnixTime::Now() + 10);
                             co_return true;
                           })));
  auto listener = New<Object>();
  Request::IsConnecting().Subscribe(listener.get(), [&](bool is) {
    if (is) EXPECT_TRUE(InputBlockController::IsBlocking()) << "a second touch would send a second request";
  });
  EXPECT_EQ(Send(server), "at last");
  EXPECT_EQ(told, "again? again? ");
  EXPECT_EQ(server.Requests().at(2), server.Requests().at(0))
      << "with its first stamp, so that the server knows it again";
}

TEST_F(RequestTest, AQuestionThatSomebodyElseClosesMeansNo) {
  LocalServer server([](auto&) {});
  Request::AddErrorHandler(0, RetryConfirmErrorHandler([](RequestException) -> Task<bool> {
                             Completion<bool> closed;
                             // Waiting for a cancelled completion gives no answer at all. The
                             // handler must take that for a no, or the request would stay open for
                             // good.
                             closed.Cancel();
                             co_return co_await closed;
                           }));
  EXPECT_EQ(Send(server), "completed 0") << "its caller holds what only an answer or a failure releases";
}

/// Here the frame loop ends with the test's own block.
using RequestAtTheEnd = DeviceTest;

TEST_F(RequestAtTheEnd, AQuestionThatIsOpenWhenTheAppClosesIsNoError) {
  std::string errors;
  LogListener listener([&](LogLevel level, std::string_view text) {
    if (level == LogLevel::Error) errors += text;
  });
  {
    // At the end of the block these go in reverse order, the open question first and the loop
    // last.
    FrameLoop loop;
    Network network(loop, 0.01);
    LocalServer server([](auto&) {});
    Config::Instance()->Network->BaseURL = server.Url();
    bool isAsked = false;
    Completion<bool> answer;
    Request::ClearErrorHandlers();
    Request::AddErrorHandler(0, RetryConfirmErrorHandler([&](RequestException) {
                               isAsked = true;
                               return answer.Wait();
                             }));
    New<Greet>()->SendAsync().Forget();
    for (int i = 0; !isAsked && i < 20000; ++i) loop.Step(0.01), usleep(200);
    // The question must be open before the block ends, or the test would prove nothing.
    ASSERT_TRUE(isAsked);
  }
  // The handler refers to variables of the block that has just ended, so it must go before
  // anything can call it.
  Request::ClearErrorHandlers();
  EXPECT_EQ(errors, "");
}

TEST(ConnectingCounter, WhatWasReleasedByForceLeavesLaterRequestsAlone) {
  auto purchase = std::make_unique<Connecting>();
  ConnectingCounter::ForceRelease();
  {
    Connecting login;
    // This connection was already taken out of the count by force. Counting it down again would
    // give 0 and hide that the login is still under way.
    purchase.reset();
    EXPECT_EQ(ConnectingCounter::ConnectCount(), 1);
  }
  EXPECT_EQ(ConnectingCounter::ConnectCount(), 0);
}

TEST_F(RequestTest, ARefusalOfAnOldQuestionSendsItAgainWithANewStamp) {
  std::atomic<int> visits = 0;
  LocalServer server([&](auto& visit) {
    if (++visits == 2) return visit.Answer("200 OK", R"({"Text":"fresh"})");
    // The refusal comes when the clock is 100 s past the request's stamp, so it is taken as a
    // refusal of its age and sent again silently. With the clock standing still the same code 41
    // goes to the handler, as in the table of failures above.
    UnixTime::SetNow(UnixTime::Now() + 100);  // the game's thread only waits meanwhile
    visit.Answer("400 Bad", R"({"Code":41})");
  });
  EXPECT_EQ(Send(server), "fresh");
  EXPECT_EQ(told, "");
}

TEST_F(RequestTest, SignsWithTheKeyOfTheSettings) {
  Config::Instance()->Network->HmacKey = "SmVmZQ==";  // case 2 of RFC 4231
  // The key is set as Base64 text, and the hash comes back as Base64 too.
  EXPECT_EQ(Request::GetHash("what do ya want for nothing?"), "W9zBRr9gdU5qBCQmCJV1x1oAPwidJzmDnexYuWTsOEM=");
}
