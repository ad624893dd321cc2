#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "framework/popup/PopupBase.h"

struct ServerEntity;

/// The badges of a server's bonus events. It hides while none runs; a tap explains them.
class ServerEventView : public Component {
  Handle<Node> _eventAscend, _eventCoin;
  Handle<Text> _txtAscend, _txtCoin;
  Maybe<Text> _txtRemainCoin, _txtRemainAscend;
  Maybe<Button> _button;
  FIELDS(_eventAscend, _eventCoin, _txtAscend, _txtCoin, _txtRemainCoin, _txtRemainAscend, _button)

public:
  void Initialize(Ref<ServerEntity> server);

private:
  void Show();

  Ref<ServerEntity> _server;
  Subscription _dispose, _ticks;
};

/// The same badges with their remaining times. Closes by its button or the back key.
class ServerEventInfoPopup : public PopupBase {
  Handle<ServerEventView> _view;
  FIELDS(_view)

public:
  Task<> ShowAsync(Ref<ServerEntity> serverEntity);
};
