/*
 * Checks the order in which scenes are switched, what a failed switch leaves behind and how the
 * way back is kept. Small presenters write each step they are asked for into one shared string.
 * Wait() runs a switch to its end, takes that string and adds how it ended, so a single comparison
 * covers the whole order. The scenes are tiny prefabs written to a temporary package folder for
 * each test.
 */
#include "framework/scene/SceneManager.h"

#include "engine/core/Waits.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/SceneFixture.h"
#include "framework/DeviceFixture.h"
#include "framework/assets/ResourcesAssetLoader.h"
#include "framework/input/InputBlockController.h"
#include "framework/scene/DebugStarterBase.h"

namespace {
// Global because the presenters are made from prefabs and have no other way to reach the test; the
// constructor of the fixture empties it.
std::string steps;

/// Notes each step, and fails at one where it is told to.
template <char Name>
struct Presenter : SceneBase {
  // One for each name, and it outlives the presenters, so a test that sets it has to empty it
  // again.
  static inline const char* failAt = "";
  Task<> Step(std::string step) {
    // Noted before the wait and the failure, so a step that fails is in the string too: "1.init "
    // for the first presenter.
    steps += std::string(1, Name) + "." + step + " ";
    // Makes each step last into another frame. Switches that overlapped would then mix their
    // steps, and a block lifted too early would be seen.
    co_await NextFrame();
    EXPECT_TRUE(InputBlockController::IsBlocking()) << step;
    if (step == failAt) throw std::runtime_error("failed at " + step);
  }
  Task<> InitializeAsync() override { return Step("init"); }
  Task<> SceneOutStartAsync() override { return Step("out"); }
  Task<> OpenAsync() override { return Step("open"); }
  Task<> CloseAsync() override { return Step("close"); }
  Task<> FinishOpenAsync() override { return Step("finish"); }
  void OnDestroy() override { steps += std::string(1, Name) + ".gone "; }
};
struct ScOnePresenter : Presenter<'1'> {};
struct ScTwoPresenter : Presenter<'2'> {};
struct ScThreePresenter : Presenter<'3'> {};
struct ScTwoStarter : DebugStarterBase<ScTwoPresenter> {
  Task<> InitializeAsync(Handle<ScTwoPresenter>) override {
    steps += "starter ";
    co_return;
  }
};

struct SceneManagerTest : DeviceTest {
  FrameLoop loop;
  Scenes scenes{loop};
  std::string oldPackage = Files::PackageFolder();

  SceneManagerTest() {
    TypeRegistry::Shared().Add<ScOnePresenter, ScTwoPresenter, ScThreePresenter, ScTwoStarter>();
    Config::Instance();
    // Comes before the calls of Write(), which put their files into the current package folder.
    Files::SetPackageFolder(temporary / "package");
    Prefab::ClearCache();
    Write("Scene/ScOne", "<Node><Node id='a'><ScOnePresenter/></Node></Node>");
    Write("Scene/ScTwo", "<Node><Node><ScTwoPresenter/></Node></Node>");
    // Has no presenter of its own. It comes with the core prefab, which has to be placed under the
    // active node.
    Write("Scene/ScThree", "<Node><Node id='off' active='false'/><Node id='on' position='3 0 0'/></Node>");
    Write("Prefab/BattleSceneCore", "<Node position='1 1 1'><ScThreePresenter/></Node>");
    Write("Scene/Empty", "<Node><Node/></Node>");
    steps.clear();
    SceneManager::Reset();
    SceneManager::SetAssetLoader(New<ResourcesAssetLoader>());
  }
  ~SceneManagerTest() override {
    SceneManager::Reset();
    SceneManager::SetAssetLoader(nullptr);
    Files::SetPackageFolder(oldPackage);
    Prefab::ClearCache();
  }
  void Write(const std::string& path, const std::string& xml) {
    ASSERT_TRUE(Files::Write(Files::PackageFolder() + "/" + path + ".xml", xml));
  }

  /// What the operation did, step by step, and how it ended.
  std::string Wait(Task<> task) {
    // Also tells the loop below when to stop, since it is empty until the task has ended.
    std::string end;
    ::Run([&]() -> Task<> {
      try {
        co_await task;
        end = "done";
      } catch (const std::exception& error) {
        end = "error";
      }
    }).Forget();
    // Gives up after 100 steps; the result then has neither "done" nor "error" at its end and the
    // comparison fails.
    for (int i = 0; end.empty() && i < 100; ++i) loop.Step(0.1);
    EXPECT_FALSE(InputBlockController::IsBlocking());
    // Empties the string, so the next call starts with its own steps.
    return std::exchange(steps, "") + end;
  }
};
}  // namespace

TEST_F(SceneManagerTest, SwitchesStepByStepAndFindsTheWayBack) {
  int32_t visits = 0;
  EXPECT_EQ(Wait(SceneManager::LoadSceneAsync<ScOnePresenter>(Kept([&](auto presenter) -> Task<> {
              steps += "caller ";
              // Adds 1 only if the presenter isn't initialized yet when the caller gets it, so two
              // visits in the right order make 2.
              visits += presenter->IsInitialized() ? 100 : 1;
              co_return;
            }))),
            "1.init caller 1.open 1.finish done");
  EXPECT_FALSE(SceneManager::CanBack());
  // The first scene has none before it: going back fails and takes no step.
  EXPECT_EQ(Wait(SceneManager::BackAsync()), "error");

  // The old scene is closed only when the new one has opened, and the new one finishes after the
  // old has gone.
  EXPECT_EQ(Wait(SceneManager::LoadSceneAsync<ScTwoPresenter>()), "1.out 2.init 2.open 1.close 1.gone 2.finish done");
  EXPECT_EQ(Scenes::Active()->Name(), "ScTwo");
  EXPECT_EQ(Wait(SceneManager::LoadSceneAsync<ScThreePresenter>("ScThree")),
            "2.out 3.init 3.open 2.close 2.gone 3.finish done");
  Node& core = SceneManager::CurrentScene()->GetNode();
  EXPECT_EQ(core.Parent()->Name(), "on");
  // The prefab has its core at (1, 1, 1); under the scene's node it is moved to the origin.
  EXPECT_EQ(core.Position(), Vec3(0));

  EXPECT_EQ(Wait(SceneManager::BackToAsync<ScThreePresenter>()), "error") << "the present scene doesn't count";
  EXPECT_TRUE(SceneManager::CanBack()) << "the way back stays";
  // Skips the second scene. The caller's function from the first visit runs again, which shows
  // that it is kept with the way back.
  EXPECT_EQ(Wait(SceneManager::BackToAsync<ScOnePresenter>()),
            "3.out 1.init caller 1.open 3.close 3.gone 1.finish done");
  EXPECT_EQ(visits, 2);
  EXPECT_FALSE(SceneManager::CanBack());
  EXPECT_EQ(Scenes::All().size(), 1);
}

TEST_F(SceneManagerTest, SceneAfterSceneKeepsOnlyTheLatestOfEachKind) {
  Wait(SceneManager::LoadSceneAsync<ScOnePresenter>());
  // Weak, so they don't keep the parameters alive themselves and show which functions the manager
  // still holds.
  std::vector<std::weak_ptr<int>> handedOver;
  for (int i = 0; i < 3; ++i) {
    auto parameter = std::make_shared<int>(i);
    handedOver.emplace_back(parameter);
    Wait(SceneManager::LoadSceneAsync<ScTwoPresenter>(Kept([parameter](auto) -> Task<> {
      EXPECT_TRUE(parameter);
      co_return;
    })));
  }
  // Three visits to the same kind of scene leave one function, so repeated visits don't pile up.
  EXPECT_EQ(std::ranges::count_if(handedOver, [](auto& kept) { return !kept.expired(); }), 1);
  EXPECT_TRUE(Wait(SceneManager::BackAsync()).ends_with("1.finish done"));
}

TEST_F(SceneManagerTest, AFailedSwitchLeavesTheOldScene) {
  Wait(SceneManager::LoadSceneAsync<ScOnePresenter>());
  Wait(SceneManager::LoadSceneAsync<ScTwoPresenter>());
  // The old presenter is current, its scene is the only one and active, and the way back is still
  // there.
  auto isUnchanged = [&] {
    return SceneManager::CurrentScene() && SceneManager::CurrentScene() == Scenes::FindFirst<ScTwoPresenter>().get() &&
           Scenes::All().size() == 1 && Scenes::Active()->Name() == "ScTwo" && SceneManager::CanBack();
  };
  // Both steps come before the old scene is closed, so the new one can be dropped; this is tried
  // for a switch forward and for one back.
  for (auto step : {"init", "open"}) {
    Presenter<'1'>::failAt = step;
    EXPECT_TRUE(Wait(SceneManager::LoadSceneAsync<ScOnePresenter>()).ends_with("1.gone error")) << step;
    EXPECT_TRUE(isUnchanged());
    EXPECT_TRUE(Wait(SceneManager::BackAsync()).ends_with("1.gone error")) << step;
    EXPECT_TRUE(isUnchanged());
  }
  // Without such a scene no presenter is made, so only the old one has taken a step.
  EXPECT_EQ(Wait(SceneManager::LoadSceneAsync<ScOnePresenter>("Nowhere")), "2.out error");
  EXPECT_EQ(Wait(SceneManager::LoadSceneAsync<ScOnePresenter>("Scene/Empty")), "2.out 3.gone error")
      << "the core has a presenter of another kind";
  EXPECT_TRUE(isUnchanged());

  // What fails when the old scene has gone leaves the new one, with the way back to the old.
  Presenter<'1'>::failAt = "finish";
  EXPECT_TRUE(Wait(SceneManager::LoadSceneAsync<ScOnePresenter>()).ends_with("2.gone 1.finish error"));
  EXPECT_TRUE(Wait(SceneManager::BackAsync()).ends_with("1.gone 2.finish done"));
  Presenter<'1'>::failAt = "";
}

TEST_F(SceneManagerTest, SwitchesTakeTurns) {
  // Asked for before a single frame has passed. Each must wait until the one before has finished,
  // and the way back is that of the second switch, to the first scene.
  auto first = SceneManager::LoadSceneAsync<ScOnePresenter>(), second = SceneManager::LoadSceneAsync<ScTwoPresenter>(),
       third = SceneManager::BackAsync();
  std::string seen = Wait(WhenAll({first, second, third}));
  EXPECT_EQ(seen,
            "1.init 1.open 1.finish 1.out 2.init 2.open 1.close 1.gone 2.finish "
            "2.out 1.init 1.open 2.close 2.gone 1.finish done");
}

TEST_F(SceneManagerTest, ASceneCanBeStartedByItself) {
  Write("Scene/ScTwo", "<Node><Node><ScTwoStarter/></Node><Node><ScTwoPresenter/></Node></Node>");
  ::Run([]() -> Task<> { co_await Scenes::LoadAsync("ScTwo"); }).Forget();
  // The presenter expects a block at each step, and without a switch the test has to hold it. It
  // is made in time, as the first check comes a frame later.
  InputBlock block;
  for (int i = 0; i < 10; ++i) loop.Step(0.1);
  // Neither "out" nor "close", as there is no scene to leave; the starter has its turn between
  // init and open.
  EXPECT_EQ(steps, "2.init starter 2.open 2.finish ");
  EXPECT_TRUE(SceneManager::CurrentScene());
}

TEST_F(SceneManagerTest, AStarterKeepsOutOfASwitch) {
  Write("Scene/ScTwo", "<Node><Node><ScTwoPresenter/></Node><Node><ScTwoStarter/></Node></Node>");
  // The starter is in the scene, yet its step is missing: the switch already runs the presenter.
  EXPECT_EQ(Wait(SceneManager::LoadSceneAsync<ScTwoPresenter>()), "2.init 2.open 2.finish done");
}

TEST_F(SceneManagerTest, TheSceneThatNobodySwitchedToIsLeftLikeAnyOther) {
  ::Run([]() -> Task<> { co_await Scenes::LoadAsync("ScOne"); }).Forget();
  // One step is enough to have the scene loaded, with its presenter in place but not initialized.
  loop.Step(0.1);
  EXPECT_EQ(Wait(SceneManager::LoadSceneAsync<ScTwoPresenter>()), "1.out 2.init 2.open 1.close 1.gone 2.finish done");
  // The first scene is left step by step, but as no switch led to it, there is no way back to it.
  EXPECT_FALSE(SceneManager::CanBack());
}
