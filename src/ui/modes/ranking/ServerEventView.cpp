#include "ui/modes/ranking/ServerEventView.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/cloud/remote/DataRemoteServer.h"
#include "engine/core/Format.h"
#include "framework/GameServices.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"

void ServerEventView::Initialize(Ref<ServerEntity> server) {
  _dispose.Dispose();
  GetNode().SetActive(server && (server->IsEventCoin() || server->IsEventAscend()));
  if (!GetNode().IsSelfActive()) return;
  _eventCoin->SetActive(server->IsEventCoin());
  _eventAscend->SetActive(server->IsEventAscend());
  UIExtension::Set(_txtCoin, Format("{0:N0}%", server->GetEventBonusCoin() * 100));
  UIExtension::Set(_txtAscend, Format("{0:N0}%", server->GetEventBonusAscend() * 100));
  UIExtension::Set(_txtRemainCoin, server->GetEventCoinRemainTime());
  UIExtension::Set(_txtRemainAscend, server->GetEventAscendRemainTime());
  if (!_button) return;
  _dispose = _button->OnClick().Subscribe([server]() -> Task<> {
    GameServices::Current().PlaySound("se_click");
    co_await (co_await App::Popup()->CreateAsync<ServerEventInfoPopup>())->ShowAsync(server);
  });
}

Task<> ServerEventInfoPopup::ShowAsync(Ref<ServerEntity> serverEntity) {
  SetTitle(Localize::Get(E_Localize::ServerEventInfoPopupTitle));
  _view->Initialize(serverEntity);
  SetOutsideToucheClose(false);
  co_await AddBottomCloseButtonAsync();
  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}
