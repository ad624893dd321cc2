#pragma once
#include <vector>

#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/league/DataPVPScore.h"
#include "domain/data/league/DataPvpBattle.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/scene/Component.h"
#include "engine/ui/Box.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/mode/PvpDifficultyMaster.h"
#include "ui/kit/RowCopies.h"
#include "ui/kit/icons/CharacterIconView.h"

/// One difficulty, with the points that it is worth.
class LeagueBattleConfirmPopupItem : public Component {
  Handle<Text> _text, _desc, _point;
  Handle<Button> _button;
  FIELDS(_text, _desc, _point, _button)

public:
  void Initialize(const PvpDifficultyMaster& difficulty);
  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_button); }
};

/// Sets an opponent beside the player, and asks how strong they shall be.
class LeagueBattleConfirmPopup : public PopupBase {
public:
  /// Null for no battle. `pvpResult` is that against this opponent since the last refresh, or null.
  Task<Ref<PvpDifficultyMaster>> ShowAsync(Ref<UserCharacterModel> userCharacterModel,
                                           Ref<DataPvpBattleEntity> targetPlayer, Ref<PvpResult> pvpResult);
  /// The last cell is the shadow's. A touch on a hero tells more of it.
  static void IconSetting(const std::vector<Handle<CharacterIconView>>& views,
                          const List<Ref<DataCharacterHero>>& heroes);

private:
  void ShowEarlierResult(const Ref<PvpResult>& result);

  RowCopies<LeagueBattleConfirmPopupItem> _listItems;

  std::vector<Handle<CharacterIconView>> _playerIcons, _targetIcons;
  Handle<Text> _myBattleRate, _enemyBattleRate, _selectedDifficult;
  Handle<LeagueBattleConfirmPopupItem> _template;
  Handle<Box> _scroll;
  Handle<Node> _lock;
  Handle<Button> _close;
  FIELDS(_playerIcons, _targetIcons, _myBattleRate, _enemyBattleRate, _selectedDifficult, _template, _scroll, _lock,
         _close)
};
