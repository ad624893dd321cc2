/*
 * Shows a popup whose buttons each end it with a number, and returns that number once the popup is
 * hidden. The derived popups fill their texts and register the paid way, then call AskAsync, which
 * adds the plain way and the closing and does the waiting. The caller acts on the answer; nothing
 * is spent here.
 */
#include "ui/modes/dungeon/StartConfirmPopups.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/data/timer/DataContentsControl.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/session/PlaySession.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/ContentsControlMaster.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Contents.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/price/CurrencyView.h"

// All ways to close are registered before the popup is shown and waited for. A derived class must
// therefore add its own before it calls this.
Task<int32_t> StartConfirmPopup::AskAsync(Ref<UserItemModel> needItem) {
  UIExtension::LoadIcon(_itemIcon, needItem->Data());
  CurrencyView::ShowAbove(*this, needItem->Data());
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btnStart).First(), 0);
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);

  co_await PopupBase::ShowAsync();
  const int32_t way = co_await WaitInputAsync();
  co_await HideAsync();
  co_return way;
}

Task<int32_t> BattleStartConfirmPopup::ShowAsync(Ref<DataWorld> world, Ref<UserItemModel> needItem) {
  const std::string difficulty = Localize::Get(Format("WorldDifficulty_{0}", world->Difficulty()));
  auto content = App::Session()->Contents()->GetContentsControl(E_Contents::BattleTimeAccel);
  UIExtension::Set(_title, E_Localize::SurvivorWorldTextFormat, world->World(), world->StageIndex());
  UIExtension::Set(_tip, E_Localize::BattleStartConfirmTip,
                   GlobalConfigMaster::GetInt(E_GlobalConfig::BattleTimeAccelStageLimit), content->Master()->Param1,
                   difficulty);
  UIExtension::Set(_desc, E_Localize::BattleStartConfirmDesc, world->World(), world->StageIndex(), difficulty);

  // Only an unlocked content makes the paid button close the popup with 1.
  auto& presses = ButtonClickEventHelper::OnClickEvent(_btnPaid);
  if (content->IsUnlock()) {
    AddCloseTask(presses.First(), 1);
  } else {
    // While it is locked, a press only explains why. It is a lasting subscription rather than
    // First(), so the popup stays open and each further press explains it again.
    presses.Subscribe(this, [content] { return PopupExtension::ShowOkText(App::Popup(), content->Message()); });
  }
  return AskAsync(needItem);
}

Task<int32_t> FastClearConfirmPopup::ShowAsync(std::string title, Ref<UserItemModel> needItem) {
  UIExtension::Set(_title, std::move(title));
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_btnPaid).First(), 1);
  return AskAsync(needItem);
}
