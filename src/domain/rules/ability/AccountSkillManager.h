#pragma once
#include "engine/core/List.h"

class DataAccountSkill;
class DataCharacterAbility;

/// What the player's subscriptions give, added up.
class AccountSkillManager : public Object {
public:
  /// Starts anew with these skills; null ones are passed over.
  void Initialize(const List<Ref<DataAccountSkill>>& skills);
  /// The same with those of the subscriptions that run now.
  void Renew();
  void Reset();

  int32_t Energy() const { return _totals.Energy; }            ///< On top of the maximum.
  int32_t Coin() const { return _totals.Coin; }                ///< Thousandths.
  int32_t Exp() const { return _totals.Exp; }                  ///< Thousandths.
  int32_t AscendPoint() const { return _totals.AscendPoint; }  ///< Thousandths.
  int32_t PatrolBonus() const { return _totals.PatrolBonus; }
  int32_t PatrolFast() const { return _totals.PatrolFast; }  ///< Further fast patrols.
  bool RemoveAds() const { return _totals.RemoveAds; }
  const List<Ref<DataCharacterAbility>>& Abilities() const { return _abilities; }

private:
  struct Totals {
    int32_t Energy = 0, Coin = 0, Exp = 0, AscendPoint = 0, PatrolBonus = 0, PatrolFast = 0;
    bool RemoveAds = false;
  };
  void ApplySkill(const DataAccountSkill& skill);

  Totals _totals;
  List<Ref<DataCharacterAbility>> _abilities;
};
