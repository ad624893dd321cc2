#pragma once
#include "master/define/E_Localize.h"

class UserCharacterModel;

/// What the hero's windows do to the hero on the field. Without a field they refuse nothing and rebuild nothing.
struct FightingHero {
  /// Nobody changes clothes in a boss fight or during the automatic battle: the player is told which it is.
  static bool RefusesChange(E_Localize onBossStage = E_Localize::CantCharacterChangeByBossStage,
                            E_Localize inAutoBattle = E_Localize::CantCharacterChangeByAutoBattle);
  static bool IsOnIdleStage();
  /// Puts the model's hero in its place, with the hit points that were left: 1 at the least.
  static Task<> RebuildAsync(Ref<UserCharacterModel> hero);
  /// A frame later the new one dashes and casts by itself again, as far as the options say so.
  static Task<> ResumeAutoPlayAsync();
};
