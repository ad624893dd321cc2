/*
 * Shows a server's name and status icons and passes on presses of its button.
 */
#include "ui/settings/account/ServerButton.h"

#include "base/screen/UIExtension.h"
#include "framework/ui/ButtonClickEventHelper.h"

void ServerButton::Initialize(int32_t server, std::string name, int32_t status, bool isMaintenance) {
  _server = server;
  UIExtension::Set(_serverName, std::move(name));
  // A negative status turns into a huge number and counts as unknown, like one past the icons.
  // Then no icon shows, not even that of maintenance.
  const bool isKnown = size_t(status) < _statusIcons.size();
  for (size_t i = 0; i < _statusIcons.size(); ++i) {
    _statusIcons[i]->SetActive(isKnown && (i == size_t(status) || (isMaintenance && i == MaintenanceIcon)));
  }
}

Observable<>& ServerButton::OnClick() { return ButtonClickEventHelper::OnClickEvent(_serverButton); }
