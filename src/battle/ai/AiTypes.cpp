/*
 * Hands the shared registry to each listed function in turn; a new one must join the list to take
 * effect.
 */
#include "battle/ai/AiTypes.h"

#include "engine/core/TypeRegistry.h"

void RegisterAiTypes() {
  for (auto add :
       {AddAttackTasks, AddShootTasks, AddSkillTasks, AddSummonTasks, AddSwitchTasks, AddTargetTasks, AddConditionTasks,
        AddFlowTasks, AddWarningTasks, AddGoalMoveTasks, AddWanderTasks, AddRunTasks, AddLeapTasks, AddFacingTasks}) {
    add(TypeRegistry::Shared());
  }
}
