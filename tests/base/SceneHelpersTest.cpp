/*
 * Checks helpers for scenes: pools of copied nodes, searches below a node, shrinking a picture,
 * layered time scales and smoothed paths. The pool tests rent copies, move or activate them, give
 * them back and look at what the next rent hands out. Delayed returns, preloading and shrinking
 * advance only with engine.Play. The time scale is shared static state, so its steps build on each
 * other and end at the normal speed.
 */
#include "base/BaseFixture.h"
#include "base/motion/SimpleSmoothPathModifier.h"
#include "base/motion/TimeScaleController.h"
#include "base/scene/SimplePool.h"
#include "base/scene/Texture2DExtension.h"
#include "base/scene/TransformExtensions.h"

using SceneHelpersTest = BaseTest;

TEST_F(SceneHelpersTest, APoolHandsOutItsOldestCopyAndTakesBackOnlyItsOwn) {
  auto original = Node::Create("Spark"), elsewhere = Node::Create("Elsewhere");
  auto pool = New<SimplePool>("Sparks"), other = New<SimplePool>("Others");
  // All are rented before anything is returned, so the pool has to make two different copies.
  auto first = pool->Rent(original), second = pool->Rent(original), foreign = other->Rent(original);
  EXPECT_FALSE(first->IsSelfActive());

  first->SetParent(elsewhere.get());
  foreign->SetActive(true);
  // The queue should now hold first and second. Had the repeated return counted, the second rent
  // would give first again; had the foreign copy been taken, the third rent would give that one.
  for (auto& copy : {first, first, foreign, second}) pool->Return(copy);
  EXPECT_EQ(first->Parent()->Name(), "Sparks");
  EXPECT_TRUE(foreign->IsSelfActive());
  EXPECT_EQ(pool->Rent(original), first);
  EXPECT_EQ(pool->Rent(original), second);
  EXPECT_THAT(pool->Rent(original), testing::Not(testing::AnyOf(first, second, foreign)));
}

// Under a parent of scale 0.5 a copy that keeps its world size gets a local scale of 2. If the
// return did not undo this, the next lives would start at 2 and then 4.
TEST_F(SceneHelpersTest, APoolsCopyIsNeverLargerForWhereItHasBeen) {
  auto original = Node::Create("Spark"), dwarf = Node::Create("Dwarf");
  dwarf->SetLocalScale(0.5f);
  auto pool = New<SimplePool>();
  for (int32_t life = 0; life < 3; ++life) {
    auto copy = pool->Rent(original);
    EXPECT_EQ(copy->LocalScale().x, 1);
    copy->SetParent(dwarf.get());  // it keeps its size in the world
    pool->Return(copy);
  }
}

TEST_F(SceneHelpersTest, ADelayedReturnComesInItsTimeUnlessThePoolIsCleared) {
  auto original = Node::Create("Spark");
  auto pool = New<SimplePool>();
  auto early = pool->Rent(original), late = pool->Rent(original);
  early->SetActive(true);
  late->SetActive(true);
  pool->ReturnDelay(early, 1);
  pool->ReturnDelay(late, 2);
  engine.Play(1.5);
  EXPECT_FALSE(early->IsSelfActive());
  // Clearing destroys the copy that waits in the pool, so its handle turns false, and drops the
  // pending return: late is still active at 2.5 s although it was due at 2 s.
  pool->Clear();
  engine.Play(1);
  EXPECT_FALSE(early);
  EXPECT_TRUE(late->IsActive());
}

TEST_F(SceneHelpersTest, APoolIsFilledUpOverFramesAndShrinks) {
  auto pool = New<PoolTransform>(Node::Create("Spark"));
  pool->Return(pool->Rent());
  pool->PreloadAsync(10, 4).Forget();
  // One copy waits already and the first four are made at once. The 10 is the total to reach, not
  // a number to add, or 11 would wait in the end.
  EXPECT_EQ(pool->Waiting(), 5);
  pool->StartShrinkTimer(10);
  // The checks come at 9, 18, 27 and 36 s and the shrinks at 10, 20 and 30 s, so one shrink lies
  // between two checks. The last one leaves the single remaining copy alone.
  for (int32_t waiting : {10, 3, 1, 1}) {
    engine.Play(9);
    EXPECT_EQ(pool->Waiting(), waiting);
  }
}

// The root's own name does not count, and nothing is looked for below a match, so the node under
// near is missing. The search goes down the first branch before it turns to the next child, which
// puts deep ahead of near.
TEST_F(SceneHelpersTest, ASearchTakesOneMatchFromEachChild) {
  auto root = Node::Create("hit"), branch = Node::Create("branch", *root);
  auto deep = Node::Create("hit", *branch), near = Node::Create("hit", *root);
  Node::Create("hit", *near);
  auto isHit = [](const Node& node) { return node.Name() == "hit"; };
  EXPECT_EQ(TransformExtensions::FirstChildOrDefault(*root, isHit), deep);
  EXPECT_THAT(TransformExtensions::FindAll(*root, isHit), testing::ElementsAre(deep, near));
}

TEST(Texture2DExtension, AHalvedPictureBlendsBetweenColumns) {
  Bitmap picture(4, 4, Color::Hex(0));
  for (int y = 0; y < 4; ++y) picture.Set(2, y, Color());
  Texture2DExtension::Resize(picture, 0.5f);
  ASSERT_EQ(picture.Width, 2);
  EXPECT_EQ(picture.At(0, 1).R, 0);
  // Column 1 of the result stands for columns 2 and 3, of which only one is filled, hence the
  // half.
  EXPECT_NEAR(picture.At(1, 1).R, 0.5f, 0.01f);
}

TEST_F(SceneHelpersTest, LayersSlowAHastenedGameButNeverBelowItsNormalSpeed) {
  using Speed = TimeScaleController;
  // The lowest layer caps the base speed. The layer of 0.5 is ignored rather than raised to 1:
  // once "a" is gone the speed is 2, not 1. A forced scale outlasts the removal of a layer and
  // ends with RestoreAll, which keeps the base.
  std::pair<void (*)(), float> steps[] = {{[] { Speed::AddTimeScale("a", 1); }, 1},
                                          {[] { Speed::SetBaseScale(2); }, 1},
                                          {[] { Speed::AddTimeScale("b", 0.5f); }, 1},
                                          {[] { Speed::RestoreTimeScale("a"); }, 2},
                                          {[] { Speed::AddTimeScale("c", 1.5f); }, 1.5f},
                                          {[] { Speed::ForceSetTimeScale(0); }, 0},
                                          {[] { Speed::RestoreTimeScale("c"); }, 0},
                                          {Speed::RestoreAll, 2},
                                          {[] { Speed::SetBaseScale(1); }, 1}};
  for (auto [step, scale] : steps) {
    step();
    EXPECT_EQ(Time::Scale(), scale);
  }
}

TEST(PathSmoothing, RoundsACornerAndKeepsTheEnds) {
  const std::vector<Vec3> corner{{0, 0, 0}, {2, 0, 0}, {2, 0, 1}};
  struct Row {
    SmoothType type;
    size_t points, probe;
    Vec3 there;
  };
  // For Simple, steps of 0.5 make 4 + 2 segments, thus 7 points, with the corner at index 4.
  // Moving it halfway to the middle of its neighbours gives x = 1.875, and a second pass 1.8125.
  // Bezier and OffsetSimple swing out to negative z, while CurvedNonuniform passes through the
  // corner.
  for (auto row : {Row{SmoothType::Simple, 7, 4, {1.8125f, 0, 0.1875f}},
                   {SmoothType::Bezier, 9, 2, {1, 0, -0.15f}},
                   {SmoothType::OffsetSimple, 4, 1, {2, 0, -0.2f}},
                   {SmoothType::CurvedNonuniform, 8, 4, {2, 0, 0}}}) {
    SCOPED_TRACE(ToText(row.type));
    SimpleSmoothPathModifier modifier{.iterations = row.type == SmoothType::Simple ? 2 : 1, .maxSegmentLength = 0.5f};
    auto path = modifier.Apply(corner, row.type);
    // This must stop the row on a wrong size, since the probe below indexes the path.
    ASSERT_EQ(path.size(), row.points);
    EXPECT_EQ(path.front(), corner.front());
    EXPECT_EQ(path.back(), corner.back());
    EXPECT_LT(Distance(path[row.probe], row.there), 1e-5f);
  }
}
