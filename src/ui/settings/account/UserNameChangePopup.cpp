/*
 * Prepares a text input popup for a nickname and supplies the rules for it. ShowAsync gathers the
 * bad words and fills in the texts, then leaves the asking to AskAsync with a free or a priced
 * button. FaultOf names the first rule that a line breaks, or nothing. The bad words must be in
 * place before the asking starts, since FaultOf reads them.
 */
#include "ui/settings/account/UserNameChangePopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/util/ProjectUtilText.h"
#include "domain/cloud/account/SDKFirebaseAuth.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "engine/core/Format.h"
#include "engine/core/Utf16.h"
#include "engine/data/Content.h"
#include "framework/popup/ButtonData.h"
#include "framework/util/StringUtility.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/Const.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "platform/Platform.h"
#include "platform/account/CloudUser.h"
#include "platform/account/DeviceAccount.h"

namespace {
constexpr int32_t shortestNick = 2, widestNick = 16;

// Trims each UTF-16 unit by itself: one that vanishes is white space. So the blank inside "a b" is
// found too, which trimming the whole text would miss.
bool HoldsWhiteSpace(std::string_view text) {
  return std::ranges::any_of(Utf16::Units(text),
                             [](char16_t unit) { return Utf16::Trim(Utf16::FromUnits({&unit, 1})).empty(); });
}
}  // namespace

Task<std::string> UserNameChangePopup::ShowAsync(std::string nick, bool firstCreate, std::string typed) {
  auto remote = App::Firebase()->Remote();
  const std::string builtIn = ProjectUtil::TrimInputText(Content::Read("Text/bad_nick.txt").value_or(""));
  // If the file can't be read, its part is empty and the two remote lists still apply.
  _badwords = BadWords(remote->BadWord() + "," + builtIn + "," + remote->BadNick());
  SetTitle(Localize::Get(E_Localize::NICKNAME_TITLE));
  UIExtension::SetWithAutoFont(_placeholderText, nick);
  _inputField->SetText(std::move(typed));
  const auto account = App::Firebase()->Auth()->CurrentUser();
  // There may be no current account, so that is tested first. The note with the address needs all
  // of these conditions and a new account besides.
  const bool isTyped = account && !account->Email.empty() && App::Platform().DeviceAccount->OpensElsewhere();
  UIExtension::Set(_tipText,
                   (isTyped && account->IsNew ? Format(Localize::Get("NewAccountNote"), account->Email) + "\n" : "") +
                       Localize::Get(E_Localize::NICKNAME_DESC));
  if (firstCreate) return AskAsync({Localize::Get(E_Localize::SYSTEM_POPUP_CONFIRM), ButtonType::Yes});
  return AskAsync(
      ButtonData::CreatePayButton(Const::ITEM_ID_GEM, GlobalConfigMaster::GetInt(E_GlobalConfig::NicknameChangeGem)));
}

std::optional<E_Localize> UserNameChangePopup::FaultOf(const std::string& line) const {
  const bool hidesLetters =
      GlobalConfigMaster::GetInt(E_GlobalConfig::CheckNickNameBlank) == 1 && StringUtility::HoldsInvisible(line);
  if (hidesLetters || ProjectUtil::CheckSpecialText(line) || ProjectUtil::IsHangulInvalid(line) || line.contains('.') ||
      HoldsWhiteSpace(line)) {
    return E_Localize::INPUT_INVALID_CHR;
  }
  // The two limits use different measures, Utf16::Length for the least and GetLengthForNickname
  // for the most. Both bounds are allowed themselves: 2 and 16 pass, 1 and 17 don't.
  if (Utf16::Length(line) < shortestNick) return E_Localize::INPUT_NICK_MORE_2;
  if (ProjectUtil::GetLengthForNickname(line) > widestNick) return E_Localize::INPUT_NICK_MAX;
  if (IsBadWord(line)) return E_Localize::INPUT_NICK_BAD_WORD;
  return {};
}
