#include <algorithm>

#include "battle/character/CharacterAnimation.h"
#include "battle/character/enemy/EnemyCloningSkill.h"
#include "battle/character/enemy/EnemySpecialSkillHandler.h"
#include "battle/character/enemy/EnemySpecialSkillKinds.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/root/BattleManager.h"
#include "battle/view/ShownGuide.h"
#include "battle/view/WarningAttackGuideManager.h"
#include "engine/core/Waits.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_EnemySpecialSkill.h"
#include "master/stage/EnemySpecialSkillMaster.h"

/// It vanishes, and a ring of `CustomValue1` others stands in its place. A boss falls among them, and is beaten when
/// they are.
class EnemySpecialSkillDestroyClone : public EnemyCloningSkill {
  void Apply(GoCharacterEnemy& enemy) override {
    enemy.SetCustomDieAnimation([this] { return SplitAsync(); });
  }

  Task<> SplitAsync() {
    if (!BeginCloning()) co_return;
    auto cloning = CloneAsync(Ring(), 500);
    if (!Enemy().IsBoss()) co_return;
    co_await Enemy().FallAsync();
    if (!IsSameLife()) co_return;
    Enemy().GetNode().SetActive(false);
    const Clones clones = co_await cloning;
    while (IsSameLife() && std::ranges::any_of(clones, &Clone::IsAlive)) co_await NextFrame();
  }

  std::vector<Vec3> Ring() const {
    std::vector<Vec3> places;
    const Vec3 ahead = Enemy().GetNode().Forward() * 0.5f;
    for (int32_t i = 0; i < Row().CustomValue1; ++i) {
      places.push_back(Enemy().Position() + Rotate(AngleAxis(360 / float(Row().CustomValue1) * float(i), Up), ahead));
    }
    return places;
  }
};

/// A last shot at the hero, from where it falls, `TimeValue` seconds after its death.
class EnemySpecialSkillDestroyMissile : public EnemySpecialSkillHandler {
  void Apply(GoCharacterEnemy& enemy) override {
    MakeShooter(true);
    enemy.AddLastShot([this] { ShootLaterAsync(PrepareShot(1)).Forget(); });
  }

  Task<> ShootLaterAsync(Shot shot) {
    if (Row().TimeValue > 0) co_await DelayMs(RoundEven(Row().TimeValue * 1000));
    ShootAtHero(shot);
  }
};

/// Before its death, or in place of it where it is no boss, it blinks for `TimeValue` seconds inside a warning circle,
/// whose size is `CustomValue1` thousandths, and fires.
class EnemyCountdownSkill : public EnemySpecialSkillHandler {
protected:
  virtual Task<> ActiveSkillAsync() = 0;

  /// False where the enemy has gone meanwhile.
  Task<bool> CountDownAsync() {
    constexpr int32_t blinks = 15;
    const int32_t blinkMs = RoundEven(Row().TimeValue / blinks * 1000);
    ShownGuide circle(BattleManager::Instance()->WaringGuide()->SpawnGround("GroundWarning", Enemy().Position(),
                                                                            Thousandths(Row().CustomValue1)));
    co_await circle.Shown();
    for (int32_t i = 0; i < blinks && IsSameLife(); ++i) {
      Enemy().SetRimLight(i % 2 == 0);
      co_await DelayMs(blinkMs);
    }
    co_return IsSameLife();
  }

private:
  void Apply(GoCharacterEnemy& enemy) final {
    MakeShooter(true);
    enemy.SetCustomDieAnimation([this] { return DieAsync(); });
  }

  Task<> DieAsync() {
    co_await ActiveSkillAsync();
    if (IsSameLife() && Enemy().IsBoss()) co_await Enemy().FallAsync();
  }
};

/// Stands frozen meanwhile.
class EnemySpecialSkillDestroyExplosion : public EnemyCountdownSkill {
  Task<> ActiveSkillAsync() override {
    Enemy().Animation()->Freeze(true);
    if (!co_await CountDownAsync()) co_return;
    ShootAtHero(PrepareShot(1));
    Enemy().Animation()->Freeze(false);
  }
};

/// Swells and bursts, for `CustomValue2` thousandths of its attack.
class EnemySpecialSkillBomb : public EnemyCountdownSkill {
  Task<> ActiveSkillAsync() override {
    Enemy().Animation()->SetTrigger("ReadyToExplode", false);
    if (!co_await CountDownAsync()) co_return;
    co_await Enemy().Animation()->SetTriggerAsync("Explode");
    if (IsSameLife()) ShootAtHero(PrepareShot(Thousandths(Row().CustomValue2)));
  }
};

void AddEnemyDeathSkills(EnemySpecialSkillKinds& kinds) {
  using enum E_EnemySpecialSkill;
  kinds.Add<EnemySpecialSkillDestroyClone>(DestroyClone);
  kinds.Add<EnemySpecialSkillDestroyMissile>(DestroyMissile);
  kinds.Add<EnemySpecialSkillDestroyExplosion>(DestroyExplosion);
  kinds.Add<EnemySpecialSkillBomb>(Bomb);
}
