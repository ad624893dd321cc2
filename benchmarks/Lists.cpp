/*
 * Measures how long a window with a very long list takes to appear. The scene, the interface and
 * the registered types are made once; each round then copies the prefab, fills the list and steps
 * one frame.
 */
#include <cstdio>

#include "Timing.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Interface.h"
#include "engine/ui/lists/RecyclingList.h"
#include "engine/ui/widgets/Text.h"
#include "framework/Framework.h"
#include "framework/ui/TabButtonController.h"

/// A window with a list of 10,000 rows, from its prefab to the end of its first frame, without drawing.
void BenchList() {
  FrameLoop loop;
  Scenes scenes(loop);
  Interface interface(loop);
  Interface::RegisterTypes();
  Framework::RegisterTypes();
  Scenes::SetActive(Scenes::Create("Bench"));
  auto canvas = Node::Create("Canvas");
  canvas->Add<Canvas>();

  Timings times;
  for (int round = 0; round < 21; ++round) {
    Handle<Node> window;
    times.Time([&] {
      window = Prefab::Load("Prefab/Gallery/SampleLists")->CopyTo(*canvas);
      window->Find("tabs")->Get<TabButtonController>()->Toggle(0);
      auto list = window->Find("heroes")->Get<RecyclingList>();
      // Fills whichever row stands for an index: row 15 reads "Hero 15" and "Level 5", since 105 %
      // 100 is 5.
      list->SetCells([](int32_t index, Node& row) {
        row.Find("name")->Get<Text>()->SetText("Hero " + std::to_string(index));
        row.Find("note")->Get<Text>()->SetText("Level " + std::to_string(index * 7 % 100));
      });
      list->Fill(10000);
      loop.Step(0.016);
    });
    // Removed outside the time, so that windows don't pile up.
    window->Destroy();
  }
  std::printf("ms: %.2f, the very first time, with prefabs and fonts: %.2f\n", times.Median(), times.First());
}
