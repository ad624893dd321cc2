#include <gtest/gtest.h>

#include "engine/core/Handle.h"
#include "engine/core/List.h"
#include "engine/core/Map.h"

namespace {
struct Visitor {
  virtual ~Visitor() = default;
};
struct Guest : Object, Visitor {
  int32_t Age = 3;
  List<int32_t> Gifts;
  using Object::MarkDestroyed;
};
}  // namespace

TEST(Object, HandlesReadNullOnceTheObjectIsDestroyed) {
  auto guest = New<Guest>();
  Handle<Guest> handle = guest;
  Handle<Visitor> visitor = guest;
  EXPECT_EQ(handle->Age, 3);
  EXPECT_TRUE(visitor);

  guest->MarkDestroyed();  // others still hold it
  EXPECT_FALSE(handle);
  EXPECT_FALSE(visitor);
  EXPECT_THROW((void)handle->Age, Destroyed);
  EXPECT_THROW((void)Handle<Guest>()->Age, NullReference);
  EXPECT_THROW((void)Ref<Guest>()->Age, NullReference);
  EXPECT_EQ(guest->Age, 3);
}

TEST(List, CopiesOfARecordShareItUntilItIsCopied) {
  auto guest = New<Guest>();
  auto copy = New<Guest>(*guest);
  copy->Gifts.Add(7);
  EXPECT_EQ(guest->Gifts.Count(), 1);
  copy->Gifts = copy->Gifts.Copy();
  copy->Gifts.Add(8);
  EXPECT_EQ(guest->Gifts.Count(), 1);
  EXPECT_THROW((void)guest->Gifts[1], std::out_of_range);
  EXPECT_FALSE(List<int32_t>(nullptr));
  EXPECT_THROW((void)List<int32_t>(nullptr).size(), NullReference);
}

TEST(List, MayChangeWhileALoopRunsOverIt) {
  List<int32_t> list{1, 2, 3};
  std::vector<int32_t> seen;
  for (int32_t item : list) {
    seen.push_back(item);
    if (item == 1) list.Add(4);
    if (item == 3) list = {9, 9, 9, 9, 9};  // the loop stays with the old one
  }
  EXPECT_EQ(seen, (std::vector<int32_t>{1, 2, 3}));
}

TEST(Map, KeepsTheOrderOfItsKeysThroughRemovals) {
  Map<int32_t, int32_t> map;
  for (int32_t i = 0; i < 100; ++i) map.Set(i, i * i);
  for (auto& [key, value] : map) {
    if (key < 1000 && key % 3) map.Remove(key);
    if (key < 10) map.Add(1000 + key, 0);
  }
  map.Add(7, 70);  // removed before: comes last now
  std::vector<int32_t> keys;
  for (auto& [key, value] : map) keys.push_back(key);
  EXPECT_EQ(keys.size(), 45u);
  EXPECT_EQ(keys[1], 3);
  EXPECT_EQ(keys[34], 1000);
  EXPECT_EQ(keys.back(), 7);
  EXPECT_EQ(map[99], 99 * 99);
  EXPECT_THROW((void)map[98], std::out_of_range);
}

TEST(Map, FindsAHandleAlsoAfterItsObjectHasGone) {
  auto ann = New<Guest>(), bob = New<Guest>();
  Handle<Guest> first = ann, second = bob;
  Map<Handle<Guest>, int32_t> rooms{{first, 1}, {second, 2}};
  ann = bob = nullptr;
  EXPECT_FALSE(rooms.Contains(nullptr));
  EXPECT_TRUE(rooms.Remove(second));
  EXPECT_EQ(rooms.Get(first), 1);
}

TEST(List, SortsEqualKeysInTheOrderTheyHad) {
  List<int32_t> list, wanted;
  for (int32_t i = 0; i < 100; ++i) list.Add(i);
  for (int32_t rest : {0, 1, 2}) wanted.AddRange(list.Where([=](int32_t item) { return item % 3 == rest; }));
  auto other = list.Copy();
  list.SortBy([](int32_t item) { return item % 3; });
  other.Sort([](int32_t a, int32_t b) { return a % 3 < b % 3; });
  EXPECT_EQ(list.Items(), wanted.Items());
  EXPECT_EQ(other.Items(), wanted.Items());
}
