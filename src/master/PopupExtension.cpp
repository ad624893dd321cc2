/*
 * Shows messages, yes/no questions and errors in popup windows. The overloads turn keys into
 * texts, add the default title and button words, and end in a few coroutines that do the work.
 * Those create a window, fill it, add the buttons, show it, wait for input and hide it, so a
 * caller that awaits them goes on only after the window has closed. Close tasks let a countdown or
 * a condition end that wait without a button.
 */
#include "master/PopupExtension.h"

#include "engine/core/Waits.h"
#include "engine/ui/input/BackKey.h"
#include "framework/popup/PopupManager.h"
#include "framework/popup/PopupPlain.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PassingMessage.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

namespace {
constexpr int32_t messageSize = 42, countdownSize = 32;

std::string Title() { return Localize::Get(E_Localize::SYSTEM_POPUP_TITLE_DEFAULT); }
std::string Confirm() { return Localize::Get(E_Localize::SYSTEM_POPUP_CONFIRM); }

// A size of 0 or less keeps the font size that the loaded component has. The line is returned so
// that its text can be changed later.
Task<Handle<Text>> AddText(Handle<PopupPlain> popup, std::string text, int32_t size = 0) {
  auto line = co_await popup->AddComponentAsync<Text>("PopupText");
  if (size > 0) line->SetFontSize(float(size));
  line->SetText(std::move(text));
  co_return line;
}

/// Gives the window a line that counts the seconds down, and closes it at 0.
Task<> CountDown(Handle<PopupPlain> popup, int32_t seconds) {
  auto textFor = [](int32_t left) {
    return Localize::WithArgs(Localize::Get(E_Localize::AutoCloseFormat, "Auto Close {0}s"), left);
  };
  Completion<> over;
  // Ties the end of the countdown to the window's wait for input. Without it the line would reach
  // 0 and the window stay open.
  popup->AddCloseTask(over.Wait(), -1);
  auto line = co_await AddText(popup, textFor(seconds), countdownSize);
  // With ticks counted from 0, 5 seconds show 4 at the first tick and 0 at the fifth; max keeps
  // later ticks from going below. The lambda holds copies, because this coroutine ends as soon as
  // it has subscribed. The seconds run from here, before the window is shown.
  Interval(1, Clock::Real).Subscribe(popup.get(), [=](int64_t tick) {
    int32_t left = std::max(0, seconds - int32_t(tick) - 1);
    line->SetText(textFor(left));
    if (left == 0) over.Set();
  });
}

/// Until the button is pressed, or something else closes the window.
Task<> ShowUntilConfirmed(Handle<PopupPlain> popup, std::string ok) {
  auto button = (co_await popup->AddBottomButtonAsync({std::move(ok)}))->Button();
  ButtonClickEventHelper::SetCloseSound(button);
  // Comes after the text and the button are in, so the layout counts both. Nobody waits for it.
  popup->RebuildLayoutForTime().Forget();
  co_await popup->ShowAsync();
  // Only now, with the window shown, can the back key press the button.
  BackKey::Register(button);
  co_await popup->WaitInputAsync();
  co_await popup->HideAsync();
}
}  // namespace

// ---- Messages

Task<> PopupExtension::ShowOk(Ref<PopupManager> pm, std::string title, std::string desc, std::string ok,
                              int32_t fontSize, int32_t autoClose) {
  auto popup = co_await pm->CreateAsync<PopupPlain>();
  popup->SetTitle(title);
  co_await AddText(popup, desc, fontSize);
  // Awaits just the setting up of the countdown, not its end. With 0 or less the window stays
  // until it is confirmed.
  if (autoClose > 0) co_await CountDown(popup, autoClose);
  co_await ShowUntilConfirmed(popup, ok);
}

Task<> PopupExtension::ShowLast(Ref<PopupManager> pm, std::string text) {
  auto popup = co_await pm->CreateAsync<PopupPlain>();
  popup->SetTitle(Title());
  co_await AddText(popup, std::move(text), messageSize);
  // Once wouldn't do: a sibling added later would come after this window's frame. So the frame is
  // put last again and again.
  Interval(0, Clock::Real).Subscribe(popup.get(), [frame = popup->Parent()](int64_t) {
    frame->GetNode().SetAsLastSibling();
  });
  co_await ShowUntilConfirmed(popup, Confirm());
}

Task<> ShowPassingMessage(Ref<PopupManager> pm, std::string key, std::function<bool()> isOver) {
  auto popup = co_await pm->CreateAsync<PopupPlain>();
  popup->SetTitle(Title());
  co_await AddText(popup, Localize::Get(key), messageSize);
  // Whichever comes first ends the wait, the button or the condition. It has to be added before
  // the window is shown and waited for.
  popup->AddCloseTask(Until(std::move(isOver)), -1);
  co_await ShowUntilConfirmed(popup, Confirm());
}

Task<> PopupExtension::ShowOk(Ref<PopupManager> pm, std::string key) {
  return ShowOk(pm, Title(), Localize::Get(key), Confirm());
}
// The text is looked up here, so the rest of the way handles only finished texts.
Task<> PopupExtension::ShowOk(Ref<PopupManager> pm, E_Localize key, std::string absent, int32_t autoClose) {
  return ShowOkText(pm, Localize::Get(key, absent), messageSize, autoClose);
}
Task<> PopupExtension::ShowOkText(Ref<PopupManager> pm, std::string text, int32_t fontSize, int32_t autoClose) {
  return ShowOk(pm, Title(), text, Confirm(), fontSize, autoClose);
}

// ---- Questions

static Task<bool> AskAsync(Ref<PopupManager> pm, std::string title, std::string desc, std::string yes, std::string no,
                           std::function<bool()> isOver = nullptr) {
  auto popup = co_await pm->CreateAsync<PopupPlain>();
  popup->SetTitle(title);
  co_await AddText(popup, desc);
  // A question is to be answered by a button, not by a touch beside the window.
  popup->SetOutsideToucheClose(false);

  Handle<PopupButton> yesButton, noButton;
  // The setting changes only the order in which the buttons are added: 0 puts Yes first, other
  // values No. Yes has the id 1 either way, so the answer doesn't depend on it.
  const bool yesFirst = GlobalConfigMaster::GetInt(E_GlobalConfig::ButtonYesNoPosition) == 0;
  if (yesFirst) yesButton = co_await popup->AddBottomButtonAsync({yes, ButtonType::Yes}, 1);
  noButton = co_await popup->AddBottomButtonAsync({no, ButtonType::No});
  if (!yesFirst) yesButton = co_await popup->AddBottomButtonAsync({yes, ButtonType::Yes}, 1);
  ButtonClickEventHelper::SetClickSound(yesButton->Button());
  ButtonClickEventHelper::SetCloseSound(noButton->Button());
  // Going back means No, so it never agrees to anything.
  BackKey::Register(noButton->Button());

  if (isOver) popup->AddCloseTask(Until(std::move(isOver)), -1);
  popup->RebuildLayoutForTime().Forget();
  co_await popup->ShowAsync();
  int32_t id = co_await popup->WaitInputAsync();
  co_await popup->HideAsync();
  // Only the Yes button gives 1. No and a close task, which is added with -1, both come out as
  // false.
  co_return id == 1;
}

Task<bool> PopupExtension::ShowYesNo(Ref<PopupManager> pm, std::string title, std::string desc, std::string yes,
                                     std::string no) {
  return AskAsync(pm, title, desc, yes, no);
}

// The first text is kept and compared with what the function gives later: if "Use 3?" turns into
// "Use 2?" or into nothing, the window closes and the answer is false. The function is called
// repeatedly, so it should change nothing. An empty text at the start opens no window at all.
Task<bool> AskWhileItHolds(Ref<PopupManager> pm, std::function<std::string()> question) {
  const std::string asked = question();
  if (asked.empty()) co_return false;
  co_return co_await AskAsync(pm, Title(), asked, Localize::Get(E_Localize::SYSTEM_POPUP_YES),
                              Localize::Get(E_Localize::SYSTEM_POPUP_NO), [=] { return question() != asked; });
}

Task<bool> PopupExtension::ShowYesNo(Ref<PopupManager> pm, std::string key) {
  return ShowYesNoText(pm, Localize::Get(key));
}
Task<bool> PopupExtension::ShowYesNo(Ref<PopupManager> pm, E_Localize key, std::string absent) {
  return ShowYesNoText(pm, Localize::Get(key, absent));
}
// The one overload by key that brings a title of its own; the others take the default.
Task<bool> PopupExtension::ShowYesNo(Ref<PopupManager> pm, E_Localize titleKey, E_Localize descKey) {
  return ShowYesNo(pm, Localize::Get(titleKey), Localize::Get(descKey), Localize::Get(E_Localize::SYSTEM_POPUP_YES),
                   Localize::Get(E_Localize::SYSTEM_POPUP_NO));
}
Task<bool> PopupExtension::ShowYesNoText(Ref<PopupManager> pm, std::string text) {
  return ShowYesNo(pm, Title(), text, Localize::Get(E_Localize::SYSTEM_POPUP_YES),
                   Localize::Get(E_Localize::SYSTEM_POPUP_NO));
}

// ---- Errors

Task<> PopupExtension::ShowErrorAsync(Ref<PopupManager> pm, std::string key, uint32_t errorCode) {
  // The code is passed twice: as an argument for the text, and as a number for the manager, which
  // shows the window itself.
  return pm->ShowErrorAsync(Title(), Localize::WithArgs(Localize::Get(key), errorCode), errorCode);
}
Task<> PopupExtension::ShowErrorAsync(Ref<PopupManager> pm, E_Localize key, uint32_t errorCode) {
  // Turns the member into its key, so both overloads look the text up in the same way.
  return ShowErrorAsync(pm, ToText(key), errorCode);
}
