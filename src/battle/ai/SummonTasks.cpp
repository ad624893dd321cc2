#include "battle/ai/AiTypes.h"
#include "battle/ai/NcAction.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "engine/core/Routine.h"
#include "engine/core/TypeRegistry.h"

/// Lets an enemy call its summons, unless enough of them live. A call that has begun is made even where the tree has
/// turned to something else; where that comes back to it first, it begins anew.
class NcSummonAction : public NcAction {
public:
  int32_t LimitSummonCount = 3;
  FIELDS(LimitSummonCount)

protected:
  virtual Routine CoSummon(Handle<GoCharacterEnemy> enemy) = 0;

  /// Calls at the motion's moment for it, or after a motion that has none or was cut short.
  Routine CallInMotion(std::function<void()> call) {
    bool called = false;
    Subscription moment = Animation().OnSummon().SubscribeOnce(this, [&] {
      called = true;
      call();
    });
    co_await Animation().SummonAsync();
    if (!called) call();
  }

private:
  void OnExecute() final {
    auto enemy = Enemy();
    if (!enemy || enemy->CurrentSummonMonsterCount() >= LimitSummonCount) return EndAction();
    if (_call) _call->Stop();
    _call = StartRoutine(SummonAndEnd(enemy, RunNumber()));
  }

  Routine SummonAndEnd(Handle<GoCharacterEnemy> enemy, uint32_t run) {
    co_await CoSummon(enemy);
    EndRun(run);
  }

  Handle<Routine::State> _call;
};

/// Around itself.
class NcSummon : public NcSummonAction {
public:
  float AnimationSpeed = 1;
  FIELDS(AnimationSpeed)

private:
  Routine CoSummon(Handle<GoCharacterEnemy> enemy) override {
    Animation().SetSummonSpeed(AnimationSpeed);
    return CallInMotion([enemy] { enemy->SummonAsync().Forget(); });
  }
};

class NcSummonByCoordinate : public NcSummonAction {
public:
  bool WithoutMotion = false;   ///< They come before the motion, not in it.
  std::vector<Vec2> Positions;  ///< Shares of the field's width and depth.
  FIELDS(WithoutMotion, Positions)

private:
  Routine CoSummon(Handle<GoCharacterEnemy> enemy) override {
    if (!WithoutMotion) co_return co_await CallInMotion([=, this] { enemy->SummonAsync(Places()).Forget(); });
    co_await enemy->SummonAsync(Places());
    co_await Animation().SummonAsync();
  }

  List<Vec3> Places() const {
    List<Vec3> places;
    for (Vec2 share : Positions)
      places.Add(BattleManager::Instance()->Util()->NormalizePositionToWorldPosition(share, true));
    return places;
  }
};

class NcSummonWithoutMotion : public NcSummonAction {
  Routine CoSummon(Handle<GoCharacterEnemy> enemy) override {
    enemy->SummonAsync().Forget();
    co_return;
  }
};

void AddSummonTasks(TypeRegistry& types) { types.Add<NcSummon, NcSummonByCoordinate, NcSummonWithoutMotion>(); }
