#pragma once
#include "engine/core/Subject.h"

/// An enemy on the field, as the wave that brought it sees it. The wave holds it by `Handle`: one that has gone is
/// dead.
class IWaveMonster {
public:
  virtual bool IsDie() const = 0;
  /// Its death has begun.
  virtual Observable<>& OnDeathBegun() = 0;

protected:
  virtual ~IWaveMonster() = default;
};
