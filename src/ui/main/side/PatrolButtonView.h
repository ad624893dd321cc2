#pragma once
#include <functional>

#include "engine/scene/Component.h"
#include "ui/main/side/SideMenu.h"

class UserCharacterModel;
class UserDataModel;

/// The way to the patrol's reward, marked once that is worth fetching.
class PatrolButtonView : public Component {
public:
  /// Shows the button; `open` ends when the patrol's window has closed.
  void Wire(std::function<Task<>()> open);
  /// At each start of a stage. The patrol's time begins at the first one at which it is unlocked.
  void Initialize(Ref<UserDataModel> userDataModel, Ref<UserCharacterModel> userCharacterModel);
  /// The mark comes by itself where it is not yet time: the idle stage may last for hours.
  void UpdateNew(const UserDataModel& userDataModel);
  void InvokeButton() { _side->Click(); }

private:
  /// Begins the patrol's time, unless it has begun or the clock isn't valid.
  static void StampFirst(const Ref<UserDataModel>& userDataModel);
  Task<> TapAsync();

  std::function<Task<>()> _open;
  bool _isOpen = false;
  Subscription _ripening;

  Handle<SideButton> _side;
  Maybe<Node> _lock;
  FIELDS(_side, _lock)
};
