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
  /// On the device, at once.
  void SaveRepositoryWithoutServer();

  /// False where the account belongs to another server than the one that is played on. Then the player reads so,
  /// nothing more is written, and the game closes.
  static Task<bool> CheckServerAsync(Ref<UserDataModel> user);

private:
  /// Every save begins with what is live in the battle.
  void WriteBack();
  /// To the device before anything is waited for, and then where it is due.
  Task<bool> WriteAsync(bool showConnect, bool forceServer, bool fakeConnect);
  bool IsWanted() const;
  bool IsCloudDue() const;
  Task<bool> SaveToCloud(bool showConnect, bool forceServer);

  Ref<BattleManager> _battle;
};
