#pragma once

class TypeRegistry;

/// Makes the tasks of the characters' behaviour trees known by their names.
void RegisterAiTypes();

// One for each file of tasks.
void AddAttackTasks(TypeRegistry& types);
void AddShootTasks(TypeRegistry& types);
void AddSkillTasks(TypeRegistry& types);
void AddSummonTasks(TypeRegistry& types);
void AddSwitchTasks(TypeRegistry& types);
void AddTargetTasks(TypeRegistry& types);
void AddConditionTasks(TypeRegistry& types);
void AddFlowTasks(TypeRegistry& types);
void AddWarningTasks(TypeRegistry& types);
void AddGoalMoveTasks(TypeRegistry& types);
void AddWanderTasks(TypeRegistry& types);
void AddRunTasks(TypeRegistry& types);
void AddLeapTasks(TypeRegistry& types);
void AddFacingTasks(TypeRegistry& types);
