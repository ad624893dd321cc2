/*
 * Hands small behaviour-tree snippets, written as XML, to characters standing in a MindField and
 * checks what follows: shots, warning guides, positions, effects, damage and summoned enemies. Put
 * places a character, then either Do runs the snippet and returns the seconds it took, calling an
 * optional probe along the way, or Give starts it and leaves the clock to Play, PlayUntil and
 * Step. Most tests walk a table of snippets and print the failing one. Where cases share a field,
 * what one case leaves behind is where the next begins, so their order matters.
 */
#include "battle/ai/MindField.h"
#include "battle/character/Sparring.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/missile/MissileShooter.h"
#include "battle/root/BattleManager.h"
#include "battle/root/IBattleScreen.h"
#include "battle/view/WarningAttackGuides.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/core/Format.h"
#include "engine/physics/Collider.h"
#include "engine/render/components/LineRenderer.h"
#include "engine/render/components/ParticleSystem.h"
#include "engine/scene/Layers.h"
#include "engine/trees/TreeRunner.h"
#include "master/define/AttackEnums.h"
#include "master/define/E_Localize.h"

TEST(TreeTasks, ConditionsMeasureTheFieldAsItIs) {
  MindField field;
  auto goblin = field.Put("Goblin", {0, 0, 4});
  // A third of the health is about 33 percent. That is above 30, so the plain check fails, while
  // EqualTo takes 33 as 30 but not as 25: it compares with some slack.
  goblin->Status()->SetHp(goblin->Status()->MaxHp() / 3);
  field.Play(1);
  const std::pair<const char*, bool> cases[] = {
      {R"(<NcCheckHp HpPercent="30"/>)", false},
      {R"(<NcCheckHp HpPercent="30" checkType="EqualTo"/>)", true},
      {R"(<NcCheckHp HpPercent="25" checkType="EqualTo"/>)", false},
      {R"(<NcCheckEnemyCount Count="1" checkType="EqualTo"/>)", true},
      {R"(<NcCheckEnemyCount Count="1"/>)", false},
      {R"(<NcCheckDistanceClosestEnemy Distance="3.9"/>)", false},
      {R"(<NcCheckDistanceTarget distance="3.5"/>)", true},  // between the bodies
      {R"(<NcCheckDistanceTarget Target="MyTeam" distance="99"/>)", false},
      {R"(<NcCheckDistanceAttackRange addDistance="2.5"/>)", true},
      {R"(<NcCheckDistanceAttackRange/>)", false},
      {R"(<NcCheckTime Time="0.5"/>)", false},
      {R"(<NcCheckPlayTime Time="30"/>)", true},
      {R"(<NcCheckLos offset="0 1 0"/>)", true},
      {"<NcIsWallInFront/>", false},
      {"<NcIsDamaged/>", false},
      {"<NcCanPetSkill/>", false},
      {"<NcCanAttack/><NcIsExistTarget/>", true}};
  // All cases look at one field and one goblin, so a condition may measure but must not change
  // anything, or the later rows would judge a different scene.
  for (auto [condition, holds] : cases) EXPECT_EQ(field.Holds(*goblin, condition), holds) << condition;

  // The wall goes up after the table because it reverses two of its answers. It stands between the
  // goblin at 4 and the hero in the middle, about 2 ahead of the goblin, so a CheckDistance of 1.5
  // falls short of it.
  field.BuildWall(2);
  EXPECT_FALSE(field.Holds(*goblin, R"(<NcCheckLos offset="0 1 0"/>)"));
  EXPECT_TRUE(field.Holds(*goblin, "<NcIsWallInFront/>"));
  EXPECT_FALSE(field.Holds(*goblin, R"(<NcIsWallInFront CheckDistance="1.5"/>)"));
}

TEST(TreeTasks, AttacksFireAsOftenAsTheySay) {
  struct Case {
    const char* Nodes;
    // Equal bounds demand an exact number. Only the two-second attack loop gets a range, from 2 to
    // 4.
    size_t Least, Most;
  };
  // The timed rows follow from their spacing. LifeTime 1 with ShotDelay 0.35 fits shots at 0, 0.35
  // and 0.7, and the next at 1.05 is too late. TimeMax 1.4 with a repeat of 0.5 fits 0, 0.5 and
  // 1.0.
  for (auto [nodes, least, most] :
       {Case{"<NcAttackForEnemy/>", 1, 1},
        {R"(<NcAttackForEnemy EndToShootEvent="true" SkillIndex="2"/>)", 3, 3},
        {"<NcShootTarget/><NcShootClosestEnemy/><NcShootForward/>", 3, 3},
        {R"(<NcShootForwardCombo AttackCount="3" AttackDelay="0.1"/>)", 3, 3},
        {"<NcShootWithoutMotion/>", 1, 1},
        {R"(<NcShootWithoutMotion LifeTime="1" ShotDelay="0.35"/>)", 3, 3},
        {R"(<NcSkillLoop TimeMin="1.4" TimeMax="1.4" ShootRepeatTime="0.5"/>)", 3, 3},
        {R"(<NcWarningLineShoot SkillIndex="2"/>)", 3, 3},
        {R"(<Parallel EndsBy="FirstEnd"><NcAttackLoop Time="2"/><NcAttackNormal AddDistance="9"/></Parallel>)", 2, 4},
        {R"(<NcSpecialAnimation/><NcHeal TargetTeam="Self"/><NcTimeEffect TimeEffect="none"/>)", 0, 0}}) {
    MindField field;
    auto chief = field.Put("GoblinChief", {0, 0, 5});
    // The probe throws the count away: it is called for the sake of counting while the snippet
    // runs, and the number is read further down.
    EXPECT_LT(field.Do(*chief, nodes, [&] { field.CountShots(); }), 4.5f) << nodes;
    // Another second and a half lets late shots arrive, and shows up a task that goes on firing
    // after it has ended.
    field.ShotsWithin(1.5f);
    EXPECT_GE(field.CountShots(), least) << nodes;
    EXPECT_LE(field.CountShots(), most) << nodes;
  }
}

TEST(TreeTasks, MovesEndWhereTheyShould) {
  struct Case {
    const char* Nodes;
    float Nearest, Farthest;  // from the hero, who stood 4 away
  };
  // Each move runs with both step settings against the same bounds, so where it ends must not
  // depend on how coarse the steps are.
  for (int32_t steps : {60, 12}) {
    // The bounds start from the 4 between goblin and hero. A retreat of 2 ends near 6, a vertical
    // jump lands where it began, and StopByDistance 3.5 moves nobody, since the gap between the
    // bodies is already smaller than that.
    for (auto [nodes, nearest, farthest] : {Case{"<NcRunToTargetByPath/>", 0.8f, 1.5f},
                                            {R"(<NcRunToTargetByPath StopByDistance="3.5"/>)", 3.99f, 4.01f},
                                            {R"(<NcRunToTargetByPath StopTime="0.5"/>)", 2.3f, 2.9f},
                                            {"<NcMoveToClosestEnemy/>", 0.7f, 1.2f},
                                            {"<NcMoveToTargetDirecton/>", 1.4f, 2},
                                            {R"(<NcRunBackward RunDistance="2"/>)", 5.6f, 6.4f},
                                            {R"(<NcRunawayFromTarget StopByDistance="6"/>)", 6, 6.5f},
                                            {R"(<NcRunForward RunDistance="150"/>)", 1.2f, 2.5f},
                                            {R"(<NcJumpTarget DistanceMin="0.5" DistanceMax="0.5"/>)", 1.7f, 2.1f},
                                            {"<NcJumpVertical/>", 3.99f, 4.01f},
                                            {R"(<NcBackJump DistanceMin="2" DistanceMax="2"/>)", 5.9f, 6.4f},
                                            {R"(<NcDash TargetDirection="true"/>)", 2.3f, 3},
                                            {"<NcDirectMoveTarget/>", 0.5f, 1.8f},
                                            {R"(<NcDirectMoveByCoordinate Coordinate="0.5 0.4"/>)", 1, 3.5f},
                                            {R"(<NcMoveByCoordinate Coordinate="0.5 0.6"/>)", 1, 3.5f}}) {
      MindField field(steps);
      auto goblin = field.Put("Goblin", {0, 0, 4});
      field.Do(*goblin, nodes);
      // A short rest after the task exposes a goblin that slides on after its move is reported as
      // done.
      field.Play(0.3);
      // Middle is a fixed point, so the result does not shift if the hero is no longer there, and
      // height is left out.
      const float distance = DistanceXZ(goblin->Position(), field.Middle);
      EXPECT_TRUE(distance >= nearest && distance <= farthest) << nodes << " at " << steps << ": " << distance;
      EXPECT_FALSE(goblin->IsMoving()) << nodes;
      // A jump at the target shows a guide while it lasts, so a move has to clear away its own
      // warning too.
      EXPECT_EQ(field.Guides(), 0) << nodes;
    }
  }
}

TEST(TreeTasks, RoamingLeavesTheSpotAndStaysOnTheField) {
  for (auto nodes : {R"(<NcWalkAround TargetTimeMin="12" TargetTimeMax="12"/>)",
                     R"(<NcWalkAroundPath LifeTime="6" RestTime="0.2" StopByTargetDistance="false"/>)",
                     "<NcJumpAround/>", "<NcDirectMoveAround/>",
                     R"(<NcRunForward IsReflectDirection="true" RunDistance="9000" CheckStopTime="10"/>)"}) {
    MindField field;
    auto goblin = field.Put("Goblin", {3, 0, 3});
    // Mostly sideways with a little forward, so that the reflected charge meets the edge at a
    // slant and not head on.
    goblin->LookAtDirect(goblin->Position() + Vec3(1, 0, 0.3f));
    const Vec3 start = goblin->Position();
    float farthest = 0, offTheField = 0;
    field.Do(*goblin, nodes, [&] {
      const Vec3 place = goblin->Position();
      // The largest distance of the whole run is kept, because a roamer may well be back at its
      // starting point when the task ends.
      farthest = std::max(farthest, DistanceXZ(place, start));
      // A goblin in mid-jump may pass over places where it could not stand, so only its time on
      // the ground counts. On the field the nearest valid position is about where it stands, which
      // gives a distance near 0.
      if (!goblin->IsJump())
        offTheField = std::max(offTheField, DistanceXZ(place, field->Util()->GetNearestPosition(place)));
    });
    EXPECT_GT(farthest, 1.5f) << nodes;
    EXPECT_LT(offTheField, 1.2f) << nodes;
  }
}

TEST(TreeTasks, AWallEndsAChargeTurnsItOrForbidsTheLeap) {
  MindField field;
  auto goblin = field.Put("Goblin", {3, 0, -1});
  field.BuildWall(2);
  // Puts the goblin back at its starting place, facing the wall 3 ahead, so that each charge has
  // the same run-up. Returns the seconds the charge took.
  auto charge = [&](const std::string& options) {
    goblin->GetNode().SetPosition(field.Middle + Vec3(3, 0, -1));
    goblin->LookAtDirect(goblin->Position() + Forward);
    return field.Do(*goblin, "<NcRunForward " + options + "/>");
  };
  EXPECT_LT(charge(R"(IsStopByObstacle="true")"), 0.5f);
  // A charge cut short by the wall must still undo what it switched on for its own duration: the
  // body damage and the lock against being knocked back.
  EXPECT_FALSE(goblin->DamageParam());
  EXPECT_FALSE(goblin->IsKnockBackLock());

  charge(R"(IsReflectDirection="true" CheckStopTime="0.9")");
  // Having started at z -1 and run towards positive z, the goblin can only be below -1 if it
  // turned at the wall and came back past its start.
  EXPECT_LT(goblin->Position().z, field.Middle.z - 1);

  charge(R"(IsStopByObstacle="true")");
  // Run directly and not through the helper, which would move the goblin back. The charge before
  // has left it at the wall, so this one has to reflect without any run-up.
  field.Do(*goblin, R"(<NcRunForward IsReflectDirection="true" EnableBodyDamage="false" CheckStopTime="0.9"/>)");
  EXPECT_LT(goblin->Position().z, field.Middle.z - 1) << "it began against the wall";

  // Only the position is set. The wall is about 0.7 from here, too little room for a backward
  // leap, so the task has to give up at once.
  goblin->GetNode().SetPosition(field.Middle + Vec3(0, 0, 1.3f));
  EXPECT_LT(field.Do(*goblin, "<NcBackJump/>"), 0.05f);
}

TEST(TreeTasks, FacingTurnsAndLocks) {
  MindField field;
  auto goblin = field.Put("Goblin", {0, 0, 4});
  // One goblin goes through all the rows in order. The first locks it to the left, so looking at
  // the target changes nothing; the second releases the lock and the same look turns it to the
  // hero, towards negative z.
  const std::pair<const char*, Vec3> cases[] = {
      {R"(<NcDirectionLock Direction="Left" Enable="true"/><NcLookAtTarget/>)", {-1, 0, 0}},
      {"<NcDirectionLock/><NcLookAtTarget/>", {0, 0, -1}},
      {R"(<NcRandomDirection IsDirect="false"/><NcLookAtClosestEnemy/>)", {0, 0, -1}}};
  for (auto [nodes, facing] : cases) {
    field.Do(*goblin, nodes);
    EXPECT_LT(Distance(goblin->GetNode().Forward(), facing), 0.01f) << nodes;
  }
  field.Do(*goblin, "<NcRandomDirection/>");
  // 0.707 is the sine of 45 degrees: the random direction is a diagonal. The sign is dropped
  // because either side will do.
  EXPECT_NEAR(std::abs(goblin->GetNode().Forward().x), 0.707f, 0.01f);
}

TEST(TreeTasks, WarningsShowForTheirTimeAndGoWithTheirOwner) {
  struct Case {
    const char* Nodes;
    // The highest number of guides seen at one moment, not the number left at the end, which must
    // be 0.
    size_t Guides;
    float Seconds;
  };
  // A forgetting warning does not hold up its tree, so the Wait of 1.7 keeps the tree running
  // until the guide has gone, and the expected time is that of the Wait.
  for (auto [nodes, guides, seconds] : {Case{"<NcWarningGround/>", 1, 1.5f},
                                        {R"(<NcWarningGround IsTargetSelf="true" StartDelayTime="0.1"/>)", 1, 1.35f},
                                        {R"(<NcWarningGround IsForget="true"/><Wait Seconds="1.7"/>)", 1, 1.7f},
                                        {R"(<NcWarningLine LineCount="4" AngleRange="360"/>)", 4, 1},
                                        {R"(<NcWarningTrail WaitTime="0.5"/>)", 1, 1.5f},
                                        {"<NcJumpTarget/>", 1, 1}}) {
    MindField field;
    auto goblin = field.Put("Goblin", {0, 0, 4});
    size_t most = 0;
    EXPECT_NEAR(field.Do(*goblin, nodes, [&] { most = std::max(most, field.Guides()); }), seconds, 0.12f) << nodes;
    EXPECT_EQ(most, guides) << nodes;
    EXPECT_EQ(field.Guides(), 0) << nodes;

    // The same snippet again, but its owner dies 0.2 seconds in, past the start delay of 0.1,
    // while the warning is still due to be shown.
    field.Give(*goblin, nodes);
    field.Play(0.2);
    field.Kill(*goblin);
    field.Play(0.1);
    EXPECT_EQ(field.Guides(), 0) << nodes;
  }
}

// Else the blow would come out of nowhere when it thaws.
TEST(TreeTasks, AWarningStaysForAsLongAsItsOwnerIsFrozen) {
  for (auto warning : {R"(<NcWarningGround IsTargetSelf="true"/>)",
                       R"(<NcWarningGround IsTargetSelf="true" IsForget="true"/><Wait Seconds="1.2"/>)",
                       "<NcWarningLine/>", "<NcWarningTrail/>", "<NcWarningLineShoot/>", "<NcWarningHead/>",
                       "<NcJumpTarget/>", R"(<NcWarningHead IsWait="false"/><Wait Seconds="1.2"/>)"}) {
    SCOPED_TRACE(warning);
    MindField field;
    auto goblin = field.Put("Goblin", {0, 0, 4});
    const size_t bare = goblin->HeadTransformForUI()->Children().size();
    // A head mark is a child of the head transform and not a guide, so both are looked at. The
    // children present beforehand are counted in bare.
    auto isMarked = [&] { return field.Guides() > 0 || goblin->HeadTransformForUI()->Children().size() > bare; };
    field.Give(*goblin, std::string(warning) + "<NcShootWithoutMotion/>");
    field.Play(0.6);
    goblin->SetFreeze(true);
    // Three seconds is longer than the warnings last by themselves, so a mark still there
    // afterwards has been held by the freeze, and the shot has been held with it.
    field.Play(3);
    EXPECT_TRUE(isMarked());
    EXPECT_EQ(field.CountShots(), 0);
    goblin->SetFreeze(false);
    double marked = 0;
    field.PlayUntil([&] {
      // Keeps the last moment at which a mark was seen. The gap from there to the first shot must
      // stay under 0.7 seconds, so that the warning still belongs to the blow.
      if (isMarked()) marked = Time::Now();
      return field.CountShots() > 0;
    });
    EXPECT_LT(Time::Now() - marked, 0.7);
  }
}

TEST(TreeTasks, AFanOfLinesDropsTheRestOfItsStep) {
  MindField field;
  // Standing at -4 the goblin faces the hero along positive z, which makes straight ahead an angle
  // of 0 in the atan2 below.
  auto goblin = field.Put("Goblin", {0, 0, -4});
  field.Give(*goblin, R"(<NcWarningLine LineCount="3" AngleRange="101"/>)");
  field.Play(0.3);
  std::vector<int32_t> tenths;
  for (auto& guide : field.All<WarningAttackGuideLine>()) {
    const Vec3 way = guide->GetNode().GetBelow<LineRenderer>()->WorldBounds().Center() - goblin->Position();
    // Whole tenths of a degree can be compared exactly, where floating-point angles could not.
    tenths.push_back(RoundEven(glm::degrees(std::atan2(way.x, way.z)) * 10));
  }
  // Three lines over 101 degrees have two steps of 50.5, cut down to 50. Starting at -50.5 the
  // lines lie at -50.5, -0.5 and 49.5, so the fan ends a degree early on one side.
  EXPECT_EQ(tenths, (std::vector{-505, -5, 495}));
}

TEST(TreeTasks, TheHeadMarkOutlastsItsTaskButNotItsTime) {
  MindField field;
  auto goblin = field.Put("Goblin", {0, 0, 4});
  auto marks = [&] { return goblin->HeadTransformForUI()->Children().size(); };
  const size_t bare = marks();
  // The mark is set twice within 0.2 seconds, yet one child more than before is expected: the
  // second must not add another beside the first.
  EXPECT_LT(field.Do(*goblin, R"(<Repeat Times="2"><NcWarningHead IsWait="false"/></Repeat>)"), 0.2f);
  EXPECT_EQ(marks(), bare + 1);
  field.Play(1.1);
  EXPECT_EQ(marks(), bare);
}

TEST(TreeTasks, ANewcomerIsToldOnceABattleWhatToDoWhenAMarkLiesUnderTheHero) {
  struct Screen : IBattleScreen {
    int Told = 0;
    Task<> ShowTextAsync(E_Localize text, float, E_FrameColor, bool) override {
      // The comparison adds 1 for the boss hint and 0 for any other text, so other messages do not
      // disturb the count.
      Told += text == E_Localize::Tutorial_BossAttack;
      co_return;
    }
  };
  MindField field;
  auto screen = New<Screen>();
  field.Battle().SetUI(screen);
  auto first = field.Put("Goblin", {0, 0, 4});
  field.Do(*first, R"(<NcWarningHead WarningTime="0.2"/>)");
  EXPECT_EQ(screen->Told, 0) << "there is nothing yet to get away from";
  first->ForceDamage(first->CurrentHp(), {}, false, false);
  auto goblin = field.Put("Goblin", {0, 0, 4});
  field.Give(
      *goblin,
      R"(<Repeat Times="3"><Sequence><NcWarningHead WarningTime="0.2"/><NcWarningGround IsTargetSelf="true" Size="12"/></Sequence></Repeat>)");
  field.PlayUntil([&] { return field.Guides() > 0; });
  field.Play(0.3);
  EXPECT_EQ(screen->Told, 1);
  // Long enough for further rounds of the repeated warning, each of which covers the hero again
  // without the hint being told again.
  field.Play(4);
  EXPECT_EQ(screen->Told, 1);
}

TEST(TreeTasks, SummonsComeOnceAndKeepToTheirLimit) {
  // One call brings a group of three. A second call adds nobody by default, but with
  // LimitSummonCount 4 the three present are still below the limit and a whole group comes, making
  // six: the limit decides whether to call, not how many arrive. The last row shows that a call
  // cut off after 0.1 seconds still brings its group.
  const std::pair<const char*, int32_t> cases[] = {
      {"<NcSummon/><NcSummon/>", 3},
      {R"(<NcSummon/><NcSummonWithoutMotion LimitSummonCount="4"/>)", 6},
      {R"(<NcSummonByCoordinate Positions="1.2 -0.5 | 0.2 0.2"/>)", 2},
      {R"(<NcSummonByCoordinate WithoutMotion="true" Positions="0.2 0.2"/>)", 1},
      {R"(<NcTimeOut timeout="0.1"><NcSummon/></NcTimeOut>)", 3}};
  for (auto [nodes, summons] : cases) {
    MindField field;
    field.Do(*field.Put("WolfAlpha", {0, 0, 5}), nodes);
    field.Play(1.5);
    // The 1 is the wolf itself, which counts among the enemies.
    EXPECT_EQ(field.Enemies(), 1 + summons) << nodes;
  }
}

TEST(TreeTasks, WhoIsTauntedOrStunnedInTheMiddleOfACallSummonsOneGroupNotTwo) {
  // Both deeds land 0.3 seconds into the call. The danger is that the interrupted call still
  // delivers its group and the tree, starting over, calls another.
  const std::pair<const char*, std::function<void(GoCharacterBase&)>> deeds[] = {
      {"taunted", [](auto& boss) { boss.ForceTargetByAI(BattleManager::PlayersHero(), 1); }},
      {"stunned", [](auto& boss) { boss.ApplyTimeEffect(Sparring::Effect("Stun", 0, 1)); }}};
  for (auto& [name, deed] : deeds) {
    MindField field;
    auto wolf = field.Put("WolfAlpha", {0, 0, 5});
    MindField::Give(*wolf, "<NcSummon/>");
    field.Play(0.3);
    deed(*wolf);
    field.Play(4);
    EXPECT_EQ(field.Enemies(), 1 + 3) << name;
  }
}

TEST(TreeTasks, AnEffectMarksEachPlaceWhereSomebodyIsSummoned) {
  MindField field;
  auto wolf = field.Put("WolfAlpha", {0, 0, 5});
  field.Do(*wolf, "<NcSummon/>");
  // Collected straight after the call, before more time passes, since an effect that has played
  // out could no longer be found.
  const auto effects = Scenes::Active()->Top().GetAllBelow<ParticleSystem>();
  for (auto& enemy : field->EnemyManager()->Characters()) {
    auto isThere = [&](auto& effect) { return DistanceXZ(effect->GetNode().Position(), enemy->Position()) < 0.5f; };
    EXPECT_TRUE(enemy == wolf || std::ranges::any_of(effects, isThere));
  }
}

TEST(TreeTasks, SupportActsAtTheShotAndNotWhenCutShort) {
  MindField field;
  auto healer = field.Put("Goblin", {0, 0, 4}), patient = field.Put("Goblin", {2, 0, 4});
  patient->Status()->SetHp(1);
  const std::string heal = R"(<NcHeal TargetTeam="MyTeam" HealRateInt="250"/>)";
  // The time-out ends the task 0.1 seconds in, before the healing takes place. The wait after it
  // makes sure that nothing arrives late.
  field.Do(*healer, R"(<NcTimeOut timeout="0.1">)" + heal + "</NcTimeOut>");
  field.Play(1.5);
  EXPECT_EQ(patient->CurrentHp(), 1);
  field.Do(*healer, heal);
  // A HealRateInt of 250 restores a quarter of the full health, so the unit is a thousandth. The
  // doubles keep the division from dropping its remainder, and a difference of 1 is allowed for
  // rounding.
  EXPECT_NEAR(double(patient->CurrentHp()), 1 + double(patient->Status()->MaxHp()) / 4, 1);

  field.Do(*healer, R"(<NcTimeEffect TargetTeam="MyTeam" TimeEffect="Rage"/>)");
  EXPECT_EQ(patient->TimeEffect()->CurrentEffects().size(), 1);
}

TEST(TreeTasks, PowerUpsStackAndEachTakesBackItsOwn) {
  MindField field;
  auto goblin = field.Put("Goblin", {0, 0, 4});
  const int64_t attack = goblin->Status()->Atk();
  field.Do(*goblin, "<NcPowerUpAttackByTime/><Wait/><NcPowerUpAttackByTime/>");
  // The first power-up doubles 1 to 2 and so adds 1; the second, a second later, doubles 2 to 4
  // and adds 2. When the first runs out it takes back its 1, leaving 3, and the second then takes
  // its 2, leaving 1. Halving at each end would give 2 in between.
  for (auto [seconds, times] : {std::pair{0.1, 4}, {4.2, 3}, {1, 1}}) {
    field.Play(seconds);
    EXPECT_EQ(goblin->Status()->Atk(), attack * times);
  }
}

TEST(TreeTasks, SwitchesHoldUntilTheyAreSwitchedBack) {
  using Probe = std::function<bool(GoCharacterEnemy&)>;
  // Each row holds the snippet that switches on, the one that switches back, and a probe telling
  // whether it is on. The last probe deals a point of fire damage whenever it is asked and takes a
  // result of 0 as on.
  const std::tuple<const char*, const char*, Probe> cases[] = {
      {"<NcSetBodyDamage/>", R"(<NcSetBodyDamage Enable="false"/>)", [](auto& e) { return bool(e.DamageParam()); }},
      {"<NcPassEnemy/>", R"(<NcPassEnemy Enable="false"/>)",
       [](auto& e) { return e.GetNode().Layer() == Layers::Index("EnemyFixed"); }},
      {R"(<NcChangePhase HideSetting="true"/>)", R"(<NcChangePhase PhaseIndex="0"/>)",
       [](auto& e) { return !e.IsActive() || !e.Collider()->IsEnabled(); }},
      {"<NcActiveBodyObject/>", R"(<NcActiveBodyObject Active="false"/>)",
       [](auto& e) { return e.GetNode().Find("soulfire")->IsActive(); }},
      {R"(<NcChainCharacter Enable="true"/>)", "<NcChainCharacter/>", [](auto& e) { return e.IsChained(); }},
      {"<NcIgnoreDamage/>", R"(<NcIgnoreDamage IgnoreDotDamage="false"/>)",
       [](auto& e) { return e.DamageByManual(New<DamageParameter>(E_DamageType::DotDamage_Fire, 1, nullptr)) == 0; }}};
  for (auto& [on, off, isOn] : cases) {
    MindField field;
    auto boss = field.Put("UndyingBoss", {0, 0, 5});
    field.Put("Goblin", {4, 0, 0});
    // Begins with the state before the tree runs and grows only when the probe changes its answer.
    // A switch that flickers makes the list longer than three, and one that does nothing leaves it
    // at one.
    std::vector<bool> changes{isOn(*boss)};
    const float seconds = field.Do(*boss, Format(R"({0}<Wait Seconds="0.3"/>{1})", on, off), [&] {
      if (isOn(*boss) != changes.back()) changes.push_back(isOn(*boss));
    });
    EXPECT_EQ(changes, (std::vector{false, true, false})) << on;
    EXPECT_LT(seconds, 2) << on;
  }
}

TEST(TreeTasks, ABossWhoseTreeBeginsAnewWhileItRisesCanBeHit) {
  MindField field;
  auto boss = field.Put("UndyingBoss", {0, 0, 5});
  // The boss is hidden first, then its return is cut off after 0.2 seconds. It must not be left
  // half risen, with its collider off or itself inactive.
  field.Do(
      *boss,
      R"(<NcChangePhase HideSetting="true"/><NcTimeOut timeout="0.2"><NcChangePhase PhaseIndex="0"/></NcTimeOut>)");
  EXPECT_TRUE(boss->IsActive() && boss->Collider()->IsEnabled());
}

TEST(TreeTasks, ABossWhoseTreeBeginsAnewWhileItSinksStandsAndVanishesTheNextTime) {
  MindField field;
  auto boss = field.Put("UndyingBoss", {0, 0, 5});
  const std::string vanish = R"(<NcChangePhase HideSetting="true"/>)";
  field.Do(*boss, R"(<NcTimeOut timeout="0.2">)" + vanish + "</NcTimeOut>");
  EXPECT_TRUE(boss->IsActive());
  // Gives anything left over from the broken-off sinking time to show itself before the second
  // attempt.
  field.Play(1.5);
  EXPECT_LT(field.Do(*boss, vanish), 3);
  EXPECT_FALSE(boss->IsActive());
}

TEST(TreeTasks, TargetsAreSetChangedAndForced) {
  MindField field;
  auto near = field.Put("Goblin", {0, 0, 2}), far = field.Put("Goblin", {0, 0, -5});
  GoCharacterHero& hero = *field.Hero();
  field.Do(hero, R"(<NcSetTarget Target="Enemy"/>)");
  EXPECT_EQ(hero.Target().get(), near.get());
  // The first change goes from the near goblin to the far one. With a Prob of -1 the second must
  // do nothing, as it would otherwise swing back to the near one.
  field.Do(hero, R"(<NcChangeTarget TargetTeam="TargetTeam"/><NcChangeTarget TargetTeam="TargetTeam" Prob="-1"/>)");
  EXPECT_EQ(hero.Target().get(), far.get());

  // The range takes in the goblin at 2 and leaves out the one at 5.
  field.Do(hero, R"(<NcForceTarget IntRange="300"/>)");
  EXPECT_TRUE(near->IsForceTargeted());
  EXPECT_FALSE(far->IsForceTargeted());
}

TEST(TreeTasks, ARendezvousWaitsForAllAndForgetsWhoHasLeft) {
  MindField field;
  auto first = field.Put("Goblin", {0, 0, 4}), second = field.Put("Goblin", {2, 0, 4});
  const std::string meet = R"(<NcWaitSync SyncKey="test"/>)";
  // Nobody else comes, so the time-out ends the wait after its default second. The goblin has then
  // left the meeting, and a trace of it there would let the next one finish too early.
  EXPECT_NEAR(field.Do(*first, "<NcTimeOut>" + meet + "</NcTimeOut>"), 1, 0.05f);
  // The second goblin waits a second before it arrives, and the first has to wait just as long.
  // Going round twice shows that the same key can be used again.
  for (int round = 0; round < 2; ++round) {
    field.Give(*second, "<Wait/>" + meet);
    EXPECT_NEAR(field.Do(*first, meet), 1, 0.08f);
    field.Step();
    EXPECT_FALSE(second->Get<TreeRunner>()->IsRunning());
  }
  // NcOnce lets the first pass through to the Wait and fails on the next, which ends the otherwise
  // unlimited repeat after about one second.
  EXPECT_NEAR(field.Do(*first, "<Repeat><Sequence><NcOnce/><Wait/></Sequence></Repeat>"), 1, 0.08f);
}

TEST(TreeTasks, ASkillHurtsAsItsTaskSaysWhateverFiredItBefore) {
  MindField field;
  auto boss = field.Put("NightEater", {0, 0, 6});
  boss->SetTarget(field.Hero());
  // Declared before the subscription so that it outlives it, as the callback writes into this set.
  std::set<int64_t> attacks;
  Subscription shots = boss->MissileShooter()->OnCreate().Subscribe(
      [&](Handle<GoMissileBase> missile) { attacks.insert(missile->DamageParam()->AttackWithDamageRate()); });
  const std::string loop =
      R"(<NcSkillLoop TimeMin="2" TimeMax="2" ShootRepeatTime="0.9" ShootIndex="2" AttackRate="0.6"/>)";
  field.Do(*boss, loop);
  // Takes the values of the first run and leaves the set empty in one go. A size of 1 means that
  // all the missiles of that run carried the same attack.
  const auto before = std::exchange(attacks, {});
  EXPECT_EQ(before.size(), 1u);
  field.Do(*boss, R"(<NcWarningLineShoot AttackIndex="3" SkillIndex="2" AttackRate="0.6"/>)");
  // The shots of the other skill went into the set too and must not be mixed with those of the
  // repeated loop.
  attacks.clear();
  field.Do(*boss, loop);
  EXPECT_EQ(attacks, before);
}

TEST(TreeTasks, EveryBlowOfABossCountsForWhoIsGuardedAgainstBosses) {
  for (auto [boss, nodes] : {
           std::pair{"StormGiant", "<NcAttackForEnemy AttackIndex='4' SpeedRate='2.2'/>"},
           {"StormGiant", "<NcAttackForEnemy/>"},
           {"NightEater", "<NcSkillLoop TimeMin='2' TimeMax='2' ShootRepeatTime='0.9' ShootIndex='2'/>"},
       }) {
    SCOPED_TRACE(nodes);
    MindField field;
    auto enemy = field.Put(boss, {0, 0, 3.5f});
    enemy->SetTarget(field.Hero());
    field.Hero()->OnDamage().Subscribe(field.Hero().get(), [](const DamageInfo& hit) {
      // Hits that name no executor are passed over, since there is nobody whose kind they could
      // carry.
      if (hit.Executor) EXPECT_TRUE(hit.DamageTypes.Contains(E_DamageType::Boss));
    });
    field.Do(*enemy, nodes);
    field.Play(2);
    // Without a single hit the check inside the callback would never run and the test would pass
    // for nothing.
    EXPECT_GT(field.HitsOnHero, 0);
  }
}

TEST(TreeTasks, AHeldSkillIsLetGoAfterItsTime) {
  for (int32_t id : {11, 146, 151, 156, 161}) {
    SCOPED_TRACE(id);
    MindField field;
    auto hero = field.Hero();
    auto foe = field.Put("Goblin", {0, 0, 3});
    foe->Reinforce(1, 100000);
    // At a tenth of the health there is room for a skill that heals to show its effect.
    hero->Status()->SetHp(hero->Status()->MaxHp() / 10);
    hero->DataHero()->ActiveSkills().Clear();
    hero->DataHero()->ActiveSkills().Add(New<DataHeroActiveSkill>(HeroActiveSkillMaster::Get(id), 1));
    hero->UpdateActiveSkills();
    // The lead grows both when the foe loses health and when the hero gains some, so one
    // comparison serves skills that hurt and skills that heal.
    const int64_t lead = hero->CurrentHp() - foe->CurrentHp();

    field.Give(*hero, R"(<NcActiveSkillForHeroAI HoldTimeMin="2" HoldTimeMax="2"/>)");
    // Just short of the hold time of 2 the skill must still be going. The next step then allows it
    // 0.4 seconds to end by itself.
    field.Play(1.9);
    EXPECT_TRUE(hero->IsPlayingSkill());
    field.PlayUntil([&] { return !hero->IsPlayingSkill(); }, 0.4);  // before it would be broken off
    field.Play(0.7);
    EXPECT_GT(hero->CurrentHp() - foe->CurrentHp(), lead);
    EXPECT_FALSE(hero->IsPlayingSkill());
  }
}

TEST(TreeTasks, TheNormalAttackEndsByReachTimeOrMissing) {
  struct Case {
    const char* Options;
    float Seconds;
  };
  MindField field;
  auto goblin = field.Put("Goblin", {0, 0, 8});
  // How long the attack goes on without hitting: at an attack speed of 100 it would be 1.5
  // seconds.
  const float patience = 150 / float(field.Hero()->Status()->AtkSpeed());
  // The goblin at 8 is out of reach, so the plain attack ends at once, and MinActionTime alone
  // holds it for 0.4 seconds. AddDistance 20 brings the goblin into reach; then the stop time of
  // 500 milliseconds ends it, or else the patience worked out above.
  for (auto [options, seconds] : {Case{"", 0},
                                  {R"(MinActionTime="0.4")", 0.4f},
                                  {R"(AddDistance="20" StopTimeMin="500" StopTimeMax="500")", 0.5f},
                                  {R"(AddDistance="20")", patience}}) {
    EXPECT_NEAR(field.Do(*field.Hero(), Format("<NcAttackNormal {0}/>", options)), seconds, 0.06f) << options;
    EXPECT_FALSE(field.Hero()->Animation()->IsAttackNormal());
  }
}

TEST(TreeTasks, WhoeverWasFrozenInAFrenzyGoesOnWithIt) {
  MindField field;
  auto chief = field.Put("GoblinChief", {0, 0, 5});
  field.Give(*chief,
             R"(<Parallel EndsBy="FirstEnd"><NcAttackLoop Time="4"/><NcAttackNormal AddDistance="9"/></Parallel>)");
  field.Play(0.5);
  chief->SetFreeze(true);
  field.Play(1);
  chief->SetFreeze(false);
  field.Play(0.5);
  // Two seconds have gone by, the frozen one included, so the next two still lie within the four
  // of the loop even if the freeze counts towards them.
  EXPECT_GE(field.ShotsWithin(2), 2u);
}

TEST(TreeTasks, WhoeverWasFrozenGoesOnWithALoopingSkill) {
  MindField field;
  auto boss = field.Put("NightEater", {0, 0, 5});
  field.Give(*boss, R"(<NcSkillLoop TimeMin="6" TimeMax="6"/>)");
  const auto strains = [&] { return boss->Animation()->GetAnimator()->CurrentState().Name == NameHash("Strain"); };
  field.Play(2);
  // An assertion that stops the test, because the freeze proves nothing if the boss was not in the
  // looping pose to begin with.
  ASSERT_TRUE(strains());
  boss->SetFreeze(true);
  field.Play(1);
  boss->SetFreeze(false);
  // That makes 4.5 seconds since the start, still inside the skill's 6, so the pose has to be back
  // after the thaw.
  field.Play(1.5);
  EXPECT_TRUE(strains());
  // Now 8.5 seconds have passed, or 7.5 without the frozen one. Either is beyond 6, so the skill
  // must have ended and not be caught in its loop.
  field.Play(4);
  EXPECT_FALSE(strains());
}
