#pragma once
#include "engine/core/TypeName.h"
#include "engine/trees/ActionTask.h"
#include "engine/trees/ConditionTask.h"
#include "engine/trees/TreeRunner.h"

/// A task for one kind of character: `class Howl : public AgentAction<Wolf>` reaches it by `Agent()`. The agent is that
/// component of the runner's node; on a node without one the task fails with a report.
template <class AgentType, class Base>
class AgentTask : public Base {
protected:
  AgentType& Agent() const {
    if (!_agent && !_agent.IsDestroyed()) [[unlikely]] {
      _agent = this->Runner().template Get<AgentType>();
      if (!_agent) throw std::runtime_error("this task needs a " + std::string(TypeName<AgentType>()));
    }
    return *_agent;
  }

private:
  mutable Handle<AgentType> _agent;
};

template <class AgentType>
using AgentAction = AgentTask<AgentType, ActionTask>;
template <class AgentType>
using AgentCondition = AgentTask<AgentType, ConditionTask>;
