/*
 * Checks that a tab bar keeps one tab and its page open together, and when it tells so. `state`
 * writes tabs, pages and the indices told since its last call as one string: "-x--x-1" is the
 * second tab, the second page and one message. A tap on the open tab stays silent, while Select
 * and Click from code tell again.
 */
#include "engine/ui/lists/TabBar.h"

#include "engine/ui/ListFixture.h"
#include "engine/ui/widgets/Text.h"

TEST_F(ListTest, TabBarOpensOneTabWithItsPage) {
  auto window = Show("prefabs/samples/SampleLists", *canvas);
  auto bar = window->Find("tabs")->Get<TabBar>();
  std::string told;
  bar->OnSelect().Subscribe(bar.get(), [&](int32_t index) { told += std::to_string(index); });
  auto state = [&] {
    std::string open;
    for (auto& tab : bar->Tabs()) open += tab->IsOn() ? 'x' : '-';
    for (auto page : {"heroes", "gear", "story"}) open += window->Find(page)->IsSelfActive() ? 'x' : '-';
    return open + std::exchange(told, {});
  };
  Frames(1);
  auto tap = [&](int index) {
    auto corners = Box::Of(bar->Tabs()[index]->GetNode())->Corners();
    Pointer::Tap(Vec2(corners[0] + corners[2]) * 0.5f);
  };

  EXPECT_EQ(state(), "x--x--");
  tap(1);
  EXPECT_EQ(state(), "-x--x-1");
  tap(1);
  EXPECT_EQ(state(), "-x--x-");
  bar->Select(1);
  EXPECT_EQ(state(), "-x--x-1");
  bar->Tabs()[1]->Click();  // code does what a touch would
  EXPECT_EQ(state(), "-x--x-1");
  // The second argument keeps the selection quiet, so no index follows in the string.
  bar->Select(2, false);
  EXPECT_EQ(state(), "--x--x");
  EXPECT_EQ(bar->Current(), 2);

  bar->SetCaptions({"x1", "x10"});
  int texts = 0;
  for (auto& text : bar->Tabs()[1]->GetNode().GetAllBelow<Text>(true)) texts += text->GetText() == "x10";
  // The tab carries its caption in two texts, and both must change.
  EXPECT_EQ(texts, 2);
  bar->SetTabWidth(240);
  Frames(1);
  EXPECT_EQ(Box::Of(bar->Tabs()[2]->GetNode())->Size().x, 240);
}
