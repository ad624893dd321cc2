/*
 * Fills the result card of a battle and plays its entrance, and sets up reward pieces that show
 * either an equipment icon or an item icon. The figures and the picture are set before the
 * animation, so the card comes in complete.
 */
#include "ui/reward/result/BattleResultView.h"

#include "base/screen/UIExtension.h"
#include "engine/core/Format.h"
#include "engine/ui/Box.h"

Task<> BattleResultViewRewardItem::InitializeAsync(Ref<UserEquipModel> equip) {
  // Both icons are switched in either overload, so a piece can change kind.
  UIExtension::SetActive(_itemIcon, false);
  UIExtension::SetActive(_equipIcon, true);
  return _equipIcon->InitializeAsync(equip->DataEquip());
}

Task<> BattleResultViewRewardItem::InitializeAsync(Ref<UserItemModel> item) {
  UIExtension::SetActive(_itemIcon, true);
  UIExtension::SetActive(_equipIcon, false);
  return _itemIcon->InitializeAsync(item);
}

Task<> BattleResultView::InitializeAsync(bool isClear, std::shared_ptr<const Texture> screenShot, int32_t playTimeSec,
                                         int32_t damageCount, int32_t enemyKill) {
  GetNode().SetActive(true);
  _clearMark->SetActive(isClear);
  _loseMark->SetActive(!isClear);
  _screenShotImage->SetTexture(screenShot);
  auto frame = _screenShotImage->Get<Box>();
  // Keeps the width and fits the height: 600 wide with a picture of 1920 by 1080 gives 337.5.
  // Without a picture the height stays.
  if (screenShot) frame->SetHeight(frame->Size().x * float(screenShot->Size().y) / float(screenShot->Size().x));

  // Minutes run on past the hour: 3725 seconds give 62 and 05.
  UIExtension::SetWithAutoFont(_textPlayTime, Format("{0:D2}분{1:D2}초", playTimeSec / 60, playTimeSec % 60));
  UIExtension::SetWithAutoFont(_textDamageCount, Format("{0}회", damageCount));
  UIExtension::SetWithAutoFont(_textEnemyKill, Format("{0}마리", enemyKill));
  UIExtension::SetActive(_rewardItemTemplate, false);
  co_await _animation->PlayAsync();
}

Task<> BattleResultView::HideAsync() {
  GetNode().SetActive(false);
  co_return;
}
