#pragma once
#include <functional>

#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "ui/main/PanelManager.h"

/// The base of the modes' panels, which cover the battle screen. It does one thing at a time: while a press is being
/// worked through, others are passed over and it doesn't close, so that what is paid for always comes about.
class ModePanel : public Component {
public:
  static constexpr PanelRole Role = PanelRole::FullScreen;

  bool IsShow() const { return _isShow; }
  virtual Task<> HideAsync();

protected:
  void Awake() override;
  /// Begins a showing, with the panel still unseen.
  void Begin();
  Task<> FadeInAsync();
  /// Takes the back key and switches the field's camera off, unless the showing has ended meanwhile.
  void Cover();
  /// Lets the showing end; `WaitForCloseAsync` then hides the panel.
  void Close() { _closing.Set(); }
  Task<> WaitForCloseAsync();
  /// What the close button does.
  virtual void Dismiss();
  void DismissOnResume();

  /// For the life of the panel.
  void OnPress(const Handle<Button>& button, std::function<Task<>()> action);
  Task<> RunAloneAsync(std::function<Task<>()> action);

  Subscriptions _dispose;  // of one showing
  Handle<CanvasGroup> _root;
  Handle<Button> _close;
  FIELDS(_root, _close)

private:
  Completion<> _closing;
  bool _isShow = false, _isBusy = false;
};
