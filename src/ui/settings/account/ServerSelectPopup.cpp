/*
 * Builds the server list by copying a hidden template row for each remote server, then waits for a
 * single choice. Each row's first click is a close task that carries its server's number and the
 * close button's carries -1; the one that ends the wait becomes the result. Building a row also
 * saves a flag for that server, which HasSeen reads back.
 */
#include "ui/settings/account/ServerSelectPopup.h"

#include "base/screen/UIExtension.h"
#include "domain/cloud/remote/DataRemoteServer.h"
#include "engine/core/Format.h"
#include "engine/data/Preferences.h"
#include "engine/ui/input/BackKey.h"
#include "framework/save/SaveDataManager.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/text/Localize.h"
#include "ui/modes/ranking/ServerEventView.h"
#include "ui/settings/account/ServerButton.h"

namespace {
std::string SeenServerKey(int32_t server) { return Format("FlagServerNew{0}", server); }
}  // namespace

void ServerSelectPopupItem::Initialize(const Ref<ServerEntity>& server, const std::string& nick) {
  UIExtension::Set(_server, Localize::Get(Format("Server_{0}", server->ServerIndex)));
  UIExtension::SetWithAutoFont(_nick, nick);
  UIExtension::SetActive(_nick, !nick.empty());
  if (_newMark) _newMark->SetActive(server->IsNew == 1);
  // The status serves as an index. Cast to size_t, a negative one becomes a huge number, so one
  // comparison rejects both ends of the range. An unknown status lights no icon, not even the one
  // for maintenance, and leaves the event view without a server.
  const bool isKnown = size_t(server->Status) < _statusIcons.size();
  const size_t shown = server->IsMaintenance() ? ServerButton::MaintenanceIcon : size_t(server->Status);
  for (size_t i = 0; i < _statusIcons.size(); ++i) _statusIcons[i]->SetActive(isKnown && i == shown);
  _eventView->Initialize(isKnown ? server : nullptr);
}

Observable<>& ServerSelectPopupItem::OnClick() { return ButtonClickEventHelper::OnClickEvent(_button); }

bool ServerSelectPopup::HasSeen(int32_t server) { return SaveDataManager::Store().GetInt(SeenServerKey(server)) != 0; }

Task<int32_t> ServerSelectPopup::ShowAsync(List<ServerAccount> accounts, Ref<DataRemoteServer> serverInfo) {
  _template->GetNode().SetActive(false);
  for (auto& server : serverInfo->Servers) {
    const int32_t number = server->ServerIndex;
    auto row = _template->GetNode().CopyTo(*_root)->Get<ServerSelectPopupItem>();
    row->Initialize(server,
                    accounts ? accounts.Find([=](auto& account) { return account.Server == number; }).Nick : "");
    // Copied from a template that was just switched off, so the row is switched on once it is
    // filled.
    row->GetNode().SetActive(true);
    SaveDataManager::Store().SetInt(SeenServerKey(number), 1);
    AddCloseTask(row->OnClick().First(), number);
  }
  AddCloseTask(ButtonClickEventHelper::OnClickEvent(_close, "se_close").First(), -1);
  BackKey::Register(_close);
  SetOutsideToucheClose(false);

  co_await PopupBase::ShowAsync();
  const int32_t chosen = co_await WaitInputAsync();
  co_await HideAsync();
  co_return chosen;
}
