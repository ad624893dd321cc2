/*
 * Plays a small skirmish with the real overlay and checks what it draws over the field: health
 * gauges, damage numbers, queued texts and names of goods. The fixture readies camera and overlay,
 * and the tests then spawn views, let time pass and read positions, colours and texts from the
 * nodes. Views come from pools, so several tests hand one back or let it expire and check what the
 * next user gets. All tests share the node in "head" as the spot where things happen, and some
 * move it or swap it for another.
 */
#include "base/device/OptionSaveData.h"
#include "battle/root/BattlePrefabCache.h"
#include "battle/root/IBattleScreen.h"
#include "battle/view/BattleCamera.h"
#include "battle/view/overlay/BattleDamageTextManager.h"
#include "battle/view/overlay/BattleFieldTextView.h"
#include "battle/view/overlay/EnemyHpBars.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "battle/view/overlay/GoDamageText.h"
#include "battle/view/overlay/HeroHpBar.h"
#include "battle/view/overlay/HpGaugeBar.h"
#include "battle/view/overlay/HpGaugeBarOverlap.h"
#include "battle/view/overlay/ScreenArea.h"
#include "battle/view/overlay/ShieldGaugeBar.h"
#include "domain/Player.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "engine/core/Color.h"
#include "engine/core/Palette.h"
#include "engine/render/components/Camera.h"
#include "engine/scene/Component.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Box.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Interface.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "master/define/CharacterEnums.h"
#include "master/stage/EnemyMaster.h"

namespace {
// Lets a test decide at any moment whether something covers the battle.
struct CoveringScreen : IBattleScreen {
  bool Covers = false;
  bool IsCovered() const override { return Covers; }
};

struct FieldOverlayTest : testing::Test {
  using enum BattleDamageTextManager::TextType;

  Player player{{.session = true}};
  // Members are initialized in the order of declaration, so the field must stay above the handles
  // that are looked up in it.
  Handle<Node> field = Prefab::Load("Prefab/Gallery/Skirmish")->CopyTo(Scenes::Permanent()->Top());
  Handle<Camera> camera = field->GetBelow<BattleCamera>()->Camera();
  Handle<FieldOverlay> overlay = field->GetBelow<FieldOverlay>();
  Handle<Node> head = field->Find("hero");
  Ref<CoveringScreen> screen = New<CoveringScreen>();

  // The screen size comes first, since the camera fits its view to it and the overlay is then
  // given that camera. The distances in pixels that the tests expect rest on this setup.
  void SetUp() override {
    Interface::SetScreenSize({1080, 1920});
    field->GetBelow<BattleCamera>()->Initialize(10);
    player.Run(overlay->InitializeAsync(camera, New<BattlePrefabCache>(*field), screen));
    player.Play(1);
  }

  // The grade is asked of a built enemy, so rows are tried in order until one fits. The gauge's
  // owner stands at whatever "head" is at the time of the call. Without a match the owner is
  // empty.
  GaugeOwner Enemy(E_EnemyGrade grade, float rate = 1) const {
    for (auto& row : EnemyMaster::GetList()) {
      if (auto enemy = New<DataCharacterEnemy>(row, 7); enemy->Grade() == grade) return {enemy, head, rate};
    }
    return {};
  }
  // The view's position is already in pixels, so only the head has to be projected. Depth is
  // dropped, as it would distort the distance.
  float PixelsFromHead(const Handle<Component>& view) const {
    return glm::distance(Vec2(view->GetNode().Position()), Vec2(camera->WorldToScreen(head->Position())));
  }
  // Gives the texts in the order of the nodes below the root. Views that rest in the pool are
  // inactive and don't appear.
  std::vector<std::string> Numbers(const char* root = "numbers") const {
    std::vector<std::string> shown;
    for (auto& text : field->Find(root)->GetAllBelow<Text>()) shown.push_back(text->GetText());
    return shown;
  }
};
}  // namespace

TEST_F(FieldOverlayTest, AGaugeThatIsHandedOutAgainKeepsNothingOfItsLastOwner) {
  auto gauge = overlay->SpawnEnemyHp(Enemy(E_EnemyGrade::Normal));
  overlay->SpawnSheildHp(gauge->GetNode(), false)->ShowGrowAnimation();
  gauge->UpdateGauge(0, 0);
  gauge->DieAsync().Forget();
  player.Play(0.1);
  EXPECT_LT(gauge->Get<CanvasGroup>()->Alpha(), 0.9f);
  // The gauge goes back in the middle of its fade. If the fade ran on, it would dim the next
  // owner's gauge, which must be at full alpha half a second later.
  overlay->ReturnHpBar(gauge);

  // Another place for the next owner shows whether the gauge still follows the last one.
  head = field->Find("left");
  EXPECT_EQ(overlay->SpawnEnemyHp(Enemy(E_EnemyGrade::Normal, 0.5f)).get(), gauge.get());
  player.Play(0.5);
  EXPECT_EQ(gauge->Get<CanvasGroup>()->Alpha(), 1);
  EXPECT_EQ(gauge->GetNode().GetBelow<Slider>()->Value(), 0.5f);
  EXPECT_FALSE(gauge->GetNode().GetBelow<ShieldGaugeBar>(true));
  EXPECT_LT(PixelsFromHead(gauge), 1);

  auto supporter = overlay->SpawnHeroHp(Enemy(E_EnemyGrade::Normal));
  // Both changes, the hidden level and the added sub bar, must be undone before a hero's gauge is
  // handed out again.
  supporter->HideLevel();
  supporter->Get<HeroHpBar>()->GetSubBar();
  overlay->ReturnHpBar(supporter);
  auto hero = overlay->SpawnHeroHp(Enemy(E_EnemyGrade::Normal));
  EXPECT_TRUE(hero->GetNode().Find("level")->IsActive());
  EXPECT_FALSE(hero->GetNode().GetBelow<HeroSubGaugeBar>());
}

TEST_F(FieldOverlayTest, OfGaugesThatWouldLieOverEachOtherThatOfWhomWasStruckShows) {
  auto first = overlay->SpawnEnemyHp(Enemy(E_EnemyGrade::Normal));
  auto second = overlay->SpawnEnemyHp(Enemy(E_EnemyGrade::Normal));
  auto whatShows = [&] { return std::pair(first->IsUnfolded(), second->IsUnfolded()); };
  player.Play(1.5);
  // Before any blow it doesn't matter which of the two shows, only that it is exactly one.
  EXPECT_NE(first->IsUnfolded(), second->IsUnfolded());
  // In the third round the first gauge is set to the 0.5 it already has. It must still unfold, so
  // the update itself counts as a blow, not the change in health.
  for (bool isFirst : {true, false, true}) {
    (isFirst ? first : second)->UpdateGauge(0.5f, 1);
    player.Play(1.5);
    EXPECT_EQ(whatShows(), std::pair(isFirst, !isFirst));
  }

  head = field->Find("left");
  auto apart = overlay->SpawnEnemyHp(Enemy(E_EnemyGrade::Normal));
  // With the first gone nothing lies over the second any more, so it unfolds without being struck.
  // The one at "left" never had a rival.
  overlay->ReturnHpBar(first);
  player.Play(0.5);
  EXPECT_TRUE(second->IsUnfolded() && apart->IsUnfolded());
}

TEST_F(FieldOverlayTest, AHerosGaugeGlidesAfterAStepAndJumpsAfterALeap) {
  auto gauge = overlay->SpawnHeroHp(Enemy(E_EnemyGrade::Normal));
  head->SetPosition(head->Position() + Vec3(1, 0, 0));
  player.Play(0.05);
  // A step of one unit is followed gradually, so the gauge is still well behind after 0.05 s. The
  // leap of four units below must be caught up within the same time.
  EXPECT_GT(PixelsFromHead(gauge), 30);
  head->SetPosition(head->Position() + Vec3(4, 0, 0));
  player.Play(0.05);
  EXPECT_LT(PixelsFromHead(gauge), 1);
}

TEST_F(FieldOverlayTest, ABossLosesLayerAfterLayerAtTheTopOfTheScreen) {
  auto gauge = overlay->SpawnEnemyHp(Enemy(E_EnemyGrade::Boss));
  Node& node = gauge->GetNode();
  ASSERT_TRUE(gauge->Get<EnemyBossHpBar>());
  player.Play(0.1);
  EXPECT_EQ(node.LocalPosition(), Vec3(0));

  const Color first = Palette::EnemyHealth, second = Palette::Gold, fifth = Palette::Grade(7), none{0, 0, 0, 0};
  // The boss has ten layers, so rate * 10 splits into full layers and the fill of the front one:
  // 0.95 gives 9.5, hence "x9" and 0.5. At 1.0 the front is empty and the tenth layer shows whole
  // behind it. Colours above the lowest layer repeat, as the front at 9 looks like that at 1. The
  // count vanishes when one full layer or none is left, and below the lowest there is nothing to
  // show.
  for (auto [rate, fill, fore, back, count] : {std::tuple{1.0f, 0.0f, Palette::Grade(4), second, "x10"},
                                               {0.95f, 0.5f, second, fifth, "x9"},
                                               {0.125f, 0.25f, second, first, ""},
                                               {0.05f, 0.5f, first, none, ""}}) {
    SCOPED_TRACE(rate);
    gauge->UpdateGauge(rate, 1);
    EXPECT_NEAR(node.Find("fore")->Get<Slider>()->Value(), fill, 1e-4);
    EXPECT_EQ(node.Find("fore")->Get<Image>()->GetColor(), fore);
    EXPECT_EQ(node.Find("back")->Get<Image>()->GetColor(), back);
    EXPECT_EQ(node.Find("count")->Get<Text>()->GetText(), count);
  }

  auto trace = node.Find("trace")->Get<Slider>();
  // No time passes after the update, so the trace still stands at the previous 0.05 * 10 = 0.5. A
  // heal to 0.09 must lift it to 0.9 at once, or it would lie hidden behind the fill.
  gauge->UpdateGauge(0.01f, 1);
  EXPECT_NEAR(trace->Value(), 0.5f, 1e-4) << "lags behind a loss";
  gauge->UpdateGauge(0.09f, 1);
  EXPECT_NEAR(trace->Value(), 0.9f, 1e-4) << "and jumps with a heal";

  auto shield = overlay->SpawnSheildHp(node, true);
  EXPECT_EQ(shield->Get<Box>()->Size().x, gauge->Get<Box>()->Size().x);
  // The boss's gauge goes back first, so a width left over from it would show on the shield of the
  // small one.
  overlay->ReturnHpBar(gauge);
  auto small = overlay->SpawnEnemyHp(Enemy(E_EnemyGrade::Normal));
  EXPECT_EQ(overlay->SpawnSheildHp(small->GetNode(), false)->Get<Box>()->Size().x, small->Get<Box>()->Size().x);
}

TEST_F(FieldOverlayTest, LayersWithASliderEachDrainOneAfterTheOther) {
  auto node = Prefab::Load("Prefab/UI/Field/LayeredGauge")->CopyTo(overlay->GetNode());
  auto gauge = node->Get<HpGaugeBarOverlap>();
  auto count = node->Find("count")->Get<Text>();
  gauge->Initialize(Enemy(E_EnemyGrade::Boss), false, false);
  EXPECT_EQ(count->GetText(), "x3");

  // Half of three layers is 1.5: the top one empties, the middle one ends at 0.5. The started
  // layer counts too, hence "x2", unlike on the boss's gauge, which counts full ones.
  gauge->UpdateGauge(0.5f, 1);
  player.Play(0.1);
  EXPECT_LT(node->Find("top")->Get<Slider>()->Value(), 1);
  // The middle layer has to wait until the top one has drained, even though the target is known
  // from the start.
  EXPECT_EQ(node->Find("middle")->Get<Slider>()->Value(), 1);
  player.Play(0.5);
  EXPECT_NEAR(node->Find("middle")->Get<Slider>()->Value(), 0.5f, 1e-4);
  EXPECT_EQ(count->GetText(), "x2");
}

TEST_F(FieldOverlayTest, NumbersOfOneSpotCoverNoOtherAndTheirViewsAreUsedAgain) {
  auto texts = overlay->DamageTextManager();
  for (int burst = 0; burst < 3; ++burst) {
    // The long number in the middle would cover its neighbours if they were set at fixed
    // distances.
    for (int number : {1, 2222222, 3}) texts->Spawn(head->Position(), number, false, false);
    texts->Spawn(head->Position(), 4, true, true);
    player.Play(0.2);
    EXPECT_EQ(Numbers(), (std::vector<std::string>{"1", "2222222", "3"}));
    EXPECT_EQ(Numbers("bigNumbers"), std::vector<std::string>{"4"});
    const auto views = field->GetAllBelow<GoDamageText>();
    for (auto& view : views) {
      // Each centre may lie in one area only, the view's own. A second match means that a number
      // is covered.
      EXPECT_EQ(
          std::ranges::count_if(views, [&](auto& other) { return other->Area().Contains(view->Area().Center()); }), 1);
    }
    player.Play(1);
    EXPECT_TRUE(Numbers().empty());
  }
  // Three bursts of four make twelve numbers, yet only four views exist, counting the inactive
  // ones.
  EXPECT_EQ(field->GetAllBelow<GoDamageText>(true).size(), 4u);
}

TEST_F(FieldOverlayTest, NumbersOfHitAfterHitNeverMeetOnTheirWay) {
  auto texts = overlay->DamageTextManager();
  for (int hit = 0; hit < 30; ++hit) {
    SCOPED_TRACE(hit);
    texts->Spawn(hit % 2 ? Damage : SkillDamage, head->Position(), 1000 + hit);
    // Hits come faster than numbers vanish, so older ones are still moving as new ones appear. The
    // check runs after every hit, because two paths could cross at any point.
    player.Play(0.1);
    const auto views = field->GetAllBelow<GoDamageText>();
    for (auto& view : views) {
      EXPECT_EQ(
          std::ranges::count_if(views, [&](auto& other) { return other->Area().Contains(view->Area().Center()); }), 1);
    }
  }
}

TEST_F(FieldOverlayTest, InACrowdOfNumbersNewHitsAreAddedToThoseThatStandThere) {
  auto texts = overlay->DamageTextManager();
  for (int hit = 0; hit < 20; ++hit) texts->Spawn(head->Position(), 100, false, false);
  for (int miss = 0; miss < 3; ++miss) texts->Spawn(Evasion, head->Position(), "MISS");
  player.Play(0.1);
  // Two hits keep their own number and the third number gathers the other 18 * 100. Words can't be
  // added up, so three misses show as a single one.
  EXPECT_EQ(Numbers(), (std::vector<std::string>{"100", "100", "1800", "MISS"}));
}

TEST_F(FieldOverlayTest, AThickCrowdOfHitsOfAllKindsLeavesFewNumbersAndLosesNoDamage) {
  auto texts = overlay->DamageTextManager();
  const auto dealt = {Damage, Critical, SkillDamage, CriticalSkill, SuperCritical, SuperCriticalSkill};
  for (int round = 0; round < 5; ++round) {
    for (auto kind : dealt) texts->Spawn(kind, head->Position(), 10);
    texts->Spawn(PlayerDamage, head->Position(), 1);
  }
  player.Play(0.1);
  int32_t sum = 0, count = 0;
  for (auto layer : {"numbers", "bigNumbers"}) {
    for (auto& number : Numbers(layer)) sum += std::stoi(number), ++count;
  }
  // Five rounds of six tens and a one make 305. The sum runs over both layers, since the kind of
  // hit decides where its number stands.
  EXPECT_EQ(sum, 305);
  EXPECT_LE(count, 6);
}

TEST_F(FieldOverlayTest, QueuedTextsComeOneAtATimeForEachSourceAndHiddenOnesAreLost) {
  auto texts = overlay->DamageTextManager();
  for (int32_t heal : {1, 2, 3}) texts->SpawnQueue(1, Heal, Vec3(0), "+{0}", heal);
  texts->SpawnQueue(2, RecoveryMana, Vec3(0), "+{0}", 9);
  player.PlayUntil([&] { return !Numbers().empty(); });
  // The first text of each source comes at once, so source 2 doesn't wait behind the three heals
  // of source 1.
  EXPECT_EQ(Numbers(), (std::vector<std::string>{"+1", "+9"}));
  player.Play(0.15);
  EXPECT_EQ(Numbers().size(), 4u);
  player.Play(1);

  // Either reason alone must suppress texts. The option belongs to a shared instance, so it has to
  // be set back before other tests use it.
  for (bool* reason : {&screen->Covers, &OptionSaveData::Instance()->HideDamage}) {
    *reason = true;
    texts->Spawn(Evasion, Vec3(0), "MISS");
    texts->SpawnQueue(1, Heal, Vec3(0), "+{0}", 1);
    player.Play(0.1);
    *reason = false;
    // Time passes with the reason gone, to show that the queued text was dropped and not merely
    // held back.
    player.Play(0.1);
    EXPECT_TRUE(Numbers().empty());
  }
}

TEST_F(FieldOverlayTest, ABurstOfHealsIsToldInAMomentAndInFull) {
  auto texts = overlay->DamageTextManager();
  for (int32_t heal = 0; heal < 100; ++heal) texts->SpawnQueue(1, Heal, Vec3(0), "+{0}", 7);
  texts->SpawnQueue(1, RecoveryMana, Vec3(0), "+{0}", 1);
  // Far too short for a hundred texts one by one, so waiting heals must be merged: 100 * 7 + 1 =
  // 701. The mana keeps its own "+1".
  player.Play(0.35);
  const auto numbers = Numbers();
  int32_t sum = 0;
  for (auto& number : numbers) sum += std::stoi(number);
  EXPECT_EQ(sum, 701);
  EXPECT_EQ(std::ranges::count(numbers, "+1"), 1) << "mana is no health";
}

TEST_F(FieldOverlayTest, TheNextStageShowsItsOwnQueuedTextsAndNoneOfTheLast) {
  auto texts = overlay->DamageTextManager();
  texts->SpawnQueue(1, Heal, Vec3(0), "+{0}", 1);
  texts->ClearQueues();
  texts->SpawnQueue(1, Heal, Vec3(0), "+{0}", 2);
  player.Play(0.2);
  EXPECT_EQ(Numbers(), std::vector<std::string>{"+2"});
}

TEST_F(FieldOverlayTest, NamesOfGoodsThatLieTogetherStandAboveEachOther) {
  // Corner 0 gives the lower edge of the text and corner 1 the upper, so each name must start
  // where the one before ends, give or take a pixel.
  auto low = [](const Handle<BattleFieldTextView>& name) {
    return name->GetNode().GetBelow<Text>()->GetBox().Corners()[0].y;
  };
  std::vector<Handle<BattleFieldTextView>> names;
  for (auto text : {"Gems x3", "Rubies x2", "Iron Chest"}) names.push_back(overlay->SpawnFieldTextView(head, text));
  player.Play(0.1);
  for (size_t i = 1; i < names.size(); ++i) {
    EXPECT_GE(low(names[i]), names[i - 1]->GetNode().GetBelow<Text>()->GetBox().Corners()[1].y - 1) << i;
  }

  // The line of one that is gone is free again.
  const float second = low(names[1]);
  overlay->ReturnFieldTextView(names[1]);
  auto next = overlay->SpawnFieldTextView(head, "Feather");
  player.Play(0.1);
  EXPECT_NEAR(low(next), second, 1);
}

TEST_F(FieldOverlayTest, NamesOfGoodsThatLieSideBySideCoverNoneOfTheOthers) {
  std::vector<Handle<BattleFieldTextView>> names;
  // The names are much wider than the steps of 0.4 between the goods, and the mixed depths keep
  // the order of spawning from matching the order on the screen.
  for (float depth : {0.0f, -0.5f, 0.5f, 0.25f}) {
    const Handle<Node> goods = Node::Create("goods", *field);
    goods->SetPosition(head->Position() + Vec3(0.4f * float(names.size()), 0, depth));
    names.push_back(overlay->SpawnFieldTextView(goods, "Minstrel's Token x1"));
  }
  player.Play(0.1);
  for (size_t i = 0; i < names.size(); ++i) {
    for (size_t j = 0; j < i; ++j) EXPECT_FALSE(ScreenArea::Overlap(names[i]->Area(), names[j]->Area())) << i << j;
  }
}
