/*
 * Runs whole engines, headless or on SDL's offscreen driver, and judges them from outside: by the
 * order of the hooks that components hear, by the wall-clock time that Run takes and by the frame
 * lengths that Time reports. Where a test calls Run, a component local to it drives the loop,
 * ending it through Engine::Quit or exposing it to a window event or a signal. Local classes can't
 * capture, so they share their findings with the test body through static locals.
 */
#include "engine/runtime/Engine.h"

#include <SDL2/SDL_events.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <csignal>

#include "engine/net/HttpRequest.h"
#include "engine/net/LocalServer.h"
#include "engine/ui/Canvas.h"

TEST(Engine, AnotherScreenSizeReachesAllAtOnce) {
  Options options;
  options.Headless = true;
  Engine engine(options);
  auto canvas = Node::Create("Canvas")->Add<Canvas>();
  // No frame runs between this call and the checks, so the canvas that already exists has to
  // follow within the call: 540 x 1200 pixels give a box of 1080 x 2400, twice as much each way,
  // while RenderWorld counts in pixels.
  Engine::SetScreenSize({540, 1200});
  EXPECT_EQ(canvas->GetBox().Size(), Vec2(1080, 2400));
  EXPECT_EQ(RenderWorld::ScreenSize(), Int2(540, 1200));
}

TEST(Engine, ComponentsHearOfEachPauseOnceAndOfTheEndBeforeTheyGo) {
  static std::string story;
  struct Watcher : Component {
    void Update() override { Engine::Quit(); }
    void OnPause(bool paused) override { story += paused ? "pause " : "resume "; }
    void OnQuit() override { story += "quit "; }
    void OnDestroy() override { story += "destroy"; }
  };
  story.clear();
  {
    // The inner block destroys the engine before the story is read, so hooks called by its
    // teardown are in it too.
    Engine engine(Options{.Headless = true});
    auto node = Node::Create("Watcher");
    node->Add<Watcher>();
    node->KeepAcrossScenes();
    // Only changes are told: the first false finds nothing paused, the second true and the last
    // false repeat what already holds, which leaves one pause and one resume before Run.
    for (bool paused : {false, true, true, false, false}) Scenes::Pause(paused);
    EXPECT_TRUE(engine.Run());
  }
  EXPECT_EQ(story, "pause resume pause quit destroy") << "the end counts as a pause";
}

TEST(Engine, WhatItTellsAServerAtTheEndArrivesAndNothingElseKeepsItOpen) {
  static HttpRequest request;
  struct Teller : Component {
    void Update() override { Engine::Quit(); }
    // Quitting brings a pause, so this request sets out when the loop is already ending and no
    // later frame could wait for its answer.
    void OnPause(bool) override { request.SendAsync().Forget(); }
  };
  struct Case {
    const char* Method;
    bool IsServerDead;
    double Least, Most;  // seconds
  };
  // The limit is static and outlives this engine, so the usual value is put back at the end for
  // the tests that follow.
  const double usual = std::exchange(Engine::FarewellSeconds, 0.5);
  // A PUT to a live server is waited for: its answer takes 0.2 s, well within the limit of 0.5 s.
  // A PUT to a server that hangs uses up the whole limit and no more. A GET isn't waited for at
  // all, so Run is over within 0.15 s.
  for (auto& [method, isServerDead, least, most] :
       {Case{"PUT", false, 0.2, 0.45}, {"PUT", true, 0.5, 0.9}, {"GET", true, 0, 0.15}}) {
    SCOPED_TRACE(method);
    LocalServer server([=](const LocalServer::Visit& visit) {
      if (isServerDead) return visit.Hang();
      usleep(200'000);
      visit.Answer("200 OK", "");
    });
    request = {.Url = server.Url(), .Method = method};
    Engine engine(Options{.Headless = true, .Server = server.Url()});
    Node::Create("Teller")->Add<Teller>();
    const auto start = std::chrono::steady_clock::now();
    EXPECT_TRUE(engine.Run());
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    EXPECT_GE(seconds, least);
    EXPECT_LE(seconds, most);
  }
  Engine::FarewellSeconds = usual;
}

TEST(Engine, BehindAMinimizedWindowNothingMovesUntilItIsBack) {
  static std::vector<double> frames;  // their lengths, from the minimizing on
  static std::thread player;          // who brings the window back
  struct Watcher : Component {
    // Also called from the player thread, which SDL allows for SDL_PushEvent; the event is copied
    // into the queue, so a local one will do.
    static void Push(uint8_t what) {
      SDL_Event event{.window = {.type = SDL_WINDOWEVENT, .event = what}};
      SDL_PushEvent(&event);
    }
    void Update() override {
      if (Time::Delta(Clock::Real) > 0) frames.push_back(Time::Delta(Clock::Real));
      if (frames.size() == 1) Push(SDL_WINDOWEVENT_MINIMIZED);
      if (frames.size() == 3) Engine::Quit();
    }
    void OnPause(bool paused) override {
      // Quitting pauses once more. Assigning to a thread that is still joinable would terminate
      // the process, so only the first pause starts the player.
      if (!paused || player.joinable()) return;
      player = std::thread([] {
        usleep(400'000);
        Push(SDL_WINDOWEVENT_RESTORED);
      });
    }
  };
  // SDL reads both variables when it starts its subsystems, so they must be set before the engine
  // is made.
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Engine engine(Options{});
  Node::Create("Watcher")->Add<Watcher>();
  EXPECT_TRUE(engine.Run());
  // A static thread left joinable would terminate the process when it is destroyed at exit.
  player.join();
  ASSERT_EQ(frames.size(), 3u);
  // Real time goes on while the updates rest, so the first frame after the return holds the whole
  // sleep of 0.4 s.
  EXPECT_GE(frames[2], 0.4) << "the one after the return";
}

TEST(Engine, AClosedTerminalEndsItAsAClosedWindowDoes) {
  static std::string story;
  struct Watcher : Component {
    void Update() override {
      // Unhandled, this signal would kill the process; here it has to lead to the same pause and
      // quit as Engine::Quit.
      if (Time::Frame() == 2) std::raise(SIGHUP);
    }
    void OnPause(bool paused) override { story += paused ? "pause " : ""; }
    void OnQuit() override { story += "quit"; }
  };
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  setenv("SDL_AUDIODRIVER", "dummy", 1);
  Engine engine(Options{.Seconds = 5});
  Node::Create("Watcher")->Add<Watcher>();
  EXPECT_TRUE(engine.Run());
  EXPECT_EQ(story, "pause quit");
  EXPECT_TRUE(Engine::HasQuit());
}
