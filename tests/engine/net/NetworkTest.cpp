/*
 * Sends real requests to servers on this machine and steps a FrameLoop by hand until their answers
 * arrive. The fixture's Network serves every request made in a test, which is why none is passed
 * to HttpRequest or EventStream. Time has two sides here: the seconds told to the loop and the
 * real time in which servers and sockets work. Plain requests come first, then bad signals,
 * downloads into files, local paths and event streams.
 */
#include "engine/net/Network.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>

#include "engine/data/Files.h"
#include "engine/net/EventStream.h"
#include "engine/net/LocalServer.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using Visit = LocalServer::Visit;

namespace {
struct NetworkTest : testing::Test {
  // Declared before the network that refers to it, so it is also destroyed after it.
  FrameLoop loop;
  Network network{loop, 0.01};
  // The process number keeps tests that run side by side out of each other's folder.
  std::string folder = testing::TempDir() + "network" + std::to_string(getpid());

  ~NetworkTest() override { std::filesystem::remove_all(folder); }

  /// Steps frames until the condition holds; false after ten seconds.
  bool StepUntil(const std::function<bool()>& condition, double seconds = 0.01) {
    // The limit is real time, whatever number of seconds each frame is told.
    auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (!condition()) {
      if (std::chrono::steady_clock::now() > end) return false;
      loop.Step(seconds);
      // Leaves the server threads some real time between two frames.
      usleep(200);
    }
    return true;
  }

  // The coroutine writes into a local variable by reference, so frames are stepped right here
  // until the answer is set. If none comes in time this throws, as there is nothing to return.
  Ref<HttpResponse> Send(HttpRequest request) {
    Ref<HttpResponse> answer;
    ::Run([&]() -> Task<> { answer = co_await request.SendAsync(); }).Forget();
    if (!StepUntil([&] { return bool(answer); })) throw std::runtime_error("no answer came");
    return answer;
  }
};
}  // namespace

TEST_F(NetworkTest, SendsJustWhatIsAskedAndReadsTheAnswerOfEveryStatus) {
  struct Case {
    std::string method, body, status;
    int32_t code;
    bool succeeds;
  };
  // The 304 is a success although it brings no body, and its server sends none.
  for (auto& [method, body, status, code, succeeds] : {Case{"POST", "{\"a\":1}", "200 OK", 200, true},
                                                       {"POST", "", "400 Bad Request", 400, false},
                                                       {"PUT", "7", "412 Precondition Failed", 412, false},
                                                       {"PATCH", "{}", "500 Internal Server Error", 500, false},
                                                       {"DELETE", "", "200 OK", 200, true},
                                                       {"GET", "", "304 Not Modified", 304, true}}) {
    // A new server for each case, so its first request is the one just sent.
    LocalServer server(
        [&](const Visit& visit) { visit.Answer(status, code == 304 ? "" : "text", "ETag: \"v1\"\r\n"); });
    HttpRequest request{
        .Url = server.Url() + "live/login", .Method = method, .Headers = {{"If-Match", "v0"}}, .Body = body};
    if (!body.empty()) request.Headers.emplace_back("Content-Type", "application/json");
    auto answer = Send(request);

    std::string sent = server.Requests().at(0);
    EXPECT_THAT(sent, HasSubstr(method + " /live/login HTTP/1.1\r\n"));
    EXPECT_THAT(sent, HasSubstr("If-Match: v0\r\n"));
    EXPECT_EQ(sent.find("Content-Type: application/json\r\n") != std::string::npos, !body.empty());
    // First and last place agree only if the header occurs once or not at all, so none is added
    // beside the one that was set.
    EXPECT_EQ(sent.find("Content-Type"), sent.rfind("Content-Type"));
    EXPECT_TRUE(sent.ends_with("\r\n\r\n" + body)) << sent;
    EXPECT_EQ(answer->Status, code);
    EXPECT_EQ(answer->Body, code == 304 ? "" : "text");
    // The server wrote "ETag": names are found whatever their case.
    EXPECT_EQ(answer->Header("etag"), "\"v1\"");
    EXPECT_EQ(answer->Succeeded(), succeeds);
    // The error is the status as the server worded it, number included.
    EXPECT_EQ(answer->Error, succeeds ? "" : status);
  }
}

TEST_F(NetworkTest, EndsWithStatusZeroWhereNothingOrTooLittleComes) {
  LocalServer hanging([](const Visit& visit) { visit.Hang(); });
  LocalServer stuck([](const Visit& visit) {
    // Promises 9 bytes and sends 4. Then the connection either stays open or is closed, which
    // gives two different failures.
    visit.Send("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf");
    if (visit.Request.find("/hang") != std::string::npos) visit.Hang();
  });
  // The server lives only for this statement, so afterwards nobody listens at its address.
  std::string closed = LocalServer([](const Visit&) {}).Url();

  // In turn: no answer within the timeout, silence in the middle of a body, a connection closed
  // too early and one that is refused.
  for (HttpRequest request : {HttpRequest{.Url = hanging.Url(), .Timeout = 0.2f},
                              {.Url = stuck.Url() + "hang", .Silence = 0.2f},
                              {.Url = stuck.Url()},
                              {.Url = closed}}) {
    auto answer = Send(request);
    EXPECT_TRUE(answer->IsConnectionError());
    // The half body that did arrive is not handed out.
    EXPECT_EQ(answer->Body, "");
    EXPECT_NE(answer->Error, "");
  }
}

TEST_F(NetworkTest, WaitsForASlowServerAsLongAsItWasAsked) {
  LocalServer thinking([](const Visit& visit) {
    usleep(300'000);
    visit.Answer("200 OK", "at last");
  });
  // The server thinks for 0.3 seconds, longer than the 0.1 of silence allowed. That limit must not
  // count before the answer begins; until then the timeout of 5 seconds holds.
  EXPECT_EQ(Send({.Url = thinking.Url(), .Timeout = 5, .Silence = 0.1f})->Body, "at last");
}

TEST_F(NetworkTest, ABadSignalFailsRequestsAsItWouldOnAPhone) {
  using enum Network::Signal;
  struct Case {
    Network::Signal signal;
    int32_t status;
    size_t arrived;
  };
  // With LosesAnswers the server has handled the request although the caller sees status 0, while
  // None and Silent keep it from arriving at all.
  for (auto [signal, status, arrived] : {Case{None, 0, 0}, {Silent, 0, 0}, {LosesAnswers, 0, 1}, {Good, 200, 1}}) {
    LocalServer server([](const Visit& visit) { visit.Answer("200 OK", "done"); });
    Network::SetSignal(signal);
    auto answer = Send({.Url = server.Url(), .Timeout = 0.5f});
    EXPECT_EQ(answer->Status, status);
    EXPECT_EQ(answer->Body, status ? "done" : "");
    EXPECT_EQ(server.Requests().size(), arrived);
  }

  // A silence shorter than the request's patience only delays it.
  LocalServer server([](const Visit& visit) { visit.Answer("200 OK", "late"); });
  Network::SetSignal(Silent);
  Ref<HttpResponse> answer;
  ::Run([&]() -> Task<> { answer = co_await HttpRequest{.Url = server.Url(), .Timeout = 60}.SendAsync(); }).Forget();
  // Two seconds of loop time pass, far less than the timeout of 60, so the request must still be
  // waiting.
  for (int i = 0; i < 20; ++i) loop.Step(0.1);
  EXPECT_FALSE(answer);
  Network::SetSignal(Good);
  ASSERT_TRUE(StepUntil([&] { return bool(answer); }));
  EXPECT_EQ(answer->Body, "late");
}

TEST_F(NetworkTest, OnASlowSignalAnAnswerThatIsThereStillTakesASecond) {
  LocalServer server([](const Visit& visit) { visit.Answer("200 OK", "done"); });
  Network::SetSignal(Network::Signal::Slow);
  // Real time is measured here, not the seconds told to the loop.
  const auto start = Calendar::Steady();
  EXPECT_EQ(Send({.Url = server.Url()})->Body, "done");
  EXPECT_GE(Calendar::Steady() - start, std::chrono::seconds(1));
}

TEST(Network, WhoeverStillAsksAfterItsEndIsCancelled) {
  {
    FrameLoop loop;
    Network network(loop);
  }
  // Thrown by the call itself, before anything is awaited, since the network was destroyed at the
  // end of the block.
  EXPECT_THROW((void)HttpRequest{.Url = "http://127.0.0.1"}.SendAsync(), Cancelled);
}

TEST_F(NetworkTest, EscapesATextForAnAddress) {
  // The length of 15 includes the zero byte at the end. A space becomes %20, not a plus.
  EXPECT_EQ(UrlEscape(std::string_view("a-Z_0.~ /?&=+%\0", 15)), "a-Z_0.~%20%2F%3F%26%3D%2B%25%00");
  EXPECT_EQ(UrlEscape("영"), "%EC%98%81");
}

TEST_F(NetworkTest, PutsAFileInPlaceOnlyWhenItIsComplete) {
  std::string content(3'000'000, 'x');
  // Pages other than the four named ones get 4 of 9 promised bytes, after which "hang" keeps the
  // connection open and "broken" doesn't.
  LocalServer server([&](const Visit& visit) {
    if (visit.Request.starts_with("GET /whole")) return visit.Answer("200 OK", content);
    if (visit.Request.starts_with("GET /missing")) return visit.Answer("404 Not Found", "no such page");
    if (visit.Request.starts_with("GET /nothing")) return visit.Answer("204 No Content", "");
    if (visit.Request.starts_with("GET /nowhere")) return visit.Answer("302 Found", "moved");
    visit.Send("HTTP/1.1 200 OK\r\nContent-Length: 9\r\n\r\nhalf");
    if (visit.Request.starts_with("GET /hang")) visit.Hang();
  });
  // None of these folders exists yet, and the doubled slash must do no harm.
  std::string file = folder + "/new//folder/bundle";
  // Counts what lies in the target's folder, so an unfinished download beside the file is seen.
  auto files = [&] { return std::distance(std::filesystem::directory_iterator(folder + "/new/folder"), {}); };

  std::vector<float> parts;
  int64_t last = 0;
  auto progress = [&](float part, int64_t bytes) { parts.push_back(part), last = bytes; };
  EXPECT_TRUE(Send({.Url = server.Url() + "whole", .File = file, .OnProgress = progress})->Succeeded());
  EXPECT_EQ(Files::Read(file), content);
  // The part must not go back, and it ends at exactly 1.
  EXPECT_TRUE(std::ranges::is_sorted(parts));
  EXPECT_EQ(parts.back(), 1);
  EXPECT_EQ(last, 3'000'000);

  // The text of an error page goes into Body even though a file was asked for. The content check
  // at the end shows that the file was left alone.
  EXPECT_EQ(Send({.Url = server.Url() + "missing", .File = file})->Body, "no such page");
  // A body cut short, a success without content and a redirect all count as failed downloads and
  // don't replace the file.
  for (auto page : {"broken", "nothing", "nowhere"}) {
    EXPECT_TRUE(Send({.Url = server.Url() + page, .File = file})->IsConnectionError()) << page;
  }

  bool arrived = false;
  auto transfer = HttpTransfer::Start(
      {.Url = server.Url() + "hang", .File = file, .OnProgress = [&](float, int64_t bytes) { arrived = bytes == 4; }});
  // Waits for the 4 bytes of "half", so the transfer is cancelled in the middle.
  ASSERT_TRUE(StepUntil([&] { return arrived; }));
  // The finished file and the unfinished one beside it.
  EXPECT_EQ(files(), 2);
  transfer->Cancel();
  // No frame is stepped in between, so Cancel itself has to remove the unfinished file.
  EXPECT_EQ(files(), 1);
  EXPECT_EQ(Files::Read(file), content);
}

TEST_F(NetworkTest, ReadsFilesByTheirPathAtOnce) {
  // The percent sign, the space and the plus belong to the name, so a path must not be unescaped
  // like an address.
  ASSERT_TRUE(Files::Write(folder + "/package/100% +table", "rows"));
  for (std::string prefix : {"", "file://"}) {
    auto transfer =
        HttpTransfer::Start({.Url = prefix + folder + "/package//100% +table", .File = folder + "/own/table"});
    // Start has already done the work: no frame was stepped since.
    EXPECT_FALSE(transfer->IsRunning());
    EXPECT_EQ(Files::Read(folder + "/own/table"), "rows");
    EXPECT_EQ(Send({.Url = prefix + folder + "/package/100% +table"})->Body, "rows");
    // A file that isn't there is told like a page that isn't there, and the copy made before stays
    // as it was.
    EXPECT_EQ(Send({.Url = prefix + folder + "/nothing", .File = folder + "/own/table"})->Status, 404);
  }
  EXPECT_EQ(Files::Read(folder + "/own/table"), "rows");
  // The target would lie below a file, so it can't be created. That is a connection error, not a
  // 404.
  EXPECT_TRUE(Send({.Url = folder + "/package/100% +table", .File = folder + "/own/table/below"})->IsConnectionError());
}

TEST_F(NetworkTest, AnEventStreamReadsEventsAndComesBackAfterABreak) {
  // The counter lives in the function and gives each connection the next of four answers.
  LocalServer server([count = 0](const Visit& visit) mutable {
    std::string head = "HTTP/1.1 200 OK\r\nContent-Type: text/event-stream\r\n\r\n";
    switch (count++) {
      // Breaks off inside a field name, so this event is not delivered. Its id is still remembered
      // and turns up with the next event.
      case 0: return visit.Send(head + ": welcome\r\nretry: 5000\r\nevent: put\r\nid: 7\r\nda");
      // The body looks like an event but must not be read as one, and this status doesn't end the
      // stream.
      case 1: return visit.Answer("503 Service Unavailable", "event: put\ndata: no event\n\n");
      case 2:
        // A single \r ends a line as well. Only one space behind the colon is dropped, so " a"
        // keeps its second one, and two data lines are joined by a line break.
        visit.Send(head + "event: put\rdata:  a\rdata: b\r\r");
        // Lets the \n arrive apart from the \r before it. Together they are one line end, so no
        // further empty line may be seen.
        usleep(20'000);
        // An event without data is dropped, and its name doesn't pass to the next. A bare "data"
        // makes an event with empty text, and the unfinished last one is lost.
        return visit.Send("\nevent: nothing\n\ndata\n\nid: 8\ndata: {}\n\ndata: half");
      default: return visit.Answer("401 Unauthorized", "go away");
    }
  });
  auto stream = New<EventStream>(server.Url());
  std::vector<std::string> events;
  int32_t refusal = 0;
  stream->OnEvent().Subscribe(
      stream.get(), [&](ServerEvent event) { events.push_back(event.Name + "|" + event.Data + "|" + event.Id); });
  stream->OnEnd().Subscribe(stream.get(), [&](Ref<HttpResponse> answer) { refusal = answer->Status; });

  // The server asked for 5000 milliseconds before a new try. At half a second per frame that is
  // about ten frames, so the test needn't wait in real time.
  ASSERT_TRUE(StepUntil([&] { return refusal != 0; }, 0.5));
  EXPECT_THAT(events, ElementsAre("put| a\nb|7", "message||7", "message|{}|8"));
  EXPECT_EQ(refusal, 401);
  EXPECT_THAT(server.Requests().at(0), Not(HasSubstr("Last-Event-ID")));
  // The last request names the newest id, while the very first had none to name.
  EXPECT_THAT(server.Requests().at(3), HasSubstr("Last-Event-ID: 8\r\n"));
  EXPECT_EQ(server.Requests().size(), 4u);
}

TEST_F(NetworkTest, WhoeverHearsATransferMayEndOthersAndItself) {
  LocalServer server([](const Visit& visit) {
    // Both events come in one piece, so the second is already there while the first is being
    // handled.
    visit.Send("HTTP/1.1 200 OK\r\n\r\ndata: 1\n\ndata: 2\n\n");
    visit.Hang();
  });
  int heard = 0;
  auto first = New<EventStream>(server.Url()), second = New<EventStream>(server.Url());
  // The loop's own copies end with it, which leaves first and second as the test's holders of the
  // streams.
  for (auto stream : {first, second}) {
    stream->OnEvent().Subscribe(stream.get(), [&](ServerEvent) {
      ++heard;
      // Lets go of both streams while one of them is calling this function. Neither its second
      // event nor the other stream's may follow.
      first = second = nullptr;
    });
  }
  ASSERT_TRUE(StepUntil([&] { return !first; }));
  // More frames give a late event the chance to arrive and spoil the count.
  for (int i = 0; i < 20; ++i) loop.Step(0.1);
  EXPECT_EQ(heard, 1);
}
