#pragma once
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"

class UserCharacterModel;
class UserDataModel;

/// After a defeat: up to four ways to grow stronger, and a word on those that help most just now. Only its buttons
/// close it, or in auto battle the time.
class DontGiveUpPopup : public PopupBase {
public:
  enum class Route { EquipUpgrade, Gacha, Ascend, Dungeon, Character, LabAbility };

  /// Ends when the window has gone and the chosen way has been taken. `reason` says why the battle was lost, `quest`
  /// what the card offers to who wants to grow; each may be empty.
  Task<> ShowAsync(Ref<UserDataModel> user, Ref<UserCharacterModel> userCharacterModel, std::string reason = "",
                   std::string quest = "");
  bool UseBasePopupFrame() const override { return false; }

  /// Those that help most now, chests, and of the others that fit the player as many as find room, by chance. A hero's
  /// growth helps least, and comes last.
  static std::vector<Route> PickRoutes(const Ref<UserDataModel>& user, const Ref<UserCharacterModel>& hero);

private:
  static Task<> Take(Route route);

  Handle<Text> _reason, _wear, _quest, _picks, _gear, _points, _stats;
  Handle<Button> _btnEquipUpgrade, _btnGacha, _btnAscend, _btnDungeon, _btnCharacter, _btnLabAbility, _btnClose;
  FIELDS(_reason, _wear, _quest, _picks, _gear, _points, _stats, _btnEquipUpgrade, _btnGacha, _btnAscend, _btnDungeon,
         _btnCharacter, _btnLabAbility, _btnClose)
};
