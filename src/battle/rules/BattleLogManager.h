#pragma once
#include "battle/rules/BattleLogData.h"
#include "engine/core/Subject.h"

class BattleManager;
class GoCharacterHero;

/// Notes what befalls the heroes in a battle, for whoever looks into a fault. It is never saved.
class BattleLogManager : public Object {
public:
  explicit BattleLogManager(BattleLogData data = {}) : _data(std::move(data)) {}

  void Start(BattleManager& manager);
  void Stop() { _dispose.Dispose(); }
  void Log(BattleLogType type, std::string log, int64_t targetId, int64_t value);
  /// Notes how the controlled hero stands.
  void AddMapInfo();

  const BattleLogData& LogData() const { return _data; }
  std::string ToString() const { return _data.ToString(); }
  std::string ToCsv() const { return _data.ToCsv(); }

private:
  void Watch(Handle<GoCharacterHero> hero);

  Handle<BattleManager> _manager;
  BattleLogData _data;
  Subscriptions _dispose;
};
