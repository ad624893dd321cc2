#include "engine/core/Task.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/Routine.h"
#include "engine/core/Waits.h"

namespace {
struct Frames {
  FrameLoop loop;
  std::vector<std::string> errors;
  LogListener listener{[this](LogLevel level, std::string_view text) {
    if (level == LogLevel::Error) errors.emplace_back(text);
  }};
  void Run(int count, double seconds = 0.1) {
    while (count--) loop.Step(seconds);
  }
};

struct Shop : Object {
  static inline int alive = 0;
  int32_t Coins = 100;
  Shop() { ++alive; }
  ~Shop() override { --alive; }

  Task<bool> PayAsync(int32_t price) {
    co_await NextFrame();
    if (Coins < price) co_return false;
    Coins -= price;
    co_return true;
  }
  Task<> WaitForever() {
    co_await _never;
    ADD_FAILURE();
  }

private:
  Completion<> _never;
};
}  // namespace

TEST(Task, AForgottenOperationKeepsItsObjectAliveUntilItEnds) {
  Frames frames;
  New<Shop>()->PayAsync(10).Forget();
  EXPECT_EQ(Shop::alive, 1);
  frames.Run(1);
  EXPECT_EQ(Shop::alive, 0);
}

TEST(Task, GoesOnInTheSameCallWhereNothingIsToWaitFor) {
  Frames frames;
  int steps = 0;
  Completion<int32_t> source;
  auto add = Kept([&]() -> Task<> { steps += co_await source; });
  ::Run(add).Forget();
  source.Set(5);
  source.Set(7);  // the first completion wins
  EXPECT_EQ(steps, 5);
  ::Run(add).Forget();
  EXPECT_EQ(steps, 10);
}

TEST(Task, ErrorsReachWhoeverAwaitsAndAreOtherwiseReportedOnce) {
  Frames frames;
  auto fail = []() -> Task<> {
    co_await NextFrame();
    throw std::runtime_error("no coins");
  };
  std::string caught;
  ::Run([&]() -> Task<> {
    try {
      co_await fail();
    } catch (const std::exception& e) {
      caught = e.what();
    }
  }).Forget();
  frames.Run(1);
  EXPECT_EQ(caught, "no coins");
  EXPECT_TRUE(frames.errors.empty());

  fail().Forget();
  frames.Run(3);
  EXPECT_EQ(frames.errors, std::vector<std::string>{"unhandled: no coins"});
}

TEST(Task, EndingTheLoopEndsOperationsThatWaitForThemselves) {
  {
    Frames frames;
    New<Shop>()->WaitForever().Forget();  // it holds the object that holds what it waits for
    frames.Run(2);
    EXPECT_EQ(Shop::alive, 1);
  }
  EXPECT_EQ(Shop::alive, 0);
}

TEST(Task, AWaitThatCanNeverEndIsCancelled) {
  Frames frames;
  std::string end;
  auto wait = Kept([&](Task<> task) -> Task<> {
    try {
      co_await task;
    } catch (const Cancelled&) {
      end = "cancelled";
    }
  });
  auto source = std::make_unique<Completion<>>();
  wait(source->Wait()).Forget();
  source.reset();
  EXPECT_EQ(end, "");  // not from inside the destructor
  frames.Run(1);
  EXPECT_EQ(end, "cancelled");
}

TEST(Task, WhenAnyNamesTheFirstInTheListAndWhenAllWaitsForTheLast) {
  Frames frames;
  Completion<> done;
  done.Set();
  std::vector<int32_t> order;
  ::Run([&]() -> Task<> {
    order.push_back(co_await WhenAny(Delay(9), done.Wait(), done.Wait()));
    order.push_back(co_await WhenAny(Delay(0.35f), Delay(0.15f)));
    co_await WhenAll(Delay(0.1f), Delay(0.3f));
    order.push_back(int32_t(Time::Frame()));
  }).Forget();
  frames.Run(10);
  EXPECT_EQ(order, (std::vector<int32_t>{1, 1, 5}));
}

TEST(Waits, RunOnTheClockTheyName) {
  Frames frames;
  std::string log;
  ::Run([&]() -> Task<> { co_await Delay(0.2f), log += "game "; }).Forget();
  ::Run([&]() -> Task<> { co_await Delay(0.2f, Clock::Real), log += "real "; }).Forget();
  auto owner = New<Shop>();
  Interval(0.3f).Subscribe(owner.get(), [&](int64_t) { log += "game-tick "; });
  Interval(0.3f, Clock::Real).Subscribe(owner.get(), [&](int64_t) { log += "real-tick "; });
  Time::SetScale(0);
  frames.Run(5);
  EXPECT_EQ(log, "real real-tick ");
  owner = nullptr;
  log = "real ";
  Time::SetScale(0.5f);
  frames.Run(3);
  EXPECT_EQ(log, "real ");
  frames.Run(2);
  EXPECT_EQ(log, "real game ");
}

TEST(Waits, IntervalsTickOnceAFrameAndSurviveErrors) {
  Frames frames;
  auto owner = New<Shop>();
  std::vector<int64_t> ticks;
  Link fast = Interval(0.01f).Subscribe(owner.get(), [&](int64_t tick) {
    ticks.push_back(tick);
    if (tick == 1) throw std::runtime_error("tick");
    if (tick == 3) fast.Dispose();
  });
  int seconds = 0, timers = 0;
  Interval(1).Subscribe(owner.get(), [&](int64_t) { ++seconds; });
  Timer(0.5f).Subscribe(owner.get(), [&] { ++timers; });
  frames.Run(25);
  EXPECT_EQ(ticks, (std::vector<int64_t>{0, 1, 2, 3}));
  EXPECT_EQ(seconds, 2);
  EXPECT_EQ(timers, 1);
  owner = nullptr;
  frames.Run(25);
  EXPECT_EQ(seconds, 2);
  EXPECT_EQ(frames.errors.size(), 1u);
}

TEST(Waits, AConditionIsLeftAloneOnceNobodyWaitsForIt) {
  Frames frames;
  int looks = 0;
  auto never = [&] { return ++looks < 0; };
  auto race = WhenAny(Until(never), Delay(0.25f));
  Routines routines;
  routines.Start([](auto condition) -> Routine { co_await Until(condition); }(never));
  frames.Run(3);
  EXPECT_TRUE(race.IsDone());
  EXPECT_EQ(looks, 6);
  routines.StopAll();
  frames.Run(3);
  EXPECT_EQ(looks, 6);

  auto broken = Until([]() -> bool { throw Cancelled(); });
  auto held = Until([&] { return ++looks == 8; });
  frames.Run(2);
  EXPECT_TRUE(broken.HasFailed());
  EXPECT_TRUE(held.IsDone());
}

TEST(Task, WhatFailsAfterItLostARaceIsStillReported) {
  Frames frames;
  auto fail = []() -> Task<> {
    co_await Delay(0.3f);
    throw std::runtime_error("late");
  };
  auto race = WhenAny(fail(), NextFrame());
  frames.Run(5);
  EXPECT_FALSE(race.HasFailed());
  EXPECT_EQ(frames.errors, std::vector<std::string>{"unhandled: late"});
}

TEST(Waits, AnIntervalDoesNotMakeUpForWhatItMissed) {
  Frames frames;
  auto owner = New<Shop>();
  int fast = 0, slow = 0;
  Interval(0.01f).Subscribe(owner.get(), [&](int64_t) { ++fast; });
  Interval(1, Clock::Real).Subscribe(owner.get(), [&](int64_t) { ++slow; });
  frames.Run(1, 60);  // back from the background
  Time::SetScale(0);
  frames.Run(9);
  EXPECT_EQ(std::pair(fast, slow), std::pair(1, 1));
  frames.Run(1);
  EXPECT_EQ(slow, 2);
}

TEST(Waits, AHandlerThatFailsInEachFrameIsReportedOnceForEachError) {
  Frames frames;
  int others = 0;
  Subscription broken = EveryFrame().Subscribe([] { throw std::runtime_error(Time::Frame() < 5 ? "hero" : "pet"); });
  Subscription other = EveryFrame().Subscribe([&] { ++others; });
  frames.Run(9);
  EXPECT_EQ(others, 9);
  EXPECT_EQ(frames.errors, (std::vector<std::string>{"unhandled: hero", "unhandled: pet"}));
}
