#pragma once
#include <set>
#include <string>
#include <vector>

#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"

class UserCharacterModel;
class UserDataModel;

/// After a defeat: what helps most just now, and up to four ways to grow stronger. Only its buttons close it, or in
/// auto battle the time.
class DontGiveUpPopup : public PopupBase {
public:
  enum class Route { EquipUpgrade, Gacha, Ascend, Dungeon, Character, LabAbility };

  struct Advice {
    std::vector<std::string> Lines;  ///< What can be had at once, the strongest first.
    std::set<Route> Ways;  ///< Those of the lines, chests, and of the others that fit the player what finds room.
    int32_t GearSlot = 0;  ///< To which `EquipUpgrade` leads.

    void Add(const std::string& line, Route way);
    /// Unless there are enough.
    void Add(Route way);
  };
  /// `quest` says what the card offers to who wants to grow; it may be empty.
  static Advice Advise(const Ref<UserDataModel>& user, const Ref<UserCharacterModel>& hero,
                       const std::string& quest = "");

  /// Ends when the window has gone and the chosen way has been taken. `reason` says why the battle was lost, if that is
  /// known.
  Task<> ShowAsync(Ref<UserDataModel> user, Ref<UserCharacterModel> userCharacterModel, std::string reason = "",
                   std::string quest = "");
  bool UseBasePopupFrame() const override { return false; }

private:
  static Task<> Take(Route route, int32_t gearSlot);

  Handle<Text> _reason, _advice;
  Handle<Button> _btnEquipUpgrade, _btnGacha, _btnAscend, _btnDungeon, _btnCharacter, _btnLabAbility, _btnClose;
  FIELDS(_reason, _advice, _btnEquipUpgrade, _btnGacha, _btnAscend, _btnDungeon, _btnCharacter, _btnLabAbility,
         _btnClose)
};
