#pragma once
#include "domain/cloud/database/DB_UserDataUseCase.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"
#include "ui/modes/ranking/ServerEventView.h"

struct DataRemoteServer;
struct ServerEntity;

/// One server of the list.
class ServerSelectPopupItem : public Component {
  Handle<Text> _server, _nick;
  Handle<Button> _button;
  std::vector<Handle<Node>> _statusIcons;  ///< By status.
  Maybe<Node> _newMark;
  Handle<ServerEventView> _eventView;
  FIELDS(_server, _nick, _button, _statusIcons, _newMark, _eventView)

public:
  void Initialize(const Ref<ServerEntity>& server, const std::string& nick);
  Observable<>& OnClick();
};

/// Lists the servers, each with the player's name there. Closes by a choice, its button or the back key.
class ServerSelectPopup : public PopupBase {
  Handle<Node> _root;
  Handle<ServerSelectPopupItem> _template;
  Handle<Button> _close;
  FIELDS(_root, _template, _close)

public:
  /// The chosen server's number, or -1.
  Task<int32_t> ShowAsync(List<ServerAccount> accounts, Ref<DataRemoteServer> serverInfo);
  bool UseBasePopupFrame() const override { return false; }
  /// Whether this list has ever shown the server.
  static bool HasSeen(int32_t server);
};
