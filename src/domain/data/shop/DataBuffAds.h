#pragma once
#include <string>

#include "engine/core/Ref.h"

class DataCharacterAbility;
struct BuffAdsMaster;

/// An advert buff at one level. Without a row it has neither name nor ability.
class DataBuffAds : public Object {
public:
  DataBuffAds(int32_t key, int32_t level);
  void UpdateLevel(int32_t level);

  const Ref<BuffAdsMaster>& Master() const { return _master; }
  int32_t Key() const { return _key; }
  const std::string& Name() const { return _name; }
  std::string Desc() const;
  const Ref<DataCharacterAbility>& Ability() const { return _ability; }
  /// The experience that this level needs before the next.
  int32_t NeedExp() const { return _needExp; }
  std::string Icon() const;
  int32_t MaxLevel() const;

private:
  Ref<BuffAdsMaster> _master;
  int32_t _key;
  std::string _name;
  Ref<DataCharacterAbility> _ability;
  int32_t _needExp = 0;
};
