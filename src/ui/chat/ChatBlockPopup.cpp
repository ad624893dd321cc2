/*
 * Shows one row for each blocked player and lets the user lift a block after a yes/no question. An
 * unblocked row is only hidden, and the empty notice comes back once the stored list has run out.
 */
#include "ui/chat/ChatBlockPopup.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/userdata/save/CommonLocalCacheSaveData.h"
#include "engine/ui/input/BackKey.h"
#include "framework/util/StringUtility.h"
#include "master/PopupExtension.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

void ChatBlockPopupItem::Initialize(const Ref<ChatBlockUserEntity>& user) {
  UIExtension::SetWithAutoFont(_nick, user->Nick);
}

Task<> ChatBlockPopup::ShowAsync(List<Ref<ChatBlockUserEntity>> list) {
  _emptyRoot->SetActive(list.empty());
  for (size_t index = 0; auto& row : _rows.Resize(_template, list.size())) {
    auto user = list[index++];
    row->Initialize(user);
    // User and row are captured by value, so each click keeps its own pair after the loop has
    // moved on.
    row->OnClick().Subscribe(this, [this, user, row] { return AskToUnblock(user, row); });
  }
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);

  co_await PopupBase::ShowAsync();
  BackKey::Register(_close);
  co_await WaitInputAsync();
  co_await HideAsync();
}

Task<> ChatBlockPopup::AskToUnblock(Ref<ChatBlockUserEntity> user, Handle<ChatBlockPopupItem> row) {
  // Copied before the wait: the popup may be gone when the answer comes, and the code after it
  // then needs no member.
  const Handle<Node> empty = _emptyRoot;
  const std::string question =
      Localize::GetWithArgs(E_Localize::AskChatBlockRemove, StringUtility::NameInText(user->Nick));
  if (!co_await PopupExtension::ShowYesNoText(App::Popup(), question)) co_return;
  auto& blocked = *CommonLocalCacheSaveData::Instance();
  blocked.RemoveBlockUser(user->Uid);
  UIExtension::SetActive(row, false);
  if (empty) empty->SetActive(blocked.ChatBlockUsers.empty());
}
