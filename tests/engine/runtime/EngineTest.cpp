#include "engine/runtime/Engine.h"

#include <gtest/gtest.h>

#include "engine/ui/Canvas.h"

TEST(Engine, AnotherScreenSizeReachesAllAtOnce) {
  Options options;
  options.Headless = true;
  Engine engine(options);
  auto canvas = Node::Create("Canvas")->Add<Canvas>();
  Engine::SetScreenSize({540, 1200});
  EXPECT_EQ(canvas->GetBox().Size(), Vec2(1080, 2400));
  EXPECT_EQ(RenderWorld::ScreenSize(), Int2(540, 1200));
}
