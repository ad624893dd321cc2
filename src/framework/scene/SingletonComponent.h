#pragma once
#include "engine/scene/Component.h"

/// A component of which there is one, made when it is first asked for, on a node of its own that outlives all scenes:
///
///   class Pulse : public SingletonComponent<Pulse> { … };
///   Pulse::Instance().Beat();
///
/// Where somebody has destroyed it, the next call makes another.
template <class T>
class SingletonComponent : public Component {
public:
  static T& Instance() {
    static Handle<T> instance;
    if (!instance) {
      std::string fullName = T().FullTypeName();
      auto node = Node::Create(fullName.empty() ? std::string(TypeName<T>()) : fullName);
      node->KeepAcrossScenes();
      instance = node->template Add<T>();
    }
    return *instance;
  }
};
