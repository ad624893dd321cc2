#pragma once
#include <string>

#include "engine/core/Ref.h"
#include "engine/core/Task.h"

enum class E_LabApplyType : int32_t;
class DataPay;
class IconLoader;
struct LabAbilityMaster;

/// One level of a group of the lab, with its price.
class DataLabAbility : public Object {
public:
  explicit DataLabAbility(const Ref<LabAbilityMaster>& master);

  const Ref<LabAbilityMaster>& Master() const { return _master; }
  E_LabApplyType ApplyType() const { return _applyType; }
  const Ref<DataPay>& Pay() const;

  // A level without texts of its own shows those of its ability.
  std::string Name() const;
  std::string Desc() const;

  const std::string& Icon() const;
  const Ref<::IconLoader>& IconLoader() const;
  void LoadIcon() { LoadIconAsync().Forget(); }
  Task<> LoadIconAsync();

private:
  Ref<LabAbilityMaster> _master;
  E_LabApplyType _applyType;
  mutable Ref<DataPay> _pay;  // made at first use: decks and heroes read the lab without its prices
  mutable Ref<::IconLoader> _iconLoader;
};
