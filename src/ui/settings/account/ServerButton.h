#pragma once
#include <vector>

#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Text.h"

class Button;

/// The title's button for the choice of a server: its name and how it is doing.
class ServerButton : public Component {
  Handle<::Button> _serverButton;
  Handle<Text> _serverName;
  std::vector<Handle<Node>> _statusIcons;  ///< By status.
  FIELDS(_serverButton, _serverName, _statusIcons)

public:
  static constexpr size_t MaintenanceIcon = 2;

  void Initialize(int32_t server, std::string name, int32_t status, bool isMaintenance);
  int32_t Server() const { return _server; }
  Handle<::Button> Button() const { return _serverButton; }
  Observable<>& OnClick();

private:
  int32_t _server = 0;
};
