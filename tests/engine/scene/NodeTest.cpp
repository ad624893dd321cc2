/*
 * Follows nodes through their whole life: activation, destruction, copying, lookup, placing,
 * pooling and change of scene. Probe writes each hook as "name.hook " into a shared story, and Log
 * hands that over and empties it, so an expectation covers only what has happened since the last
 * Log. Two tests act at random from a constant seed and compare the nodes after each step with a
 * rule worked out anew from the parents.
 */
#include "engine/scene/Node.h"

#include "engine/core/Random.h"
#include "engine/core/Waits.h"
#include "engine/scene/NodePool.h"
#include "engine/scene/SceneFixture.h"

namespace {
std::string story;

// No Component itself: it shows that Get, GetBelow and Handle also work through a plain base
// class.
struct Greeter {
  virtual ~Greeter() = default;
};

struct Probe : Component, Greeter {
  std::string Word;
  int32_t RunTime = 0;
  Maybe<Node> Friend;
  List<Handle<Probe>> Others;
  // RunTime is left out, so a copy begins with 0 whatever the original has counted.
  FIELDS(Word, Friend, Others)

  void Say(const char* what) { story += GetNode().Name() + "." + what + " "; }
  void Awake() override { Say("awake"); }
  void OnEnable() override { Say("enable"); }
  void Start() override { Say("start"); }
  void OnDisable() override { Say("disable"); }
  void OnDestroy() override { Say("destroy"); }
  void Update() override { ++RunTime; }
  Routine Count() {
    // Waits before it speaks, so starting it logs nothing yet. The loop has no end of its own;
    // only deactivation or destruction stops it.
    for (;;) co_await NextFrame(), Say("tick");
  }
};

/// Does something to any node whenever it is told of a change.
struct Rebel : Component {
  // Destroyed nodes stay in here as handles that test false, so whoever picks one has to check it.
  static inline std::vector<Handle<Node>> Nodes;
  static inline Random Dice{7};
  // How many deeds are left. A deed calls hooks and these call Act again, so without this budget
  // they might never come to rest.
  static inline int Deeds = 0;
  int Enabled = 0, Awakened = 0;

  static Handle<Node> Any() { return Nodes[Dice.Range(0, int32_t(Nodes.size()))]; }
  // The deed is counted before the node is checked, so a pick that is already destroyed costs one
  // as well. With the budget at 0 or below, nothing happens.
  static void Act() {
    Handle<Node> node = Any(), other = Any();
    if (--Deeds < 0 || !node) return;
    switch (Dice.Range(0, 9)) {
      case 0: return node->Destroy();
      case 1: return node->Get<Rebel>()->SetEnabled(Dice.Range(0, 2) == 0);
      case 2: return Nodes.push_back(node->CopyTo(Scenes::Active()->Top()));
      case 3:
        // Climbs from the new parent to its root. Meeting the node on the way means that the new
        // parent is the node itself or lies below it, and the move would close a circle.
        for (Handle<Node> above = other; above; above = above->Parent()) {
          if (above == node) return;
        }
        return node->SetParent(other.get());
      // Range leaves out its upper bound, so five of the nine throws end up here, and two of three
      // of those switch the node on.
      default: return node->SetActive(Dice.Range(0, 3) > 0);
    }
  }
  void Awake() override { ++Awakened, Act(); }
  // Goes up here and down in OnDisable, so it must be 1 while active and 0 otherwise; a hook
  // called twice or left out shows up as another number.
  void OnEnable() override { ++Enabled, Act(); }
  void OnDisable() override { --Enabled, Act(); }
  void OnDestroy() override { Act(); }
};

struct Switcher : Component {
  void Awake() override { GetNode().SetActive(false); }
};
}  // namespace

struct NodeTest : SceneTest {
  NodeTest() { story.clear(); }
  std::string Log() { return std::exchange(story, ""); }
};

TEST_F(NodeTest, HooksRunInsideTheCallThatActivatesParentsFirst) {
  auto parent = Node::Make("parent");
  auto child = Node::Create("child", *parent);
  // The child gets its component before the parent does, so the expected order can only come from
  // the tree. Each node awakes and is enabled before its children have their turn.
  child->Add<Probe>();
  parent->Add<Probe>();
  EXPECT_EQ(Log(), "");  // in no scene yet

  // With no parent given, a node from Make enters the scene, and its whole branch awakes within
  // this call.
  parent->SetParent(nullptr);
  EXPECT_EQ(Log(), "parent.awake parent.enable child.awake child.enable ");
  Frames(2);
  EXPECT_EQ(Log(), "parent.start child.start ");
  EXPECT_EQ(child->Get<Probe>()->RunTime, 2);

  parent->SetActive(false);
  EXPECT_EQ(Log(), "parent.disable child.disable ");
  EXPECT_TRUE(child->IsSelfActive());
  EXPECT_FALSE(child->IsActive());
  Frames(1);
  parent->SetActive(true);
  Frames(1);
  EXPECT_EQ(Log(), "parent.enable child.enable ");
  // Two frames before the switch and one after it: the frame spent inactive adds nothing, and
  // being enabled again brings no second awake or start.
  EXPECT_EQ(child->Get<Probe>()->RunTime, 3);
}

TEST_F(NodeTest, TheHooksOfAParentFindItsChildrenActive) {
  struct Starter : Component {
    void OnEnable() override {
      // GetBelow passes over inactive nodes and StartRoutine refuses them, so the child must
      // already count as active here, though its own hooks have yet to run.
      auto probe = GetNode().GetBelow<Probe>();
      probe->StartRoutine(probe->Count());
    }
  };
  auto parent = Node::Make("parent");
  parent->Add<Starter>();
  Node::Create("child", *parent)->Add<Probe>();
  parent->SetParent(nullptr);
  Frames(1);
  EXPECT_EQ(Log(), "child.awake child.enable child.start child.tick ");
}

TEST_F(NodeTest, AHookMaySwitchItsNodeOff) {
  auto node = Node::Create("node");
  // Comes first on purpose: its Awake has switched the node off by the time that Probe is added,
  // so Probe hears nothing.
  node->Add<Switcher>();
  node->Add<Probe>();
  EXPECT_EQ(Log(), "");
  EXPECT_FALSE(node->IsActive());
}

TEST_F(NodeTest, WhateverHooksDoEachKnowsInTheEndWhetherItIsActive) {
  for (int round = 0; round < 500; ++round) {
    Rebel::Nodes.clear();
    // Keeps the hooks idle while the tree is built; each deed below then gets its own budget of 6.
    Rebel::Deeds = 0;
    for (int i = 0; i < 8; ++i) {
      // Two roots, then six nodes, each below any one made so far, which gives a new shape in each
      // round.
      Rebel::Nodes.push_back(i < 2 ? Node::Create("top") : Node::Create("node", *Rebel::Any()));
      Rebel::Nodes.back()->Add<Rebel>();
    }
    for (int deed = 0; deed < 20; ++deed) {
      Rebel::Deeds = 6;
      Rebel::Act();
      for (auto& node : std::vector(Rebel::Nodes)) {
        if (!node) continue;
        auto rebel = node->Get<Rebel>();
        // A node is active if it is switched on itself and its parent, if any, is active; a
        // component needs an active node and its own switch. However the hooks have nested, each
        // component has awoken at most once, and no active node holds one that hasn't.
        ASSERT_EQ(node->IsActive(), node->IsSelfActive() && (!node->Parent() || node->Parent()->IsActive())) << round;
        ASSERT_EQ(rebel->IsActive(), node->IsActive() && rebel->IsEnabled()) << round;
        ASSERT_EQ(rebel->Enabled, int(rebel->IsActive())) << round;
        ASSERT_LE(rebel->Awakened, 1) << round;
        ASSERT_TRUE(rebel->Awakened || !node->IsActive()) << round;
      }
    }
    Rebel::Deeds = 0;
    Scenes::Active()->Top().DestroyChildren();
    Frames(1);
  }
  // The message is evaluated only if the check fails, so errors[0] is read only when there is one.
  EXPECT_TRUE(errors.empty()) << errors[0];
}

TEST_F(NodeTest, ASwitchedOffComponentAwakesWithItsNode) {
  auto node = Node::Make("node");
  // Awaking depends on the node alone, enabling on the component's switch too, so the second waits
  // until that is turned on.
  node->Add<Probe>()->SetEnabled(false);
  node->SetParent(nullptr);
  EXPECT_EQ(Log(), "node.awake ");
  node->Get<Probe>()->SetEnabled(true);
  EXPECT_EQ(Log(), "node.enable ");
}

TEST_F(NodeTest, AHookThatFailsInEachFrameIsReportedOnceAndStopsNobody) {
  struct Broken : Component {
    void Update() override { throw std::runtime_error("no target"); }
  };
  auto node = Node::Create("node");
  node->Add<Broken>();
  node->Add<Broken>();
  auto probe = node->Add<Probe>();
  Frames(3);
  // Two components of one class throw in three frames, six times in all, yet make one report; the
  // Probe behind them misses no frame.
  EXPECT_EQ(errors.size(), 1u);
  EXPECT_EQ(probe->RunTime, 3);
}

TEST_F(NodeTest, DestroyingTakesEffectAtOnceAndEndsWhatBelongsToTheNode) {
  auto node = Node::Create("node");
  Handle<Node> child = Node::Create("child", *node);
  auto probe = child->Add<Probe>();
  Handle<Greeter> greeter = child->Get<Greeter>();
  Subject<> subject;
  subject.Subscribe(probe.get(), [] { story += "event "; });
  probe->StartRoutine(probe->Count());
  Frames(1);
  Log();

  node->Destroy();
  EXPECT_EQ(Log(), "child.disable child.destroy ");
  EXPECT_FALSE(node || child || probe || greeter);
  EXPECT_TRUE(Scenes::Active()->Roots().empty());
  // Had the subscription or the routine outlived the probe, this event or the next frames would
  // write into the story.
  subject.Send();
  Frames(2);
  EXPECT_EQ(Log(), "");
  EXPECT_THROW(child->SetActive(true), Destroyed);
}

TEST_F(NodeTest, WhoeverWorksForADestroyedNodeEndsQuietly) {
  auto window = Node::Create("window");
  Subject<> click;
  int others = 0;
  // SetName throws Destroyed once the window is gone, before the failure is reached. The subject
  // takes that as a quiet end: it goes on to the second subscriber and reports no error.
  Subscription first = click.Subscribe([&] { window->SetName("late"), ADD_FAILURE(); });
  Subscription second = click.Subscribe([&] { ++others; });
  ::Run([&]() -> Task<> {
    // The window is destroyed during this wait, so the task resumes into the same exception and
    // ends without a report.
    co_await NextFrame();
    window->SetName("late");
    ADD_FAILURE();
  }).Forget();
  window->Destroy();
  click.Send();
  Frames(1);
  click.Send();
  EXPECT_EQ(others, 2);
  EXPECT_TRUE(errors.empty());
}

TEST_F(NodeTest, RoutinesEndWithDeactivationAndNoneStartsOnAnInactiveNode) {
  auto node = Node::Create("n");
  auto probe = node->Add<Probe>();
  EXPECT_TRUE(probe->StartRoutine(probe->Count()));
  Frames(2);
  node->SetActive(false);
  // Refused because the node is inactive. The routine from before has ended as well, so switching
  // the node on again brings no tick back.
  EXPECT_FALSE(probe->StartRoutine(probe->Count()));
  Log();
  node->SetActive(true);
  Log();
  Frames(2);
  EXPECT_EQ(Log(), "");
}

TEST_F(NodeTest, ACopyPointsIntoItselfAndLeavesRunTimeStateBehind) {
  auto original = Node::Create("a");
  auto part = Node::Create("part", *original);
  auto probe = original->Add<Probe>();
  probe->Word = "hello";
  probe->Friend = part.get();
  // One handle to a part below and one to the probe itself: in the copy both must lead to the
  // copy's own parts, while the original's stay as they are.
  probe->Others = {part->Add<Probe>(), probe};
  probe->RunTime = 99;
  original->SetActive(false);

  auto copy = original->CopyTo(Scenes::Active()->Top());
  auto copied = copy->Get<Probe>();
  EXPECT_FALSE(copy->IsSelfActive());
  EXPECT_EQ(copied->Word, "hello");
  EXPECT_EQ(copied->RunTime, 0);
  EXPECT_EQ(copied->Friend, copy->Child("part"));
  EXPECT_EQ(copied->Others[0], copy->Child("part")->Get<Probe>());
  EXPECT_EQ(copied->Others[1], copied);
  EXPECT_EQ(probe->Others[1], probe);
}

TEST_F(NodeTest, LooksDepthFirstAndPassesOverInactiveNodesUnlessAsked) {
  auto top = Node::Create("top");
  auto first = Node::Create("first", *top);
  auto deep = Node::Create("same", *first);
  Node::Create("same", *top);
  deep->Add<Probe>();
  // Two nodes bear this name. Going depth first finds the one under "first" before the direct
  // child, whereas Child follows a path from the top and takes the direct one.
  EXPECT_EQ(top->Find("same"), deep);
  EXPECT_EQ(top->Child("first/same"), deep);
  EXPECT_EQ(top->Child("same")->SiblingIndex(), 1);
  first->SetActive(false);
  EXPECT_FALSE(top->GetBelow<Greeter>());
  EXPECT_TRUE(top->GetBelow<Greeter>(true));
}

TEST_F(NodeTest, KeepsItsPlaceInTheWorldWhenItsParentChanges) {
  auto parent = Node::Create("parent");
  parent->SetLocalPosition({10, 0, 0});
  parent->SetLocalAngles({0, 90, 0});
  parent->SetLocalScale(2);
  auto node = Node::Create("node");
  node->SetLocalPosition({1, 2, 3});
  // The parent is moved, turned by 90 degrees and doubled in size, so the local values have to be
  // worked out anew for the node to stay at (1, 2, 3) in the world.
  node->SetParent(parent.get());
  EXPECT_LT(Distance(node->Position(), {1, 2, 3}), 1e-4f);
  EXPECT_LT(Distance(node->WorldScale(), Vec3(1)), 1e-4f);
  // Asking again leaves the stamp as it is; a move of any parent changes it, so it tells whether a
  // place worked out earlier still holds. Moving the parent by 1 along x takes the node to (2, 2,
  // 3).
  uint32_t stamp = node->WorldStamp();
  EXPECT_EQ(node->WorldStamp(), stamp);
  parent->SetLocalPosition({11, 0, 0});
  EXPECT_NE(node->WorldStamp(), stamp);
  EXPECT_LT(Distance(node->Position(), {2, 2, 3}), 1e-4f);
}

TEST_F(NodeTest, IsWhereItsParentsPutItWhateverMovedLast) {
  Random dice(3);
  std::vector<Handle<Node>> nodes{Node::Create("top")};
  const auto any = [&] { return nodes[dice.Range(0, int32_t(nodes.size()))]; };
  while (nodes.size() < 12) nodes.push_back(Node::Create("node", *any()));
  // Kept out of the list, so it never becomes a parent and can be hung below any node without
  // closing a circle.
  auto leaf = Node::Create("leaf", *any());

  for (int step = 0; step < 2000; ++step) {
    const auto node = any();
    switch (dice.Range(0, 5)) {
      case 0: node->SetLocalPosition({dice.Range(-3.0f, 3.0f), 1, 0}); break;
      case 1: node->SetLocalAngles({0, dice.Range(0.0f, 360.0f), 0}); break;
      // The bounds are each other's reciprocals, so scales multiplied down a long chain neither
      // vanish nor explode.
      case 2: node->SetLocalScale(dice.Range(0.8f, 1.25f)); break;
      case 3: leaf->SetParent(node.get(), dice.Range(0, 2) == 0); break;
      default:  // stands as most holders do
        node->SetLocalPosition(Vec3(0));
        node->SetLocalAngles(Vec3(0));
        node->SetLocalScale(1);
    }
    // Only one node is asked in each step, so the others gather changes from several steps before
    // anyone reads them.
    const auto asked = dice.Range(0, 2) == 0 ? leaf : any();
    Mat4 place(1);
    Quat rotation(1, 0, 0, 0);
    Vec3 scale(1);
    // Works the place out from nothing by climbing to the root, each parent multiplied from the
    // left. The scales are uniform, so their plain product holds whatever the rotations are.
    for (auto at = asked; at; at = at->Parent()) {
      place = Transform(at->LocalPosition(), at->LocalRotation(), at->LocalScale()) * place;
      rotation = at->LocalRotation() * rotation;
      scale = at->LocalScale() * scale;
    }
    ASSERT_LT(Distance(asked->Position(), Vec3(place[3])), 1e-3f) << step;
    ASSERT_LT(Distance(asked->Forward(), Rotate(rotation, Forward)), 1e-3f) << step;
    ASSERT_LT(Distance(asked->WorldScale(), scale), 1e-3f) << step;
  }
}

TEST_F(NodeTest, APoolHandsOutTheOldestWaitingCopyInactive) {
  auto original = Node::Create("missile");
  original->Add<Probe>();
  auto pool = New<NodePool>(original, Node::Create("pool"));
  Log();
  auto first = pool->Rent();
  EXPECT_EQ(Log(), "missile.awake missile.enable missile.disable ");  // ready to be set up
  auto second = pool->Rent();
  EXPECT_FALSE(first->IsSelfActive());
  first->SetActive(true);
  pool->Return(first);
  // Returning the same node twice counts once: two are waiting afterwards, not three.
  pool->Return(first);
  pool->Return(second);
  EXPECT_EQ(pool->Waiting(), 2);
  EXPECT_EQ(pool->Rent(), first);
  // Destroyed while it waits in the pool, so the next Rent has to pass over it and make a new
  // copy.
  second->Destroy();
  auto third = pool->Rent();
  EXPECT_TRUE(third);
  EXPECT_NE(third, first);
}

TEST_F(NodeTest, APoolFillsOverFramesShrinksFromItsOldestAndOutlivesItsPrefab) {
  auto holder = Node::Create("pool");
  auto pool = New<NodePool>(Node::Make("missile"), holder);
  // The first batch of 4 is made within this call, the next 4 and the last 2 in the two frames
  // that follow.
  pool->PreloadAsync(10, 4).Forget();
  EXPECT_EQ(pool->Waiting(), 4);
  Frames(2);
  ASSERT_EQ(pool->Waiting(), 10);
  // The oldest goes out first, so getting the eighth after Shrink means that the seven before it
  // are gone.
  Handle<Node> eighth = holder->Children()[7];
  pool->Shrink();
  EXPECT_EQ(pool->Rent(), eighth);
  pool->Clear();
  EXPECT_EQ(holder->Children().size(), 1u);  // what is rented stays
  EXPECT_THROW(pool->Return(nullptr), NullReference);
}

TEST_F(NodeTest, ScenesStandBesideEachOtherAndKeptNodesOutliveTheirs) {
  auto old = Scenes::Create("old");
  auto kept = Node::Create("kept");
  Handle<Node> other = Node::Create("other");
  kept->KeepAcrossScenes();
  auto next = Scenes::Create("next");
  Scenes::SetActive(next);
  EXPECT_EQ(Node::Create("new")->GetScene(), next.get());
  // The other node goes within this call, without a frame; the kept one no longer depends on the
  // scene where it was made.
  Scenes::UnloadAsync(old).Forget();
  EXPECT_FALSE(other);
  EXPECT_TRUE(kept);
  EXPECT_EQ(Scenes::All().back(), next);
}
