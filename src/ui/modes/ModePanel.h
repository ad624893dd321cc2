#pragma once
#include <functional>

#include "engine/core/Subject.h"
#include "ui/main/FullScreenPanel.h"

/// The base of the modes' panels. It does one thing at a time: while a press is being
/// worked through, others are passed over and it doesn't close, so that what is paid for always comes about.
class ModePanel : public FullScreenPanel {
public:
  Task<> HideAsync() override;

protected:
  void Awake() override;
  void Begin();
  /// False from the moment at which the player has left it, though it may still fade in or out.
  bool IsOpen() const { return !IsDestroyed() && IsShow() && !_closing.IsDone(); }
  /// Switches the field's camera off, unless the showing has ended meanwhile.
  void Cover();
  /// Lets the showing end; `WaitForCloseAsync` then hides the panel.
  void Close() { _closing.Set(); }
  Task<> WaitForCloseAsync();
  /// What the close button does.
  virtual void Dismiss();
  void DismissOnResume();

  /// For the life of the panel.
  void OnPress(const Handle<Button>& button, std::function<Task<>()> action);
  /// The same for what the player only looks at: it holds up nothing else, as a dead line takes its time to fail. So
  /// the action has to ask `IsOpen` before it shows what has come.
  void OnLook(const Handle<Button>& button, std::function<Task<>()> action);
  Task<> RunAloneAsync(std::function<Task<>()> action);

  Subscriptions _dispose;  // of one showing

private:
  Completion<> _closing;
  bool _isBusy = false, _isLooking = false;
};
