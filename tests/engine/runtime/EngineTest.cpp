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
    Engine engine(Options{.Headless = true});
    auto node = Node::Create("Watcher");
    node->Add<Watcher>();
    node->KeepAcrossScenes();
    for (bool paused : {false, true, true, false, false}) Scenes::Pause(paused);
    EXPECT_TRUE(engine.Run());
  }
  EXPECT_EQ(story, "pause resume pause quit destroy") << "the end counts as a pause";
}
