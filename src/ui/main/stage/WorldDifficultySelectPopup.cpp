/*
 * Lets the player pick a difficulty by button and hands back its number. ShowAsync sets up the
 * buttons, then waits for a choice that ConfirmAsync has let through. A refused question leaves
 * the popup open for another tap.
 */
#include "ui/main/stage/WorldDifficultySelectPopup.h"

#include "base/App.h"
#include "domain/session/PlaySession.h"
#include "engine/core/Format.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/define/E_Contents.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

Task<int32_t> WorldDifficultySelectPopup::ShowAsync(Ref<UserDataModel>) {
  SetTitle(Localize::Get(E_Localize::WorldDifficultySelectPopupTitle));
  SetOutsideToucheClose(false);
  HideBottomButtonContainer();

  int32_t maxDifficulty = PlaySession::IsUnlock(E_Contents::DifficultyHard) ? 1 : 0;
  Completion<int32_t> choice;
  for (int32_t difficulty = 0; difficulty < std::ssize(_buttons); ++difficulty) {
    auto& button = _buttons[difficulty];
    button->GetNode().SetActive(difficulty <= maxDifficulty);
    ButtonClickEventHelper::OnClickEvent(button).Subscribe(this, [=]() -> Task<> {
      if (co_await ConfirmAsync(difficulty, maxDifficulty)) choice.Set(difficulty);
    });
  }

  // The buttons already answer while the popup is still opening, so the wait is taken up first.
  Task<int32_t> chosen = choice.Wait();
  co_await PopupBase::ShowAsync();
  int32_t difficulty = co_await chosen;
  co_await HideAsync();
  co_return difficulty;
}

Task<bool> WorldDifficultySelectPopup::ConfirmAsync(int32_t difficulty, int32_t maxDifficulty) {
  const std::string none = "None";
  std::string question = none;
  if (difficulty < maxDifficulty) {
    question = Localize::Get(E_Localize::WorldDifficultySelectWarning, none);
  } else if (difficulty > 0) {
    question = Localize::Get(Format("WorldDifficultySelectInfo_{0}", difficulty), none);
  }
  // "None" stands for a missing text, and then no question is put. With a maximum of 1, difficulty
  // 0 brings the warning and 1 asks WorldDifficultySelectInfo_1; with a maximum of 0, difficulty 0
  // passes at once.
  if (question == none || question.empty()) co_return true;
  co_return co_await PopupExtension::ShowYesNoText(App::Popup(), question);
}
