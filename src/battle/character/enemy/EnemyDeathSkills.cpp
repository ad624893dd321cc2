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
#include "master/stage/EnemySpecialSkillMaster.h"

/// It vanishes, and a ring of others stands in its place.
class EnemySpecialSkillDestroyClone : public EnemyCloningSkill {
  void Apply(GoCharacterEnemy& enemy) override {
    enemy.SetCustomDieAnimation([]() -> Task<> { co_return; });
    AtDeathBegin([this] {
      if (BeginCloning()) CloneAsync(Ring(), 500).Forget();
    });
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

/// A last shot at the hero, from where it fell.
class EnemySpecialSkillDestroyMissile : public EnemySpecialSkillHandler {
  void Apply(GoCharacterEnemy&) override {
    MakeShooter(true);
    AtDeathBegin([this] { ActiveSkillAsync().Forget(); });
  }

  Task<> ActiveSkillAsync() {
    const Shot shot = PrepareShot(1);
    if (Row().TimeValue > 0) co_await DelayMs(RoundEven(Row().TimeValue * 1000));
    ShootAtHero(shot);
  }
};

/// In place of its death it blinks inside a warning circle, then fires.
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
    enemy.SetCustomDieAnimation([self = Ref(this)] { return self->ActiveSkillAsync(); });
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

/// Swells and bursts.
class EnemySpecialSkillBomb : public EnemyCountdownSkill {
  Task<> ActiveSkillAsync() override {
    Enemy().Animation()->SetTrigger("ReadyToExplode", false);
    if (!co_await CountDownAsync()) co_return;
    co_await Enemy().Animation()->SetTriggerAsync("Explode");
    if (IsSameLife()) ShootAtHero(PrepareShot(Thousandths(Row().CustomValue2)));
  }
};

Ref<EnemySpecialSkillHandler> MakeEnemyDeathSkill(E_EnemySpecialSkill kind) {
  switch (kind) {
    case E_EnemySpecialSkill::DestroyClone: return New<EnemySpecialSkillDestroyClone>();
    case E_EnemySpecialSkill::DestroyMissile: return New<EnemySpecialSkillDestroyMissile>();
    case E_EnemySpecialSkill::DestroyExplosion: return New<EnemySpecialSkillDestroyExplosion>();
    case E_EnemySpecialSkill::Bomb: return New<EnemySpecialSkillBomb>();
    default: return nullptr;
  }
}
