/*
 * Fills the rows of the chat and keeps them sorted by timestamp, scrolling to the end after each
 * change. Rows send their taps into one context that they share, and the list hands out that
 * subject as its own OnClick.
 */
#include "ui/chat/ChatViewList.h"

#include "base/screen/UIExtension.h"
#include "domain/data/social/DataChat.h"
#include "engine/ui/lists/ScrollView.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"

namespace {
int64_t TimeOf(const ChatViewListData& line) { return line.Data->Timestamp(); }
}  // namespace

void ChatViewListItem::OnCreated(const ChatViewListData& data, int32_t index) {
  ListItemViewAnimation::OnCreated(data, index);
  // Reads _data at the time of the tap, so a row that has been given another line sends the one it
  // shows now.
  ButtonClickEventHelper::OnClickEvent(_button).Subscribe(this, [this] { Context()->SubjectClick.Send(_data); });
}

void ChatViewListItem::UpdateData(const ChatViewListData& data) {
  _data = data;
  const DataChat& line = *data.Data;
  _userChatRoot->SetActive(!line.IsSystem());
  _systemRoot->SetActive(line.IsSystem());

  auto& label = line.IsSystem() ? _systemText : _text;
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::DisableChatAutoFont) == 0) {
    UIExtension::SetWithAutoFont(label, line.GetMessage());
  } else {
    UIExtension::Set(label, line.GetMessage());
  }
  if (!line.IsSystem()) _characterIconView->InitiailzeAsync(line.Character(), false).Forget();
}

Task<> ChatViewList::InitializeAsync(List<ChatViewListData> datas) {
  Initialize(_shared);
  datas.SortBy(TimeOf);
  SetList(datas);
  ShowLast();
  co_return;
}

void ChatViewList::Add(ChatViewListData line) {
  AddList({std::move(line)});
  // Lines of several channels needn't arrive in order: 7 coming after 5 and 9 has to land between
  // them.
  DataList().SortBy(TimeOf);
  ShowLast();
}

void ChatViewList::ShowLast() {
  // Position 0 is the bottom and 1 the top.
  GetNode().GetAbove<ScrollView>()->SetVerticalPosition(0);
  UpdateViews();
}

void ChatViewList::BugfixLast() { ScrollTo(Count() - 1); }

void ChatViewList::ShowFirst() { GetNode().GetAbove<ScrollView>()->SetVerticalPosition(1); }
