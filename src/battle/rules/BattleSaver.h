#pragma once
#include "engine/core/Task.h"

class BattleManager;
class UserDataModel;

/// One save during a battle. The device gets each; the cloud only now and then, and more seldom while the device rests.
class BattleSaver : public Object {
public:
  explicit BattleSaver(Ref<BattleManager> battle) : _battle(std::move(battle)) {}

  /// With `fakeConnect`, a save that stays on the device shows the connecting sign for a moment all the same.
  Task<bool> SaveRepository(bool showConnect, bool forceServer, bool fakeConnect);
  /// Leaves the hero and the advert buffs as they were last stored.
  void SaveRepositoryWithoutServer();

  /// The account belongs to another server than the one that is played on.
  static bool IsOnWrongServer(const UserDataModel& user);

private:
  bool IsCloudDue() const;
  Task<bool> SaveToCloud(bool showConnect, bool forceServer);

  Ref<BattleManager> _battle;
};
