#pragma once
#include "domain/ports/Port.h"
#include "domain/ports/SaveWays.h"
#include "engine/core/List.h"

class DataRewardItem;
class UserCharacterModel;
class UserPetModel;

/// What the rules ask of the running battle: `co_await IBattleProgress::Current().SaveToCloud()`. Without one they save
/// on the device, and nothing else happens.
class IBattleProgress : public Port<IBattleProgress>, public SaveWays {
public:
  Task<bool> SaveRepository(bool showConnect, bool forceServer, bool fakeConnect) override;
  /// Tells the story of a content that has just opened.
  virtual Task<> StoryCheck(bool ignoreAutobattle) { co_return; }
  /// What the active ascension passes have just gained. It is granted already, and only to be shown.
  virtual List<Ref<DataRewardItem>> GetAscendEventItems() { return {}; }
  /// Puts the hero and its pets, of which empty slots are null, on the field anew and redraws what shows them.
  virtual Task<> ReloadHeroAsync(Ref<UserCharacterModel> hero, List<Ref<UserPetModel>> pets) { co_return; }
};
