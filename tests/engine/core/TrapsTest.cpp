#include <gmock/gmock.h>

#include "engine/core/Cancellation.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"
#include "engine/core/TypeRegistry.h"
#include "engine/core/Waits.h"

using testing::ElementsAre;

TEST(ChangingInALoop, AListMeetsEachItemOnceAndKeepsItInPlace) {
  List<std::string> list{"a long text that lies on the heap", "b", "c"};
  std::vector<std::string> met;
  for (auto& item : list) {
    for (int i = 0; i < 50; ++i) list.Add("new");
    list.Remove(item);
    for (auto& inner : list) list.Remove(inner == "new" ? inner : "");
    met.push_back(item);
  }
  EXPECT_THAT(met, ElementsAre("a long text that lies on the heap", "b", "c"));
  EXPECT_TRUE(list.empty());
}

TEST(ChangingInALoop, AMapPassesOverWhatHasGoneAndTakesWhatIsWritten) {
  Map<int, std::string> map{{1, "a long text that lies on the heap"}, {2, "b"}, {3, "c"}};
  std::vector<std::string> met;
  for (auto& [key, value] : map) {
    if (key == 3) value = "written";
    for (int i = 0; i < 50; ++i) map.Set(key * 100 + i, "new");
    map.Remove(1);
    map.Remove(2);
    met.push_back(value);
  }
  EXPECT_THAT(met, ElementsAre("a long text that lies on the heap", "written"));
  EXPECT_EQ(map[3], "written");
  EXPECT_EQ(map.Count(), 101);
}

TEST(SharedObjects, ADestructorMayReferToItsOwnObject) {
  struct Leaver : Object {
    explicit Leaver(int& ends) : Ends(ends) {}
    ~Leaver() override { ++Ref(this)->Ends; }
    int& Ends;
  };
  int ends = 0;
  New<Leaver>(ends);
  EXPECT_EQ(ends, 1);
}

TEST(SharedObjects, TwoTypesCannotShareAName) {
  struct First {
    struct Context : Object {};
  };
  struct Second {
    struct Context : Object {};
  };
  TypeRegistry types;
  types.Add<First::Context, First::Context>();
  EXPECT_THROW(types.Add<Second::Context>(), std::logic_error);
}

TEST(Streams, ANewValueDropsTheListeners) {
  Subject<> subject;
  int heard = 0;
  Subscription listening = subject.Subscribe([&] { ++heard; });
  subject = Subject<>();
  subject.Send();
  EXPECT_EQ(heard, 0);
}

TEST(Streams, WhereLetsOnlyFittingEventsThrough) {
  Subject<int> numbers;
  auto isEven = [](int number) { return number % 2 == 0; };
  std::vector<int> all, first;
  Subscription listening = numbers.Where(isEven).Subscribe([&](int number) { all.push_back(number); });
  ::Run([&]() -> Task<> { first.push_back(co_await numbers.Where(isEven).First()); }).Forget();
  for (int number : {1, 2, 3, 4}) numbers.Send(number);
  EXPECT_THAT(all, ElementsAre(2, 4));
  EXPECT_THAT(first, ElementsAre(2));
}

TEST(Cancellation, EndsTheWaitsOfItsTokenAndNoLaterOnes) {
  FrameLoop loop;
  CancellationSource source;
  std::string ended;
  auto wait = [&](char name) {
    return ::Run([&ended, name, token = source.Renew()]() -> Task<> {
      co_await token.Or(DelayMs(500));
      ended += name;
    });
  };
  Task<> old = wait('a'), young = wait('b');
  EXPECT_TRUE(old.HasFailed());
  for (int frame = 0; frame < 6; ++frame) loop.Step(0.1);
  EXPECT_EQ(ended, "b");
}

TEST(Numbers, AFloatBeyondAnIntegerSaturates) {
  volatile float huge = 1e20f, none = NAN;
  EXPECT_EQ(int32_t(huge), INT32_MAX);
  EXPECT_EQ(int32_t(none), 0);
}

static_assert(!detail::OwnsItsParameters<const std::string&> && !detail::OwnsItsParameters<Object&, std::string_view> &&
              detail::OwnsItsParameters<Object&, std::string>);
