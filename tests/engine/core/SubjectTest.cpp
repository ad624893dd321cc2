#include "engine/core/Subject.h"

#include <gtest/gtest.h>

#include "engine/core/Waits.h"

TEST(Subject, HandlersMayComeAndGoDuringAnEvent) {
  Subject<int32_t> subject;
  std::string log;
  auto owner = New<Object>(), other = New<Object>();
  Link self, later;
  self = subject.Subscribe(owner.get(), [&](int32_t) {
    self.Dispose();   // runs to its end all the same
    later.Dispose();  // is not called any more
    subject.Subscribe(owner.get(), [&](int32_t v) { log += "new" + std::to_string(v) + " "; });
    log += "self ";
  });
  later = subject.Subscribe(owner.get(), [&](int32_t) { log += "later "; });
  subject.Subscribe(other.get(), [&](int32_t v) { log += "other" + std::to_string(v) + " "; });

  subject.Send(1);
  EXPECT_EQ(log, "self other1 ");
  other = nullptr;
  subject.Send(2);
  EXPECT_EQ(log, "self other1 new2 ");
}

TEST(Subject, MayBeDestroyedByItsOwnHandler) {
  auto subject = std::make_unique<Subject<>>();
  auto owner = New<Object>();
  subject->Subscribe(owner.get(), [&, text = std::string("a text too long to stand inside the string")] {
    subject.reset();
    EXPECT_EQ(text.size(), 42u);
  });
  subject->Send();
  EXPECT_FALSE(subject);
}

TEST(Subject, AHandlerThatIsACoroutineOutlivesItsSubscription) {
  FrameLoop loop;
  Subject<std::string> subject;
  auto owner = New<Object>();
  std::string log;
  Link link = subject.Subscribe(owner.get(), [&log, word = std::string("captured")](std::string name) -> Task<> {
    co_await NextFrame();
    log = word + " " + name;
  });
  subject.Send("event");
  link.Dispose();
  loop.Step(0.1);
  EXPECT_EQ(log, "captured event");
}

/// As a window does that closes while the line is slow.
TEST(Subject, AHandlerThatIsACoroutineKeepsItsOwnerAliveUntilItEnds) {
  struct Window : Object {
    std::string shown;
    void Wire(const Observable<>& taps, Completion<std::string> line) {
      taps.Subscribe(this, [this, line]() -> Task<> { shown = co_await line; });
    }
  };
  FrameLoop loop;
  Subject<> taps;
  Completion<std::string> line;
  auto window = New<Window>();
  const Handle<Window> watch = window;
  window->Wire(taps, line);
  taps.Send();
  window = nullptr;
  EXPECT_TRUE(watch);
  line.Set("a text too long to stand inside the string");
  EXPECT_FALSE(watch);
}

TEST(Subject, TheNextEventCanBeAwaitedAndIsCancelledWithItsStream) {
  FrameLoop loop;
  Subject<int32_t> subject;
  int32_t sum = 0;
  bool cancelled = false;
  ::Run([&]() -> Task<> {
    sum += co_await subject.First();
    sum += co_await subject.First();
    try {
      co_await subject.First();
    } catch (const Cancelled&) {
      cancelled = true;
    }
  }).Forget();
  subject.Send(2);
  subject.Send(3);
  subject.Close();
  loop.Step(0.1);
  EXPECT_EQ(sum, 5);
  EXPECT_TRUE(cancelled);
}

TEST(Reactive, TellsItsValueAtOnceAndThenEachChange) {
  Reactive<int32_t> value{1};
  auto owner = New<Object>();
  std::vector<int32_t> seen;
  value.Subscribe(owner.get(), [&](int32_t v) { seen.push_back(v); });
  value.Set(1);
  value.Set(2);
  EXPECT_EQ(seen, (std::vector<int32_t>{1, 2}));
}

TEST(Reactive, KeepsAHandlerThatIsACoroutineAliveFromItsFirstValueOn) {
  FrameLoop loop;
  Reactive<int32_t> value{1};
  auto owner = New<Object>();
  std::string log;
  value.Subscribe(owner.get(), [&log, word = std::string("a text too long to stand inside")](int32_t v) -> Task<> {
    co_await NextFrame();
    log += word + std::to_string(v);
  });
  loop.Step(0.1);
  EXPECT_EQ(log, "a text too long to stand inside1");
}
