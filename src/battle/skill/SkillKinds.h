#pragma once
#include <functional>
#include <stdexcept>
#include <vector>

#include "engine/core/Ref.h"

/// Which class carries out which type of skill. A file of kinds has one function that adds them; several types may
/// share a class and differ in what its constructor gets:
///
///   void AddDashHandlers(HeroSkillKinds& kinds) {
///     kinds.Add<HeroSkillApplyDashHeal>(E_HeroSkillType::DashSkillHeal, /*isMana*/ false);
///     kinds.Add<HeroSkillApplyDashHeal>(E_HeroSkillType::DashSkillHealMana, /*isMana*/ true);
///   }
template <class Type, class Base>
class SkillKinds {
public:
  template <class Kind, class... Settings>
  void Add(Type type, Settings... settings) {
    if (Has(type)) throw std::logic_error("a type of skill has two classes");
    if (size_t(type) >= _makers.size()) _makers.resize(size_t(type) + 1);
    _makers[size_t(type)] = [settings...]() -> Ref<Base> { return New<Kind>(settings...); };
  }

  bool Has(Type type) const { return size_t(type) < _makers.size() && _makers[size_t(type)]; }
  /// Null for a type without a class.
  Ref<Base> Make(Type type) const { return Has(type) ? _makers[size_t(type)]() : nullptr; }

private:
  std::vector<std::function<Ref<Base>()>> _makers;
};
