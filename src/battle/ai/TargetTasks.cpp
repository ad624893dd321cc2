#include "battle/ai/AiTypes.h"
#include "battle/ai/NcAction.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattleUtil.h"
#include "battle/stage/teams/ITeamManager.h"
#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "engine/core/TypeRegistry.h"
#include "engine/ui/widgets/Effect.h"
#include "master/define/CharacterEnums.h"

/// Where there is nobody of the kind, the character has no target afterwards.
class NcSetTarget : public NcAction {
public:
  E_TargetForAI Target = E_TargetForAI::Player;
  FIELDS(Target)

private:
  void OnExecute() override {
    if (Target != E_TargetForAI::CurrentTarget) Agent().SetTarget(Choose(Target));
    EndAction();
  }
};

/// By chance takes another target than the present one, where there is any.
class NcChangeTarget : public NcAction {
public:
  E_TargetForAI TargetTeam = E_TargetForAI::Player;
  int32_t Prob = 1000;
  FIELDS(TargetTeam, Prob)

private:
  void OnExecute() override {
    if (Prob >= Random::Shared().Range(0, 1000)) {
      auto other = BattleManager::Instance()->Util()->GetTargetForAI(TargetTeam, Self(), Agent().Target());
      if (other) Agent().SetTarget(other);
    }
    EndAction();
  }
};

/// A taunt: the foes around must go for this character for some seconds.
class NcForceTarget : public NcAction {
public:
  int32_t IntRange = 0;  ///< Hundredths of a unit; 0 is the attack range.
  float Time = 1;
  std::string Effect;  ///< Made one unit across.
  FIELDS(IntRange, Time, Effect)

private:
  void OnExecute() override {
    BattleUtil& util = *BattleManager::Instance()->Util();
    const Vec3 centre = Position();
    const float range = IntRange == 0 ? Agent().AttackRange() : float(IntRange) * 0.01f;
    if (!Effect.empty()) util.CreateEffectAsync(Effect, centre, 2, nullptr, 2 * range).Forget();
    for (auto& foe : util.GetTargetTeamManager(Agent().MyTeam())->Characters().Copy()) {
      if (foe && foe->IsActive() && !foe->IsDie() && Distance(foe->GetNode().Position(), centre) <= range) {
        foe->ForceTargetByAI(Self(), Time);
      }
    }
    EndAction();
  }
};

void AddTargetTasks(TypeRegistry& types) { types.Add<NcSetTarget, NcChangeTarget, NcForceTarget>(); }
