#include "engine/core/Routine.h"

#include <gtest/gtest.h>

#include "engine/core/Tween.h"
#include "engine/core/Waits.h"

namespace {
struct Lamp : Object {
  Routines All;
  std::string Log;
  struct CleanUp {
    std::string& log;
    ~CleanUp() { log += "off "; }
  };

  Routine Blink() {
    CleanUp cleanUp{Log};
    for (;;) {
      Log += "blink ";
      co_await NextFrame();
    }
  }
  Routine Once() {
    Log += "once ";
    co_return;
  }
  Routine StopItself() {
    co_await NextFrame();
    All.StopAll();
    Log += "still ";
    co_await NextFrame();
    Log += "never ";
  }
  Routine Fail() {
    co_await Tween(this, 0.1f, nullptr);
    throw std::runtime_error("burnt ");
  }
  Routine Show(bool stopsItself) {
    CleanUp cleanUp{Log};
    co_await Once();
    try {
      co_await Fail();
    } catch (const std::runtime_error& error) {
      Log += error.what();
    }
    co_await (stopsItself ? StopItself() : Blink());
    Log += "never ";
  }
};
}  // namespace

TEST(Routine, RunsToItsFirstWaitInsideTheStartAndCleansUpWhenStopped) {
  FrameLoop loop;
  auto lamp = New<Lamp>();
  EXPECT_TRUE(lamp->All.Start(lamp->Blink()));
  EXPECT_FALSE(lamp->All.Start(lamp->Once()));  // has ended already
  loop.Step(0.1);
  EXPECT_EQ(lamp->Log, "blink once blink ");
  lamp->All.StopAll();
  loop.Step(0.1);
  EXPECT_EQ(lamp->Log, "blink once blink off ");
}

TEST(Routine, MayStopAllFromInsideAndEndsAtItsNextWait) {
  FrameLoop loop;
  auto lamp = New<Lamp>();
  lamp->All.Start(lamp->StopItself());
  for (int i = 0; i < 4; ++i) loop.Step(0.1);
  EXPECT_EQ(lamp->Log, "still ");
}

TEST(Routine, AnotherThatItAwaitsIsAPartOfIt) {
  FrameLoop loop;
  for (auto [stopsItself, log] :
       {std::pair{false, "once burnt blink blink off off "}, std::pair{true, "once burnt off still "}}) {
    auto lamp = New<Lamp>();
    lamp->All.Start(lamp->Show(stopsItself));
    for (int i = 0; i < 2; ++i) loop.Step(0.1);
    lamp->All.StopAll();
    for (int i = 0; i < 2; ++i) loop.Step(0.1);
    EXPECT_EQ(lamp->Log, log);
  }
}
