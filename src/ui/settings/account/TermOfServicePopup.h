#pragma once
#include "engine/ui/widgets/Button.h"
#include "framework/popup/PopupBase.h"

/// Asks the player to agree to the terms of service and the privacy policy. Nothing else closes it.
class TermOfServicePopup : public PopupBase {
  Handle<Button> _checkService, _detailService, _checkPrivacy, _detailPrivacy;
  Handle<Node> _serviceMark, _serviceRoot, _privacyMark, _privacyRoot;
  FIELDS(_checkService, _detailService, _serviceMark, _serviceRoot, _checkPrivacy, _detailPrivacy, _privacyMark,
         _privacyRoot)

public:
  /// A document that isn't asked for, or has no link, counts as agreed to.
  Task<> ShowAsync(bool showPrivacy, bool showService);

private:
  void OfferDocument(bool show, std::string link, Handle<Node> root, Handle<Node> mark, Handle<Button> check,
                     Handle<Button> detail);
  void UpdateConfirm();

  Handle<Button> _confirm;
};
