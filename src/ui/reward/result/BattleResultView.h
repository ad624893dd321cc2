/*
 * Declares the card shown after a battle and the piece for a single reward. Both pass the clicks
 * of their inner widgets on as observables and decide nothing themselves: the owner fills the
 * card, waits for it to come in and reacts to restart or lobby.
 */
#pragma once
#include <memory>

#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/item/UserItemModel.h"
#include "engine/animation/AnimationClipPlayer.h"
#include "engine/render/gpu/Texture.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/RawImage.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "ui/kit/icons/EquipIconView.h"
#include "ui/kit/icons/ItemIconView.h"

/// A piece of equipment or an item.
class BattleResultViewRewardItem : public Component {
  Handle<ItemIconView> _itemIcon;
  Handle<EquipIconView> _equipIcon;
  FIELDS(_itemIcon, _equipIcon)

public:
  Task<> InitializeAsync(Ref<UserEquipModel> equip);
  Task<> InitializeAsync(Ref<UserItemModel> item);
  // Relays the equipment icon, which is hidden once an item was set, so a listener has to pick the
  // stream that fits the overload called.
  Observable<>& OnClickEquip() { return _equipIcon->OnClick(); }
  Observable<>& OnClickItem() { return _itemIcon->OnClick(); }
};

/// A card with a picture of a battle and its figures. Its owner listens to its buttons.
class BattleResultView : public Component {
public:
  /// Ends when the card has come in.
  Task<> InitializeAsync(bool isClear, std::shared_ptr<const Texture> screenShot, int32_t playTimeSec,
                         int32_t damageCount, int32_t enemyKill);
  // Switches the node off without an animation; InitializeAsync switches it on again.
  Task<> HideAsync();
  Observable<>& OnClickRestart() { return ButtonClickEventHelper::OnClickEvent(_restartButton); }
  Observable<>& OnClickLobby() { return ButtonClickEventHelper::OnClickEvent(_lobbyButton); }

private:
  Handle<Text> _textPlayTime, _textDamageCount, _textEnemyKill;
  Handle<RawImage> _screenShotImage;
  Handle<AnimationClipPlayer> _animation;
  Handle<BattleResultViewRewardItem> _rewardItemTemplate;
  // InitializeAsync leaves exactly one of the two active.
  Handle<Node> _clearMark, _loseMark;
  Handle<Button> _restartButton, _lobbyButton;
  FIELDS(_textPlayTime, _textDamageCount, _textEnemyKill, _screenShotImage, _animation, _rewardItemTemplate, _clearMark,
         _loseMark, _restartButton, _lobbyButton)
};
