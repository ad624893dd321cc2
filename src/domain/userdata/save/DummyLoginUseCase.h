#pragma once
#include "engine/core/Ref.h"
#include "engine/core/Task.h"

struct UserTeamEntity;

/// Fills `App::Repository()` without any server, for test scenes: from the device's save where there is one, otherwise
/// with a small account. Either way the player has 9999 gems.
class DummyLoginUseCase : public Object {
public:
  Task<> LoginAsync(bool isTestScene = false);

  /// Gives the uid of the new piece.
  uint32_t AddEquip(int32_t equipId);
  void AddItem(int32_t itemId, int32_t count);
  Ref<UserTeamEntity> GetTeam(int32_t index, uint32_t main, uint32_t sub) const;

private:
  bool LoadLocalSave();
  void MakeAccount();
};
