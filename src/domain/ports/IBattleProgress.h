#pragma once
#include "domain/ports/Port.h"
#include "engine/core/List.h"
#include "engine/core/Task.h"

class DataRewardItem;
class UserCharacterModel;
class UserPetModel;

/// What the rules ask of the running battle: `co_await IBattleProgress::Current().SaveToCloud()`. Without one they save
/// on the device, and nothing else happens.
class IBattleProgress : public Port<IBattleProgress> {
public:
  /// Writes the session's models back and saves; to the cloud too where that is due or forced. False where the cloud
  /// didn't take it.
  virtual Task<bool> SaveRepository(bool showConnect, bool forceServer, bool fakeConnect);
  /// At once and for the player to see: after what was paid for, or can't be had twice.
  Task<bool> SaveToCloud() { return SaveRepository(true, true, false); }
  /// Unnoticed, and to the cloud only where that is due.
  Task<bool> SaveInPassing() { return SaveRepository(false, false, false); }
  /// Tells the story of a content that has just opened.
  virtual Task<> StoryCheck(bool ignoreAutobattle) { co_return; }
  /// Counts an item that was granted for the event pass which collects it, if there is one.
  virtual void AddEventItem(int32_t itemId, int64_t value) {}
  /// What the active ascension passes have just gained. It is granted already, and only to be shown.
  virtual List<Ref<DataRewardItem>> GetAscendEventItems() { return {}; }
  /// Puts the hero and its pets, of which empty slots are null, on the field anew and redraws what shows them.
  virtual Task<> ReloadHeroAsync(Ref<UserCharacterModel> hero, List<Ref<UserPetModel>> pets) { co_return; }
};
