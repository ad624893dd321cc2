#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Text.h"
#include "master/define/E_Contents.h"

class DataContentsControl;

/// Locks a button while its content is closed: it is greyed, and a touch tells what it waits for; or it is hidden. What
/// `_open` holds shows only once the content is open.
class ContentsButton : public Component {
public:
  /// From now on it looks again at each new quest of the running battle. Null leaves the button as it is.
  void Initialize(Ref<DataContentsControl> data);
  void Check();
  // For other ways into a content than a touch of its button: whether it is closed. The player is told what it waits
  // for.
  static bool Refuses(E_Contents contents);
  /// The content of the lock below this node, if there is one.
  static bool Refuses(const Node& button);

  E_Contents Contents = E_Contents::Unknown;

private:
  Ref<DataContentsControl> _data;
  Subscription _quests, _looks, _lockClicks;

  Maybe<Button> _button, _lockButton;
  Maybe<Node> _lock, _open;
  bool _isHide = false, _isMenu = false;  // a menu only leads to its content: a touch is no look at it
  FIELDS(Contents, _button, _lockButton, _lock, _open, _isHide, _isMenu)
};

/// Gives a text its key from outside, as for the label of a piece that has no parameter for it.
class LocalizeTextLabel : public Component {
  Maybe<Text> _text;  // that of its node, unless set
  TextKey _localize;
  FIELDS(_text, _localize)

protected:
  void Awake() override;
};
