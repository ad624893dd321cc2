/*
 * Runs the kill announcement as one timed show of label, sound and animation, and toggles the
 * bonus line of the combo.
 */
#include "ui/main/hud/ComboViews.h"

#include "base/screen/UIExtension.h"
#include "base/sound/SoundExtension.h"
#include "battle/root/BattleSound.h"
#include "engine/core/Waits.h"
#include "master/define/E_Localize.h"

Task<> ComboKillView::ShowAsync(int32_t count, std::string desc) {
  _triple->SetActive(count < 4);
  _quadra->SetActive(count == 4);
  _penta->SetActive(count > 4);
  UIExtension::Set(_text, desc);
  GetNode().SetActive(true);
  PlaySe().Forget();
  co_await _animation->PlayAsync();
  // The view may have been destroyed while the clip played, so its node is touched only after this
  // check.
  if (!IsDestroyed()) GetNode().SetActive(false);
}

Task<> ComboKillView::PlaySe() {
  co_await DelayMs(500);
  SoundExtension::PlayBattleSe("se_impact_3", 0.6f);
}

void MonsterComboView::SetBonus(int32_t bonus) {
  _bonusRoot->SetActive(bonus > 0);
  if (bonus > 0) UIExtension::Set(_bonusText, E_Localize::MonsterComboBonus, bonus);
}
