#include "engine/core/Tween.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/core/Waits.h"

namespace {
struct Box : Object {
  float X = 0;
};
struct TweenTest : testing::Test {
  FrameLoop loop;
  Ref<Box> box = New<Box>();
  std::string log;

  Tween Move(float to, float seconds) {
    return Tween::To(box.get(), [this] { return box->X; }, to, seconds, [this](float x) { box->X = x; });
  }
  void Frames(int count) {
    while (count--) loop.Step(0.1);
  }
};
}  // namespace

TEST_F(TweenTest, EndsOnTheExactValueAfterItsTimeAndNeverInTheSameFrame) {
  Move(0.7f, 0.3f).OnEnd([this] { log += "end"; });
  Move(5, 0).On(Clock::Real);
  EXPECT_EQ(box->X, 0);
  Frames(1);
  EXPECT_EQ(box->X, 5);  // started last, so it wins
  Frames(1);
  EXPECT_NE(box->X, 5);
  EXPECT_EQ(log, "");
  Frames(2);
  EXPECT_EQ(box->X, 0.7f);
  EXPECT_EQ(log, "end");
}

TEST_F(TweenTest, KilledOrWithoutItsTargetItStopsAndCancelsTheWait) {
  auto wait = Kept([this](Tween tween, std::string name) -> Task<> {
    try {
      co_await tween;
      log += name + " ended ";
    } catch (const Cancelled&) {
      log += name + " cancelled ";
    }
  });
  Tween killed = Move(1, 9).Ease(Easing::Linear);
  wait(killed, "killed").Forget();
  auto other = New<Box>();
  wait(Tween(other.get(), 9, [](float) {}), "orphan").Forget();
  wait(Move(0, 0.1f), "done").Forget();
  Frames(2);
  Tween::KillAll(box.get());
  other = nullptr;
  Frames(3);
  EXPECT_EQ(log, "done ended killed cancelled orphan cancelled ");
}

TEST_F(TweenTest, MayBeKilledByWhatItCalls) {
  std::string word = "a text too long to stand inside the string";
  Tween(box.get(), 1, [this, word](float) {
    Tween::KillAll(box.get());
    log += word;
  });
  Frames(2);
  EXPECT_EQ(std::exchange(log, ""), word);

  Sequence sequence(box.get());
  sequence.Append(Move(1, 0.1f).OnEnd([this, word, sequence] {
    sequence.Kill();
    log += word;
  }));
  sequence.Append(Move(2, 0.1f));
  Frames(3);
  EXPECT_EQ(log, word);
  EXPECT_EQ(box->X, 1);
}

TEST_F(TweenTest, LoopsBackAndForth) {
  Move(1, 0.2f).Ease(Easing::Linear).Loop(-1, true);
  std::vector<int> seen;
  for (int i = 0; i < 6; ++i) {
    Frames(1);
    seen.push_back(int(std::lround(box->X * 10)));
  }
  EXPECT_EQ(seen, (std::vector<int>{5, 10, 5, 0, 5, 10}));
}

TEST_F(TweenTest, ASequenceRunsItsPartsOnOneTimeline) {
  Sequence sequence(box.get());
  sequence.Append(Move(1, 0.2f).OnEnd([this] { log += "first "; })).Insert(0.3f, Move(3, 0.2f));
  sequence.OnEnd([this] { log += "all"; });
  Frames(3);
  EXPECT_EQ(box->X, 1);
  EXPECT_EQ(log, "first ");
  Frames(3);
  EXPECT_EQ(box->X, 3);
  EXPECT_EQ(log, "first all");
}

TEST_F(TweenTest, ASequenceRepeatsAllItsPartsAlsoBackwards) {
  auto start = [this](int32_t times, bool pingPong) {
    box->X = 0;
    Sequence sequence(box.get());
    sequence.Append(Move(1, 0.2f).OnEnd([this] { log += "first "; })).Append(Move(3, 0.2f));
    sequence.OnEnd([this] { log += "all "; }).Loop(times, pingPong);
    return sequence;
  };
  start(2, false);
  Frames(4);
  EXPECT_EQ(box->X, 3);
  Frames(1);
  EXPECT_GT(box->X, 0);
  EXPECT_LT(box->X, 1);
  Frames(3);
  EXPECT_EQ(box->X, 3);
  EXPECT_EQ(std::exchange(log, ""), "first first all ");

  Tween swing = start(-1, true);
  for (float end : {3, 0, 3, 0}) {
    Frames(4);
    EXPECT_NEAR(box->X, end, 1e-5f);
  }
  loop.Step(0.3);  // a slow frame passes the first part at one go
  EXPECT_GT(box->X, 1);
  swing.Kill();
}
