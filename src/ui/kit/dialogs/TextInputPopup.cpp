/*
 * Runs a prompt for one line as a coroutine. The close button answers with an empty string, and
 * the accept button with the trimmed line once FaultOf finds nothing wrong. AskAsync waits for the
 * first of these, hides the window and returns the line.
 */
#include "ui/kit/dialogs/TextInputPopup.h"

#include "base/App.h"
#include "base/util/ProjectUtilText.h"
#include "engine/core/Utf16.h"
#include "engine/ui/widgets/InputField.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/PopupExtension.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"

Task<std::string> TextInputPopup::AskAsync(ButtonData confirm, bool isConfirmFirst) {
  Completion<std::string> answer;
  auto close = co_await AddBottomCloseButtonAsync();
  auto accept = co_await AddBottomButtonAsync(confirm, 1);
  if (isConfirmFirst) close->GetNode().SetAsLastSibling();
  close->Button()->OnClick().Subscribe(this, [answer] { answer.Set(""); });
  // A faulty line leaves the answer unset, so the window stays open; the focus returns once the
  // message has ended.
  ButtonClickEventHelper::OnClickEvent(accept->Button()).Subscribe(this, [this, answer]() -> Task<> {
    const std::string line = ProjectUtil::TrimInputText(_inputField->GetText());
    const auto fault = FaultOf(line);
    if (!fault) co_return answer.Set(line);
    co_await PopupExtension::ShowOk(App::Popup(), *fault);
    _inputField->Focus();
  });
  // Who ends a line with Return hasn't looked at a price yet.
  if (confirm.Type != ButtonType::Pay)
    _inputField->OnSubmit().Subscribe(this, [accept](const std::string&) { accept->Button()->Click(); });

  SetOutsideToucheClose(false);
  co_await PopupBase::ShowAsync();
  _inputField->Focus();
  const std::string line = co_await std::exchange(answer, Completion<std::string>()).Wait();
  co_await HideAsync();
  co_return line;
}

Task<std::string> InputNumberSimplePopup::ShowAsync(std::string title) {
  SetTitle(title);
  return AskAsync({"입력", ButtonType::Yes});
}

std::optional<E_Localize> InputNumberSimplePopup::FaultOf(const std::string& line) const {
  // Counts UTF-16 units, not the bytes of the string: three Hangul syllables are 9 bytes in UTF-8
  // but count as 3, so a minimum of 4 refuses them.
  if (Utf16::Length(line) < GlobalConfigMaster::GetInt(E_GlobalConfig::CouponCodeLengthMin))
    return E_Localize::CouponErrorInvalid;
  return {};
}
