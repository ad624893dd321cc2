#include "battle/ai/AiTypes.h"
#include "battle/ai/NcAction.h"
#include "battle/ai/NcWaitSyncManager.h"
#include "battle/character/CharacterAnimation.h"
#include "engine/core/TypeRegistry.h"
#include "engine/trees/Parameter.h"
#include "engine/trees/TreeDecorator.h"
#include "engine/trees/TreeNode.h"
#include "engine/trees/TreeRunner.h"

ENUM(E_WaitAction, Idle, Special1, Special2)

/// Waits until enough characters have come to a node with the same key; then all go on together.
class NcWaitSync : public NcAction {
public:
  E_WaitAction WaitAction = E_WaitAction::Idle;
  int32_t SyncCount = 2;
  std::string SyncKey = "MonsterKey";
  FIELDS(WaitAction, SyncCount, SyncKey)

private:
  std::string OnInit() override {
    NcWaitSyncManager::Instance().Regist(SyncKey, SyncCount);
    return "";
  }

  void OnExecute() override {
    NcWaitSyncManager::Instance().Wait(SyncKey);
    if (WaitAction != E_WaitAction::Idle) Animation().SpecialAnimationAsync(int32_t(WaitAction)).Forget();
  }

  void OnUpdate() override {
    if (NcWaitSyncManager::Instance().IsSyncComplete(SyncKey)) EndAction();
  }

  void OnStop() override { NcWaitSyncManager::Instance().Leave(SyncKey); }
};

/// Lets its child succeed once, and fails ever after. What is broken off before its end, as by a taunt, begins anew the
/// next time. Without a child it succeeds at its first run.
class NcOnce : public TreeDecorator {
  TreeStatus Tick() override {
    if (_used) return TreeStatus::Failure;
    TreeStatus status = Child() ? Child()->Execute() : TreeStatus::Success;
    _used = status == TreeStatus::Success;
    return status;
  }

  bool _used = false;
};

/// Stops its child and fails when that has run for too long; only in the tree of a character.
class NcTimeOut : public TreeDecorator {
public:
  Parameter<float> timeout = 1;
  FIELDS(timeout)

private:
  TreeStatus Tick() override {
    if (!Child()) return TreeStatus::Optional;
    TreeStatus status = Child()->Execute();
    if (status != TreeStatus::Running || ElapsedTime() < timeout || !Runner().Get<GoCharacterBase>()) return status;
    Child()->Reset();
    return TreeStatus::Failure;
  }
};

void AddFlowTasks(TypeRegistry& types) { types.Add<NcWaitSync, NcOnce, NcTimeOut>(); }
