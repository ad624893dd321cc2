
/*
 * Runs behaviour trees written as short XML texts and compares the order of their tasks' hooks
 * with an expected string. The fixture's Load writes a text to a file in a temporary package
 * folder and hands the tree to the global runner; Run then steps the frame loop by 0.1 s a frame.
 * Tasks such as Act append their notes to the global calls, so "ai ae au as" fixes both the hooks
 * and their order across nodes. Through deed a test acts on the runner from inside a hook.
 */
#include "Folder.h"
#include "engine/core/Format.h"
#include "engine/core/Waits.h"
#include "engine/data/Files.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/SceneFixture.h"
#include "engine/trees/ActionTask.h"
#include "engine/trees/AgentTask.h"
#include "engine/trees/Comparison.h"
#include "engine/trees/ConditionTask.h"
#include "engine/trees/Parameter.h"
#include "engine/trees/TreeDecorator.h"
#include "engine/trees/TreeRunner.h"
#include "framework/assets/ResourcesAssetLoader.h"

namespace {
// Globals, because the loader creates the tasks and a test has no hold on them. The fixture
// empties calls and replaces runner for each test but leaves deed as it was, so a test that uses
// Does sets deed first.
std::string calls;
Handle<TreeRunner> runner;
std::function<void()> deed;

/// Notes its hooks: i(nit) e(xecute) u(pdate) s(top) p(ause) r(esume), with its name in front.
struct Act : ActionTask {
  std::string Name;
  int32_t Updates = 1;  ///< Ends in this update; 0 inside execute, -1 never.
  bool Fails = false;
  std::string Does, Error;  ///< A hook in which the test's deed is done, or an error thrown.
  FIELDS(Name, Updates, Fails, Does, Error)

private:
  // The note comes before the deed, so when the deed stops the tree, the "s" of OnStop stands
  // behind the hook that caused it.
  void Note(const char* hook) {
    calls += Name + hook + " ";
    if (Does == hook) deed();
    if (Error == hook) throw std::runtime_error("broken");
  }
  // The comma runs Note first. "text" matches no hook, so nothing is thrown and the returned text
  // itself is the failure.
  std::string OnInit() override { return Note("i"), Error == "text" ? "no weapon" : ""; }
  void OnExecute() override {
    // The same task is executed again in later runs, so its updates are counted afresh.
    _updates = 0;
    Note("e");
    if (Updates == 0) EndAction(!Fails);
  }
  void OnUpdate() override {
    Note("u");
    // With Updates="2" the second update ends the action; the count starts at 1 here, so -1
    // doesn't match.
    if (++_updates == Updates) EndAction(!Fails);
  }
  void OnStop() override { Note("s"); }
  void OnPause() override { Note("p"); }
  void OnResume() override { Note("r"); }
  int32_t _updates = 0;
};

// Fails with its defaults, as Wanted is 1 and Target is empty. Each check adds 1 to Count, so a
// variable bound to it tells how often the condition was asked.
struct Ask : ConditionTask {
  Parameter<float> Wanted = 1;
  Parameter<int32_t> Count = 0;
  Parameter<Handle<Node>> Target;
  FIELDS(Wanted, Count, Target)

private:
  bool OnCheck() override {
    Count.Set(Count + 1);
    return Target.Get() || Wanted >= 5;
  }
};

/// Ends itself from outside its hooks: by an operation, or by a routine of the character.
struct Later : ActionTask {
  std::string By;
  FIELDS(By)

private:
  void OnExecute() override {
    calls += "e ";
    // Either way the end comes after 0.25 s, some frames after OnExecute has returned.
    if (By == "task") EndAsync().Forget();
    if (By == "routine") StartRoutine(EndRoutine());
  }
  void OnStop() override { calls += "s "; }
  Task<> EndAsync() {
    co_await Delay(0.25f);
    // Asked before EndAction, which would change the answer.
    calls += IsRunning() ? "end " : "late ";
    EndAction();
  }
  Routine EndRoutine() {
    co_await Delay(0.25f);
    calls += IsRunning() ? "end " : "late ";
    EndAction();
  }
};

struct Aim : ConditionTask {
  Parameter<LayerMask> layerMask;
  Comparison _checkType = Comparison::LessThan;
  std::vector<Vec2> Positions;
  FIELDS(layerMask, _checkType, Positions)

private:
  bool OnCheck() override {
    calls += layerMask.ToText() + ", " + ToText(_checkType) + ", " + std::to_string(Positions.size()) + " ";
    // The size is tested first, so a list without a second entry passes without being read.
    return Positions.size() < 2 || Positions[1] == Vec2(1, 0.5f);
  }
};

struct Wolf : Component {
  int32_t Howls = 0;
};
struct Howl : AgentAction<Wolf> {
  void OnExecute() override {
    ++Agent().Howls;
    EndAction(true);
  }
};

// Fails a child that still runs once Seconds have passed. The child is executed first, so a result
// it reaches in that same tick still counts. Without a child the status is Optional, which a
// Sequence passes over.
struct Limit : TreeDecorator {
  float Seconds = 1;
  FIELDS(Seconds)

private:
  TreeStatus Tick() override {
    if (!Child()) return TreeStatus::Optional;
    TreeStatus status = Child()->Execute();
    if (status != TreeStatus::Running || ElapsedTime() < Seconds) return status;
    // Stops the child, whose OnStop would otherwise not follow its last update.
    Child()->Reset();
    return TreeStatus::Failure;
  }
};
}  // namespace

// The order of the members matters: oldFolder is read before the constructor changes the package
// folder, and folder is built from temporary.
struct TreeTest : SceneTest {
  std::string oldFolder = Files::PackageFolder();
  Folder temporary;
  std::string folder = temporary / "folder";

  TreeTest() {
    BehaviourTree::RegisterTypes();
    TypeRegistry::Shared().Add<Act, Ask, Later, Aim, Howl, Limit>();
    Files::SetPackageFolder(folder);
    calls.clear();
    runner = Node::Create("Wolf")->Add<TreeRunner>();
  }
  ~TreeTest() override {
    // Trees and prefabs from the temporary folder must not reach a later test through a cache.
    Prefab::ClearCache();
    BehaviourTree::ClearCache();
    Files::SetPackageFolder(oldFolder);
  }

  // Sets the tree but doesn't start it. Each text goes to the same path, so the caches are emptied
  // before loading.
  void Load(const std::string& tree) {
    EXPECT_TRUE(Files::Write(folder + "/BehaviourTree/Wolf.xml", tree));
    Prefab::ClearCache();
    BehaviourTree::ClearCache();
    runner->SetTree(BehaviourTree::Load("BehaviourTree/Wolf"));
  }
  /// What the tree's tasks note during some frames.
  std::string Run(int frames = 1) {
    calls.clear();
    Frames(frames);
    // Cuts the space behind the last note. Tests that compare calls directly have to expect it, as
    // in "as bs ".
    return calls.empty() ? calls : calls.substr(0, calls.size() - 1);
  }
  // Run empties calls after StartTree, so stop notes of a tree that Load replaced are dropped and
  // only those of the frames are returned.
  std::string Start(const std::string& tree, int frames = 1) {
    Load(tree);
    runner->StartTree();
    return Run(frames);
  }
};

// The first update follows execute in the same frame. With two updates, frame 1 gives "ai ae au",
// frame 2 "au as", and frame 3 starts the tree again with "ae au", without a second init.
TEST_F(TreeTest, AnActionKeepsTheOrderOfItsHooks) {
  EXPECT_EQ(Start(R"(<Tree><Act Name="a" Updates="2"/></Tree>)", 3), "ai ae au au as ae au");
  EXPECT_EQ(Start(R"(<Tree><Act Name="a" Updates="0"/></Tree>)", 2), "ai ae as ae as")
      << "no update after an early end";
}

// A child is initialised just before its first execute, so a missing "i" shows that it wasn't
// reached. In the first Parallel the failure of b stops s, which still runs, and l doesn't start;
// with FirstSuccess the failure is passed over and g ends the node.
TEST_F(TreeTest, NodesDecideByTheResultsOfTheirChildren) {
  struct Row {
    std::string tree, calls;
  };
  std::string good = R"(<Act Name="g" Updates="0"/>)", bad = R"(<Act Name="b" Updates="0" Fails="true"/>)",
              slow = R"(<Act Name="s" Updates="-1"/>)", last = R"(<Act Name="l" Updates="0"/>)";
  for (const Row& row : std::initializer_list<Row>{
           {"<Sequence>" + good + last + bad + good + "</Sequence>", "gi ge gs li le ls bi be bs"},
           {"<Selector>" + bad + good + last + "</Selector>", "bi be bs gi ge gs"},
           {"<Sequence><Limit/>" + good + "</Sequence>", "gi ge gs"},
           {"<Parallel>" + slow + bad + last + "</Parallel>", "si se su bi be bs ss"},
           {"<Parallel EndsBy=\"FirstSuccess\">" + bad + slow + good + last + "</Parallel>",
            "bi be bs si se su gi ge gs ss"},
           {"<Random>" + good + "<Act Weight=\"0\"/></Random>", "gi ge gs"},
           {"<Selector><Ask/>" + last + "</Selector>", "li le ls"},
           {"<Selector><Ask Inverted=\"true\"/>" + last + "</Selector>", ""},
       })
    EXPECT_EQ(Start("<Tree>" + row.tree + "</Tree>"), row.calls) << row.tree;

  // Five frames would leave room for more runs, but Times="2" ends the Repeat and Repeats="false"
  // then ends the tree.
  EXPECT_EQ(Start("<Tree Repeats=\"false\"><Repeat Times=\"2\">" + good + "</Repeat></Tree>", 5), "gi ge gs ge gs");
  EXPECT_FALSE(runner->IsRunning());
}

// Weights 1 and 3 make rounds of four draws, each with one a and three b. The third child has
// weight 0 and no name, so drawing it would spoil the counts.
TEST_F(TreeTest, ChanceTakesEachChildAsOftenAsItsWeightSaysAlsoWithinAFewDraws) {
  for (auto [weight, each] : {std::pair{1, "a 1 b 1"}, {3, "a 1 b 3"}}) {
    Load(Format(R"(<Tree><Random><Act Name="a"/><Act Name="b" Weight="{0}"/><Act Weight="0"/></Random></Tree>)",
                weight));
    runner->StartTree();
    std::set<std::string> orders;
    for (int32_t round = 0; round < 40; ++round) {
      std::string order;
      // The action ends within its frame, so each Run is one draw, and its first letter is the
      // name of the child.
      for (int32_t draw = 0; draw <= weight; ++draw) order += Run()[0];
      EXPECT_EQ(Format("a {0} b {1}", std::ranges::count(order, 'a'), std::ranges::count(order, 'b')), each) << order;
      orders.insert(order);
    }
    // The single a may stand at each place of a round: two orders for weight 1, four for weight 3.
    EXPECT_EQ(orders.size(), weight + 1) << "any order";
  }
}

// Rage falls from 9 to 1, below the 5 that Ask wants. The dynamic Sequence asks again while a
// runs, stops it and leaves the Selector to b; the other one goes on with "au".
TEST_F(TreeTest, ADynamicNodeStopsWhatItsConditionNoLongerAllows) {
  std::string tree = R"(
    <Tree rage="9">
      <Selector>
        <Sequence Dynamic="DYNAMIC"><Ask Wanted="$rage"/><Act Name="a" Updates="-1"/></Sequence>
        <Act Name="b" Updates="-1"/>
      </Selector>
    </Tree>)";
  for (auto [dynamic, next] : {std::pair("true", "as bi be bu"), {"false", "au"}}) {
    runner = Node::Create("Wolf")->Add<TreeRunner>();
    std::string text = tree;
    // The search heeds case, so it passes over the attribute's name Dynamic and finds the seven
    // letters of its value.
    EXPECT_EQ(Start(text.replace(text.find("DYNAMIC"), 7, dynamic), 2), "ai ae au au");
    runner->Get<Blackboard>()->Set("rage", 1.0f);
    EXPECT_EQ(Run(), next);
    // The next round makes another runner; this one would go on writing into the same calls.
    runner->StopTree();
  }
}

// Destroying comes last, as it leaves no runner for a further round.
TEST_F(TreeTest, StoppingCallsEachStopHookOnceWhoeverStops) {
  std::string tree = R"(<Tree><Parallel><Act Name="a" Updates="-1"/><Act Name="b" Updates="-1"/></Parallel></Tree>)";
  std::function<void()> ways[] = {
      [] { runner->StopTree(); },    [] { runner->SetTree(nullptr); },    [] { runner->GetNode().SetActive(false); },
      [] { runner->RestartTree(); }, [] { runner->GetNode().Destroy(); },
  };
  for (auto& stop : ways) {
    Start(tree);
    calls.clear();
    stop();
    EXPECT_EQ(calls, "as bs ");
    if (!runner) break;
    bool restarted = runner->IsRunning();
    // Only a restart leaves the tree running. Its tasks execute in the next frame and aren't
    // initialised again.
    EXPECT_EQ(Run(), restarted ? "ae au be bu" : "");
    // One of the ways switched the node off, and the next round needs it active.
    runner->GetNode().SetActive(true);
  }
  EXPECT_EQ(Run(), "");
}

// Whatever the deed does in whichever hook, a is stopped once and b doesn't start in that frame,
// although a is set to fail and the Selector would go on.
TEST_F(TreeTest, ATaskMayStopRestartOrDestroyItsOwnTree) {
  struct Row {
    const char* what;
    std::function<void()> deed;
    std::string next;
  };
  for (const char* hook : {"e", "u", "s"}) {
    // The restarting deed first replaces itself by an empty one; otherwise the hook would restart
    // the tree again in each new run.
    for (const Row& row : std::initializer_list<Row>{
             {"stop", [] { runner->StopTree(); }, ""},
             {"restart", [] { deed = [] {}, runner->RestartTree(); }, "ae au as bi be bu"},
             {"exchange", [] { runner->SetTree(nullptr); }, ""},
             {"destroy", [] { runner->GetNode().Destroy(); }, ""},
         }) {
      runner = Node::Create("Wolf")->Add<TreeRunner>();
      deed = row.deed;
      std::string tree = "<Tree><Selector><Act Name=\"a\" Fails=\"true\" Does=\"" + std::string(hook) +
                         "\"/><Act Name=\"b\" Updates=\"-1\"/></Selector></Tree>";
      // A deed in execute leaves no update; one in update or stop comes after "au".
      std::string expected = *hook == 'e' ? "ai ae as" : "ai ae au as";
      EXPECT_EQ(Start(tree), expected) << row.what << " in " << hook;
      EXPECT_EQ(Run(), row.next) << row.what << " in " << hook;
      if (runner) runner->StopTree();
    }
  }
  EXPECT_TRUE(errors.empty());
}

// Limit counts 0.1, 0.2 and 0.3 s in the three frames after the pause and passes 0.35 s in the
// fourth, which brings "bs". The ten paused frames alone would have used up the time.
TEST_F(TreeTest, APausedTreeGoesOnWhereItWas) {
  Start(
      R"(<Tree><Sequence><Act Name="a"/><Limit Seconds="0.35"><Act Name="b" Updates="-1"/></Limit></Sequence></Tree>)");
  calls.clear();
  runner->PauseTree();
  runner->PauseTree();
  EXPECT_TRUE(runner->IsRunning() && runner->IsPaused());
  Frames(10);
  runner->StartTree();
  // The second PauseTree adds no note, and StartTree resumes at once, before a frame has passed.
  EXPECT_EQ(calls, "bp br ");
  EXPECT_EQ(Run(3), "bu bu bu") << "the pause doesn't count as running time";
  EXPECT_EQ(Run(), "bu bs");

  runner->PauseTree();
  runner->StopTree();
  EXPECT_FALSE(runner->IsRunning() || runner->IsPaused());
}

// No file of this name was written. Loading it reports no error, and the runner's calls then do
// nothing.
TEST_F(TreeTest, ARunnerWithoutATreeIsHarmless) {
  runner->SetTree(BehaviourTree::Load("BehaviourTree/Nobody"));
  runner->StartTree();
  runner->PauseTree();
  runner->RestartTree();
  runner->StopTree();
  Frames(2);
  EXPECT_FALSE(runner->IsRunning());
  EXPECT_TRUE(errors.empty());
}

// After a failed init the task is tried again in each run, hence "ai" in the third frame, but not
// executed. An error in execute or update is still followed by stop.
TEST_F(TreeTest, AnErrorInATaskFailsItsNodeWithOneReportAndTheTreeGoesOn) {
  for (auto [hook, third] :
       {std::pair{"text", "ai be bs"}, {"i", "ai be bs"}, {"e", "ae as be bs"}, {"u", "ae au as be bs"}}) {
    errors.clear();
    Start(std::string("<Tree>\n<Selector>\n<Act Name=\"a\" Error=\"") + hook +
              R"("/><Act Name="b" Updates="0"/></Selector></Tree>)",
          2);
    EXPECT_EQ(Run(), third);
    // Three frames ran into the same error, yet it is reported once. Act stands on the third line
    // of the text, as the message says.
    ASSERT_EQ(errors.size(), 1);
    EXPECT_TRUE(errors[0].starts_with("BehaviourTree/Wolf.xml:3: <Act>: ")) << errors[0];
  }
}

// With Updates="-1" a doesn't end by itself, so "as" comes from using the destroyed node. Unlike a
// thrown runtime_error this is not reported.
TEST_F(TreeTest, ATaskWhoseTargetHasGoneFailsQuietly) {
  auto target = Node::Create("Hero");
  deed = [target] { target->Name(); };
  std::string tree =
      R"(<Tree><Selector><Act Name="a" Does="u" Updates="-1"/><Act Name="b" Updates="-1"/></Selector></Tree>)";
  EXPECT_EQ(Start(tree), "ai ae au");
  target->Destroy();
  EXPECT_EQ(Run(), "au as bi be bu");
  EXPECT_TRUE(errors.empty());
}

// Attributes of Tree become variables, and "$near" binds a parameter to one. The count begins at 2
// and each of the four frames asks once, which makes 6.
TEST_F(TreeTest, ParametersReadAndWriteTheVariablesOfTheBlackboard) {
  Load(
      R"(<Tree near="7" count="2"><Sequence><Ask Wanted="$near" Count="$count" Target="$target"/><Act Name="a"/></Sequence></Tree>)");
  auto board = runner->Get<Blackboard>();
  runner->StartTree();
  EXPECT_EQ(Run(), "ai ae au as");
  EXPECT_EQ(board->Get<int32_t>("count"), 3);
  board->Set("near", 2);
  EXPECT_EQ(Run(), "");
  board->Set("target", Node::Create("Hero"));
  EXPECT_EQ(Run(), "ae au as");
  board->Get<Handle<Node>>("target")->Destroy();
  EXPECT_EQ(Run(), "");
  EXPECT_EQ(board->Get<int32_t>("count"), 6);

  board->Set("target", Node::Create("Hero"));
  // Setting the same tree again resets count to the 2 in the file but keeps target, which the file
  // doesn't declare.
  runner->SetTree(runner->Tree());
  EXPECT_EQ(board->Get<int32_t>("count"), 2) << "a fresh tree has fresh variables";
  EXPECT_TRUE(board->Get<Handle<Node>>("target"));
}

// A faulty attribute leaves the default: a still ends after one update, and Ask fails with Wanted
// at 1, so b isn't reached.
TEST_F(TreeTest, WhatIsWrongInAFileIsNamedAndTheRestLoads) {
  EXPECT_EQ(Start(R"(<Tree>
    <Sequence Dynamc="true">
      <Bite/>
      <Act Name="a" Updates="soon"/>
      <Ask Wanted="$near"/>
      <Act Name="b"><Act/></Act>
    </Sequence>
    <Wait/>
  </Tree>)"),
            "ai ae au as");
  std::string all;
  // Drops the path before the first colon and keeps the line number.
  for (auto& error : errors) all += error.substr(error.find(':')) + "\n";
  EXPECT_EQ(all, R"(:2: <Sequence> has no Dynamc that could be "true"
:3: <Bite> is no node of behaviour trees
:4: <Act> has no Updates that could be "soon"
:5: <Ask> has no Wanted that could be "$near"
:6: <Act> has no room in <Act>
:8: <Wait> is one root too many
)");
}

// Both runners use one loaded tree but count apart. A restart keeps the variables, so the first
// goes from 2 to 3.
TEST_F(TreeTest, EachRunnerHasNodesOfItsOwnThatRememberTheirRuns) {
  Load(R"(<Tree count="0"><Ask Count="$count"/></Tree>)");
  auto other = Node::Create("Wolf")->Add<TreeRunner>();
  other->SetTree(runner->Tree());
  runner->StartTree();
  Frames(2);
  runner->RestartTree();
  other->StartTree();
  Frames(1);
  EXPECT_EQ(runner->Get<Blackboard>()->Get<int32_t>("count"), 3);
  EXPECT_EQ(other->Get<Blackboard>()->Get<int32_t>("count"), 1);
}

TEST_F(TreeTest, WhatATaskStartedMayEndItAndDoesNothingOnceItWasStopped) {
  for (const char* by : {"task", "routine"}) {
    Start("<Tree Repeats=\"false\"><Later By=\"" + std::string(by) + "\"/></Tree>");
    EXPECT_EQ(Run(5), "end s");
    EXPECT_FALSE(runner->IsRunning());

    runner->StartTree();
    Frames(1);
    runner->StopTree();
    // The wait goes on after StopTree and notes "late", but EndAction then brings no second stop.
    EXPECT_EQ(Run(5), "late");
  }
}

// The first Aim shows the defaults. In the second, checkType reaches the field _checkType without
// its underscore, and "|" parts the entries of the list.
TEST_F(TreeTest, AttributesSetFieldsOfAllKinds) {
  EXPECT_EQ(Start(R"(<Tree walls="Wall"><Sequence>
    <Aim/>
    <Aim layerMask="$walls" checkType="EqualTo" Positions="0 0 | 1 0.5"/>
  </Sequence></Tree>)"),
            "all, LessThan, 0 Wall, EqualTo, 2");
  EXPECT_TRUE(errors.empty());
}

// Nobody calls StartTree here; the runner begins with its node. Wait takes 0.25 s, so three frames
// stay silent and the fourth runs a again.
TEST_F(TreeTest, ATreeOfAPrefabStartsWithItsNodeAndWaits) {
  EXPECT_TRUE(Files::Write(folder + "/BehaviourTree/Wolf.xml",
                           R"(<Tree><Sequence><Act Name="a"/><Wait Seconds="0.25"/></Sequence></Tree>)"));
  EXPECT_TRUE(Files::Write(folder + "/Prefab/Wolf.xml",
                           R"(<Node><TreeRunner path="BehaviourTree/Wolf"/><Blackboard nodes="master"/></Node>)"));
  auto wolf = Prefab::Load("Prefab/Wolf")->CopyTo(Scenes::Active()->Top());
  EXPECT_TRUE(wolf->Get<Blackboard>()->Has("master"));
  EXPECT_EQ(Run(), "ai ae au as");
  EXPECT_EQ(Run(3), "");
  EXPECT_EQ(Run(), "ae au as");
  wolf->SetActive(false);
  wolf->SetActive(true);
  // Without a new start this frame would fall into the Wait and note nothing.
  EXPECT_EQ(Run(), "ae au as");
}

// With a tolerance of 0.05 around 3, 2.96 is equal and 2.94 isn't. The other comparisons ignore
// it: 3.04 is greater than 3, and not less or equal.
TEST(Comparison, OnlyEqualityOfRealNumbersIsTolerant) {
  for (auto [comparison, measured, holds] : std::initializer_list<std::tuple<Comparison, float, bool>>{
           {Comparison::EqualTo, 2.96f, true},
           {Comparison::EqualTo, 2.94f, false},
           {Comparison::GreaterThan, 3.04f, true},
           {Comparison::GreaterThan, 3, false},
           {Comparison::LessThan, 2.96f, true},
           {Comparison::GreaterOrEqualTo, 3, true},
           {Comparison::LessOrEqualTo, 3.04f, false},
           {Comparison(7), 99, true},
       })
    EXPECT_EQ(Compare(comparison, measured, 3.0f, 0.05f), holds) << ToText(comparison) << " " << measured;
  // A number cast to Comparison holds here with 1 against 2, as 7 does above with 99 against 3.
  EXPECT_TRUE(Compare(Comparison(-1), 1, 2));
  EXPECT_FALSE(Compare(Comparison::EqualTo, 1, 2));
}

TEST_F(TreeTest, ATreeFromALoaderActsOnItsRunnersComponent) {
  auto wolf = runner->GetNode().Add<Wolf>();
  Load("<Tree><Howl/></Tree>");
  runner->SetTree(nullptr);
  auto loading = New<ResourcesAssetLoader>()->LoadAsync<BehaviourTree>("BehaviourTree/Wolf");
  Frames(2);
  // Takes the result by hand, outside a coroutine. This doesn't wait, so the frames before it have
  // to finish the loading.
  runner->SetTree(loading.operator co_await().await_resume());
  runner->StartTree();
  Frames(1);
  EXPECT_GE(wolf->Howls, 1);
}
