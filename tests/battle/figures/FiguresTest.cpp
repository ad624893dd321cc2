/*
 * Plays the animations of the game's figures without a battle and checks which calls their clips
 * make, in which order, and in which state they end. A puppet copies a prefab into the scene and
 * listens on the node of its animator; the tests set animator parameters, let the game run and
 * take the calls heard since the last time. The fixture gathers log warnings throughout, and one
 * left over at the end fails the test.
 */
#include <filesystem>

#include "TestGame.h"
#include "engine/animation/AnimationReceiver.h"
#include "engine/animation/Animator.h"
#include "engine/core/Log.h"
#include "engine/data/Content.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"

namespace {
/// Notes what the clips of its node call, as "Hit 1". Steps are left out.
struct CallsHeard : Component, AnimationReceiver {
  std::vector<std::string> Calls;
  bool CallByName(const AnimationEvent& event) override {
    if (!event.Function.starts_with("Foot")) Calls.push_back(event.Function + " " + std::to_string(event.Int));
    return true;
  }
};

struct Puppet {
  explicit Puppet(const std::string& prefab)
      : Root(Prefab::Load(prefab)->CopyTo(Scenes::Active()->Top())),
        Moves(Root->GetBelow<Animator>()),
        Heard(Moves->GetNode().Add<CallsHeard>()) {}
  ~Puppet() { Root->Destroy(); }

  bool IsIn(const char* state) const { return Moves->CurrentState().Name == NameHash(state); }
  // Empties the list as it hands it over, so each check sees only the calls made since the one
  // before.
  std::vector<std::string> TakeCalls() { return std::exchange(Heard->Calls, {}); }
  /// Whatever carries its body forward meanwhile.
  std::vector<std::string> TakeBlows() {
    auto calls = TakeCalls();
    std::erase_if(calls, [](auto& call) { return call.starts_with("OnMove"); });
    return calls;
  }

  // These three are initialized in the order of declaration, and each is found through the one
  // before it, so they must not be reordered.
  Handle<Node> Root;
  Handle<Animator> Moves;
  Handle<CallsHeard> Heard;
};

std::vector<std::string> FiguresIn(const std::string& folder) {
  std::vector<std::string> paths;
  for (std::filesystem::path file : Content::ListBuiltIn("Prefab/" + folder)) paths.push_back(file.replace_extension());
  // Without this an empty or renamed folder would let the loops over it pass without testing a
  // figure.
  EXPECT_FALSE(paths.empty()) << folder;
  return paths;
}

class Figures : public testing::Test {
protected:
  using Calls = std::vector<std::string>;
  void TearDown() override { EXPECT_EQ(_warnings, Calls{}); }

  TestGame _game{{.Start = Starts::Windows}};
  Calls _warnings;  // among them, nodes that a clip moves and a figure lacks
  // Declared after the list it writes to, so it is destroyed first. The text is copied, as a view
  // need not outlive the call.
  LogListener _listener{[this](LogLevel level, std::string_view text) {
    if (level >= LogLevel::Warning) _warnings.emplace_back(text);
  }};
};
}  // namespace

TEST_F(Figures, EachAttackOfAMonsterOrPetShootsOnceOrSwingsAWeaponAndEnds) {
  // A swing must switch its collision on and then off again; a missing second call would leave the
  // weapon hurting.
  const Calls shot{"OnAttackEvent 0"}, swing{"OnActiveCollision 1", "OnActiveCollision 0"};
  for (auto folder : {"Monster", "Pet"}) {
    for (auto& prefab : FiguresIn(folder)) {
      SCOPED_TRACE(prefab);
      Puppet figure(prefab);
      for (int32_t attack = 1; attack <= 5; ++attack) {
        figure.Moves->SetInt("AttackType", attack);
        figure.Moves->SetTrigger("Attack");
        _game.Wait(2.3);
        const Calls blows = figure.TakeBlows();
        EXPECT_TRUE(blows == shot || blows == swing) << attack << ": " << testing::PrintToString(blows);
        EXPECT_TRUE(figure.IsIn("Locomotion")) << attack;
      }
      figure.Moves->SetTrigger("Summon");
      _game.Wait(1.5);
      EXPECT_EQ(figure.TakeCalls(), Calls{"OnSummonEvent 0"});

      figure.Moves->SetTrigger("Dead");
      figure.Moves->SetBool("IsDead", true);
      // Being hurt after death must not pull the figure out of its dead state.
      figure.Moves->SetTrigger("Damage");
      _game.Wait(1);
      EXPECT_TRUE(figure.IsIn("Dead"));
      // Taken here so that a warning is reported under its own prefab and does not count against
      // the next one.
      EXPECT_EQ(std::exchange(_warnings, {}), Calls{});
    }
  }
}

TEST_F(Figures, EachHeroStrikesThreeBlowsInTurnWithEachWeapon) {
  for (auto& prefab : FiguresIn("Character")) {
    for (std::string weapon : {"Sword", "Dagger", "Axe", "Hammer", "Bow", "Staff"}) {
      SCOPED_TRACE(prefab + " " + weapon);
      Puppet hero(prefab);
      hero.Moves->SetController(AnimatorController::Load("Animator/" + weapon));
      hero.Moves->SetBool("AttackNormal", true);
      // The fourth call shows that the turn wraps round to the first blow. The second of waiting
      // after the release then lets any surplus call arrive, which the exact comparison below
      // would catch.
      _game.WaitUntil([&] { return hero.Heard->Calls.size() == 4; }, 4);
      hero.Moves->SetBool("AttackNormal", false);
      const std::string call = weapon == "Bow" || weapon == "Staff" ? "Shoot " : "Hit ";
      _game.Wait(1);
      EXPECT_EQ(hero.TakeCalls(), (Calls{call + "1", call + "2", call + "3", call + "1"}));
      EXPECT_TRUE(hero.IsIn("Locomotion"));

      hero.Moves->SetInt("SkillLoopType", 2);
      hero.Moves->SetBool("SkillLoop", true);
      hero.Moves->SetTrigger("SkillLoopTrigger");
      _game.Wait(2);
      EXPECT_EQ(std::ranges::count(hero.TakeCalls(), "Hit 10"), 1) << "a held skill is paid for at each call";
    }
  }
}

TEST_F(Figures, AHeroShowsTheFaceWhereverHeHeads) {
  Puppet hero("Prefab/Character/Rowan");
  for (float heading = 0; heading < 360; heading += 30) {
    hero.Root->SetLocalAngles({0, heading, 0});
    _game.Wait(0.6);
    // The gaze must point towards negative z at all twelve headings, even when the root itself is
    // turned the other way.
    EXPECT_LT(hero.Root->Find("gaze")->Forward().z, -0.3f) << heading;
  }
}
