#pragma once
#include "engine/scene/Component.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/widgets/Button.h"
#include "ui/main/PanelManager.h"

/// The base of the panels that lie over the whole battle screen. While one shows, the back key presses its close
/// button.
class FullScreenPanel : public Component {
public:
  static constexpr PanelRole Role = PanelRole::FullScreen;

  bool IsShow() const { return _isShow; }
  /// Ends when it has faded out.
  virtual Task<> HideAsync();

protected:
  /// Begins a showing, with the panel still unseen.
  void Begin();
  Task<> FadeInAsync();

  Handle<CanvasGroup> _root;
  Handle<Button> _close;
  FIELDS(_root, _close)

private:
  bool _isShow = false;
};
