/*
 * Puts a hero through random runs of blows and checks that nothing of them sticks. The fixture
 * draws both what happens and how long to wait from one seeded generator, so a seed replays the
 * same story. The test reads the state, lets four things happen, plays on until their effects have
 * worn off, then expects steady attacks and the same state again.
 */
#include <gtest/gtest.h>

#include <map>
#include <random>

#include "battle/Field.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/effects/TimeEffectManager.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/character/status/CharacterStatusHero.h"
#include "battle/skill/HeroSkillManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/data/attack/DataTimeEffect.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/skill/DataHeroActiveSkill.h"
#include "engine/animation/Animator.h"
#include "master/attack/TimeEffectMaster.h"
#include "master/define/E_TimeEffect.h"
#include "master/hero/HeroActiveSkillMaster.h"

namespace {
/// A hero before a foe that harms nobody and never falls, to whom anything may happen at any moment.
class Ordeal : public Field {
public:
  explicit Ordeal(uint32_t seed) : Field({.sample = E_SamplePlayer::Late, .waves = false}), _dice(seed) {
    Hero()->HeroSkillManager()->Reset();
    auto foe = Spawn("Goblin", Hero()->Position() + Vec3(0, 0, 4));
    foe->Reinforce(0.0001f, 1e9f);
    foe->Status()->SetNoDieMode();
    Play(1);
  }

  /// Does one thing, and says which.
  std::string Happen() {
    // Cast is listed twice among the eleven entries, so it comes up in 2 of 11 draws and every
    // other one in 1 of 11.
    static const std::pair<std::string, void (Ordeal::*)()> blows[] = {
        {"hold", &Ordeal::Hold},    {"knock", &Ordeal::Knock}, {"throw", &Ordeal::Throw},    {"dash", &Ordeal::Dash},
        {"cast", &Ordeal::Cast},    {"cast", &Ordeal::Cast},   {"drag", &Ordeal::Lead},      {"death", &Ordeal::Fall},
        {"weapon", &Ordeal::Rearm}, {"break", &Ordeal::Break}, {"control", &Ordeal::Control}};
    auto& [name, blow] = blows[_dice() % std::size(blows)];
    (this->*blow)();
    // Waits 0 to 0.55 seconds, short enough for the next blow to land while this one is still at
    // work.
    Play(0.05 * Roll(12));
    return name;
  }

  int32_t BlowsIn(double seconds) {
    int32_t count = 0;
    // The handler refers to the local count, so it must be disposed of before the method returns.
    auto counting = Hero()->OnNormalAttackStart().Subscribe([&](auto&&...) { ++count; });
    Play(seconds);
    counting.Dispose();
    return count;
  }

  // Flags are stored as 0 or 1, so under the test's tolerance of 0.01 a flipped flag fails just as
  // a changed number does. Of the position only the height is kept, since dashes and knocks may
  // rightly leave the hero elsewhere.
  std::map<std::string, double> State() const {
    auto& status = *Hero()->StatusHero();
    return {{"speed", status.MoveSpeed()},
            {"attack speed", status.AtkSpeed()},
            {"attack", status.Atk()},
            {"reduction", status.DamageReduceRate()},
            {"pace of motions", Hero()->Animation()->GetAnimator()->Speed()},
            {"height", Hero()->Position().y},
            {"invincible", Hero()->IsInvincibility()},
            {"held", Hero()->IsCantControlState()},
            {"casting", Hero()->IsPlayingSkill()},
            {"can be hit", Hero()->Collider()->IsEnabled()}};
  }

private:
  // Gives 0 to below - 1. The bound must be above zero, as it is the divisor.
  int32_t Roll(int32_t below) { return int32_t(_dice() % uint32_t(below)); }
  Vec3 Aside() { return {float(Roll(7) - 3), 0, float(Roll(7) - 3)}; }

  void Hold() {
    // Filtered once and shared by all seeds. The kind is asked of an effect built from the row,
    // hence the throwaway object.
    static const auto holds = TimeEffectMaster::GetList().Where(
        [](auto& row) { return TimeEffectManager::IsCC(DataTimeEffect(row, 1, nullptr, 0).EffectType()); });
    Hero()->ApplyTimeEffect(New<DataTimeEffect>(holds[Roll(holds.Count())], 1, nullptr, 0));
  }
  void Knock() { Hero()->KnockbackProcess(Aside(), 0.5f, 0.15f).Forget(); }
  void Throw() { Hero()->Throw(Hero()->Position() + Aside(), 0.5f); }
  void Dash() { Hero()->Dash(Hero()->Position() + Aside(), 1).Forget(); }
  void Cast() {
    auto rows = HeroActiveSkillMaster::GetList();
    auto skill = New<DataHeroActiveSkill>(rows[Roll(rows.Count())], 1);
    Hero()->StatusHero()->ResetMana();
    Hero()->SkillAsync(skill).Forget();
    // The skill is held for 0 to 0.9 seconds, and the release must name the same skill that was
    // started.
    Play(0.1 * Roll(10));
    Hero()->ActiveSkillTouchUp(skill);
  }
  void Lead() { Drag({float(Roll(5) - 2), 1}, 0.1 * Roll(5)); }
  void Fall() {
    // Deals exactly the health that is left. The revival follows 0 to 2.7 seconds later within the
    // same blow, so the next one finds a living hero.
    Hero()->ForceDamage(Hero()->CurrentHp(), {}, false, false);
    Play(0.3 * Roll(10));
    Run(Battle().PlayerManager()->ReviveAsync(1, false));
  }
  void Rearm() { Hero()->ChangeWeaponAsync(Hero()->DataHero()->DataEquipWeapon()).Forget(); }
  void Break() { Hero()->ForceStopActiveSkill(); }
  void Control() {
    Hero()->ControlOff();
    Play(0.1 * Roll(5));
    Battle().PlayerManager()->ControlOn();
  }

  std::mt19937 _dice;
};
}  // namespace

TEST(Ordeal, LeavesAHeroWhoFightsAsBefore) {
  for (uint32_t seed = 1; seed <= 25; ++seed) {
    Ordeal ordeal(seed);
    auto before = ordeal.State();
    std::string story = "seed " + std::to_string(seed) + ":";
    for (int32_t blow = 0; blow < 4; ++blow) story += " " + ordeal.Happen();
    // Set only after the blows, so that a failure shows the whole story.
    SCOPED_TRACE(story);
    ordeal.Play(20);  // the longest effect wears off
    EXPECT_GT(ordeal.BlowsIn(5), 3);
    auto after = ordeal.State();
    for (auto& [name, value] : before) EXPECT_NEAR(after[name], value, 0.01) << name;
  }
}
