/*
 * Shows the coin and ascend bonuses of a server and keeps them current. `Initialize` stores the
 * server, draws once and starts a tick that calls `Show` again, which reads the state afresh from
 * the entity. A tap opens a popup that hosts the same kind of view for the same server.
 */
#include "ui/modes/ranking/ServerEventView.h"

#include "base/screen/UIExtension.h"
#include "domain/cloud/remote/DataRemoteServer.h"
#include "engine/core/Format.h"
#include "engine/core/Waits.h"
#include "framework/GameServices.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "ui/kit/OpenWindow.h"

void ServerEventView::Initialize(Ref<ServerEntity> server) {
  _server = server;
  Show();
  // One idle stage may last for a night, in which an event ends.
  _ticks = Interval(1, Clock::Real).Subscribe(this, [this](int64_t) { Show(); });
  // The former tap handler goes before the early return, so a view that is initialized again does
  // not open the popup of its previous server.
  _dispose.Dispose();
  if (!_button) return;
  _dispose = _button->OnClick().Subscribe(this, [server]() -> Task<> {
    GameServices::Current().PlaySound("se_click");
    co_await OpenWindow<ServerEventInfoPopup>(server);
  });
}

void ServerEventView::Show() {
  // A missing server hides the badges too, and the return below then keeps it from being read.
  GetNode().SetActive(_server && (_server->IsEventCoin() || _server->IsEventAscend()));
  if (!GetNode().IsSelfActive()) return;
  _eventCoin->SetActive(_server->IsEventCoin());
  _eventAscend->SetActive(_server->IsEventAscend());
  // The bonus is a fraction: 0.5 becomes "50%".
  UIExtension::Set(_txtCoin, Format("{0:N0}%", _server->GetEventBonusCoin() * 100));
  UIExtension::Set(_txtAscend, Format("{0:N0}%", _server->GetEventBonusAscend() * 100));
  UIExtension::Set(_txtRemainCoin, _server->GetEventCoinRemainTime());
  UIExtension::Set(_txtRemainAscend, _server->GetEventAscendRemainTime());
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
