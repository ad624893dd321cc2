/*
 * Asks for agreement to up to two documents and ends once the confirm button is pressed. The
 * active state of the two mark nodes is the only record of agreement: OfferDocument sets it at the
 * start and flips it at each click, and UpdateConfirm derives from both whether the button reacts.
 */
#include "ui/settings/account/TermOfServicePopup.h"

#include "base/App.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/DataRemoteRoot.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "framework/popup/ButtonData.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "platform/device/Device.h"

Task<> TermOfServicePopup::ShowAsync(bool showPrivacy, bool showService) {
  SetTitle(Localize::Get(E_Localize::TermOfServiceTitle));
  SetOutsideToucheClose(false);
  auto& terms = App::Firebase()->Remote()->TermOfService();
  // The click handlers made here reach _confirm through UpdateConfirm; it is assigned below,
  // before the popup is shown.
  OfferDocument(showService, terms->Service(), _serviceRoot, _serviceMark, _checkService, _detailService);
  OfferDocument(showPrivacy, terms->Privacy(), _privacyRoot, _privacyMark, _checkPrivacy, _detailPrivacy);
  _confirm =
      (co_await AddBottomButtonAsync({Localize::Get(E_Localize::SYSTEM_POPUP_CONFIRM), ButtonType::Yes}))->Button();
  ButtonClickEventHelper::SetClickSound(_confirm);
  UpdateConfirm();

  co_await PopupBase::ShowAsync();
  co_await WaitInputAsync();
  co_await HideAsync();
}

void TermOfServicePopup::OfferDocument(bool show, std::string link, Handle<Node> root, Handle<Node> mark,
                                       Handle<Button> check, Handle<Button> detail) {
  root->SetActive(show && !link.empty());
  // A hidden document starts out marked, so it can't hold the button back. With showPrivacy false,
  // the service mark alone decides.
  mark->SetActive(!root->IsSelfActive());
  ButtonClickEventHelper::OnClickEvent(check).Subscribe(this, [this, mark] {
    mark->SetActive(!mark->IsSelfActive());
    UpdateConfirm();
  });
  ButtonClickEventHelper::OnClickEvent(detail).Subscribe(this, [link] { Device::Open(link); });
}

void TermOfServicePopup::UpdateConfirm() {
  _confirm->SetInteractable(_serviceMark->IsSelfActive() && _privacyMark->IsSelfActive());
}
