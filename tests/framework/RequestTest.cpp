#include "framework/network/Request.h"

#include <unistd.h>

#include <atomic>

#include "engine/core/Waits.h"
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

struct RequestTest : DeviceTest {
  FrameLoop loop;
  Network network{loop, 0.01};
  std::string told;

  RequestTest() {
    Request::ClearErrorHandlers();
    Request::AddErrorHandler(
        100, Request::Handler([this](const RequestException& e) { told += std::to_string(e.Code) + " "; }));
  }
  ~RequestTest() override {
    Request::ClearErrorHandlers();
    Config::Instance()->Network->BaseURL = "";
  }

  /// The answer's text, or why there is none.
  std::string Send(LocalServer& server, Ref<Greet> request = New<Greet>()) {
    Config::Instance()->Network->BaseURL = server.Url();
    std::string result;
    ::Run([&]() -> Task<> {
      try {
        auto answer = co_await request->SendAsync();
        result = answer ? answer->Text : "null";
      } catch (const CompletedException& e) {
        result = "completed " + std::to_string(e.Inner.Code);
      }
    }).Forget();
    EXPECT_TRUE(InputBlockController::IsBlocking());
    for (int i = 0; result.empty() && i < 20000; ++i) loop.Step(0.01), usleep(200);
    EXPECT_FALSE(InputBlockController::IsBlocking());
    EXPECT_EQ(ConnectingCounter::Count().Get(), 0);
    return result;
  }
};
}  // namespace

TEST_F(RequestTest, SendsTheCommonBlockAndAdoptsTheServersClock) {
  LocalServer server(
      [](auto& visit) { visit.Answer("200 OK", R"({"Common":{"UnixTime":1700000000},"Text":"hello"})"); });
  EXPECT_EQ(Send(server), "hello");
  EXPECT_NEAR(double(UnixTime::Now()), 1700000000, 2);
  std::string request = server.Requests().at(0);
  EXPECT_TRUE(request.starts_with("POST /live/greet "));
  EXPECT_NE(request.find(R"("OS":2},"Name":"Mira"})"), std::string::npos) << request;
}

TEST_F(RequestTest, EachFailureReachesItsHandlerAndThenTheCaller) {
  struct Case {
    const char *status, *body, *result, *told;
  };
  for (auto& [status, body, result, heard] : {Case{"500 Oops", "broken", "completed 500", "500 "},
                                              {"204 No Content", "", "completed 204", "204 "},
                                              {"200 OK", "no json", "completed 100", "100 "},
                                              {"200 OK", "", "completed 100", "100 "},
                                              {"200 OK", "null", "completed 100", "100 "},
                                              {"200 OK", "[]", "completed 100", "100 "},
                                              {"400 Bad", "<html>", "completed 100", "100 "},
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
    visit.Answer("200 OK", ++visits == 1 ? R"({"Common":{"UnixTime":1000},"Text":"hel)" : R"({"Text":"hello"})");
  });
  Request::ClearErrorHandlers();
  Request::AddErrorHandler(100, Request::RetryHandler([](RequestException) -> Task<bool> { co_return true; }));
  const int64_t now = UnixTime::Now();
  EXPECT_EQ(Send(server), "hello");
  EXPECT_GE(UnixTime::Now(), now);

  LocalServer timeless([](auto& visit) { visit.Answer("200 OK", R"({"Common":{"UnixTime":"?"},"Text":"hello"})"); });
  EXPECT_EQ(Send(timeless), "hello");
  EXPECT_GE(UnixTime::Now(), now);
}

TEST_F(RequestTest, ARequestMayDealWithItsRefusalItself) {
  LocalServer server([](auto& visit) { visit.Answer("400 Bad", R"({"Code":30})"); });
  auto request = New<Greet>();
  request->ErrorHandler = [](const ServerError& error) { return error.Code == 30; };
  EXPECT_EQ(Send(server, request), "null");
  EXPECT_EQ(told, "");
}

TEST_F(RequestTest, ThePlayerMaySendItAgain) {
  std::atomic<int> visits = 0;
  LocalServer server([&](auto& visit) {
    if (++visits == 3) visit.Answer("200 OK", R"({"Text":"at last"})");
  });
  Request::AddErrorHandler(0, Request::RetryHandler([this](RequestException) -> Task<bool> {
                             told += "again? ";
                             co_return true;
                           }));
  EXPECT_EQ(Send(server), "at last");
  EXPECT_EQ(told, "again? again? ");
}

TEST_F(RequestTest, ARefusalOfAnOldQuestionSendsItAgainWithANewStamp) {
  std::atomic<int> visits = 0;
  LocalServer server([&](auto& visit) {
    if (++visits == 2) return visit.Answer("200 OK", R"({"Text":"fresh"})");
    UnixTime::SetNow(UnixTime::Now() + 100);  // the game's thread only waits meanwhile
    visit.Answer("400 Bad", R"({"Code":41})");
  });
  EXPECT_EQ(Send(server), "fresh");
  EXPECT_EQ(told, "");
}
