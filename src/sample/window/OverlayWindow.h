#pragma once
#include <string>

#include "engine/ui/widgets/Button.h"

/// A window over the battle, which goes on behind it. It grows out of its middle, and closes by its button, by a touch
/// beside it and by the back key.
class OverlayWindow : public Component {
public:
  /// The window of this prefab, by its path below "prefabs/". Made at the first call, it waits hidden between two.
  static Handle<OverlayWindow> Open(const std::string& prefab);
  void Close();
  Observable<>& OnClose() { return _subjectClose; }

protected:
  void Awake() override;

private:
  void Appear();

  Handle<Node> _panel;
  Handle<Button> _close, _cover;
  FIELDS(_panel, _close, _cover)

private:
  float _darkness = 1;  // of the cover
  bool _isClosing = false;
  Subject<> _subjectClose;
};
