/*
 * Fills in the title, message and sign, adds a confirm button that the back key presses too, then
 * shows the window and waits for its end. That comes by the button or, with a countdown, when the
 * time is up.
 */
#include "ui/kit/dialogs/ContentsOpenPopup.h"

#include "base/App.h"
#include "base/sound/SoundManager.h"
#include "engine/core/Waits.h"
#include "engine/ui/input/BackKey.h"
#include "engine/ui/input/LateTaps.h"
#include "engine/ui/paint/SpriteAtlas.h"
#include "framework/assets/IAssetLoader.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

Task<> ContentsOpenPopup::ShowAsync(std::string contents, std::string message, int32_t autoClose) {
  SetTitle(Localize::Get(E_Localize::SYSTEM_POPUP_TITLE_DEFAULT));
  _message->SetText(message);
  // Without the atlas the sign is left as it is and the window still opens.
  if (auto signs = co_await App::Loader()->LoadAsync<SpriteAtlas>("SpriteAtlas/ContentsIcon"))
    _sign->SetSprite(signs->Find(contents));
  auto button = (co_await AddBottomButtonAsync({Localize::Get(E_Localize::SYSTEM_POPUP_CONFIRM)}))->Button();
  ButtonClickEventHelper::SetCloseSound(button);
  BackKey::Register(button);
  if (autoClose > 0) CountDown(autoClose);
  App::Sound()->PlaySe("se_unlock");

  LateTaps::Rest();  // it may come between two taps of a player who is on the way to a tab
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

void ContentsOpenPopup::CountDown(int32_t seconds) {
  auto tell = [this](int32_t left) { _countdown->SetText(Localize::GetWithArgs(E_Localize::AutoCloseFormat, left)); };
  _countdown->GetNode().SetActive(true);
  tell(seconds);
  // Ticks count from 0: with 5 seconds the text starts at 5, tick 0 makes it 4 and tick 4 makes it
  // 0. A later tick can't take it below 0. Text and closing run on the same clock.
  Interval(1, Clock::Real).Subscribe(this, [=](int64_t tick) { tell(std::max(0, seconds - int32_t(tick) - 1)); });
  AddCloseTask(Delay(float(seconds), Clock::Real), -1);
}
