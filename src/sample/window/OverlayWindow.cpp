#include "sample/window/OverlayWindow.h"

#include <map>

#include "engine/scene/NodeTweens.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/BackKey.h"

Handle<OverlayWindow> OverlayWindow::Open(const std::string& prefab) {
  static std::map<std::string, Handle<OverlayWindow>> windows;
  auto& window = windows[prefab];
  if (!window) {
    Ref<Node> node = Prefab::Load("prefabs/" + prefab)->Copy();
    node->SetActive(false);
    node->SetParent(nullptr, false);
    window = node->Get<OverlayWindow>();
  }
  window->Appear();
  return window;
}

void OverlayWindow::Awake() {
  _close->OnClick().Subscribe(this, [this] { Close(); });
  _cover->OnClick().Subscribe(this, [this] { Close(); });
}

void OverlayWindow::Appear() {
  if (GetNode().IsActive() && !_isClosing) return;
  _isClosing = false;
  Tween::KillAll(_panel.get());
  GetNode().SetActive(true);
  BackKey::Register(_close);
  _panel->SetLocalScale(0.75f);
  ScaleTo(_panel, 1.0f, 0.2f).Ease(Easing::OutBack).On(Clock::Real);
  _group->SetAlpha(0);
  FadeTo(_group, 1, 0.12f).On(Clock::Real);
}

void OverlayWindow::Close() {
  if (_isClosing) return;
  _isClosing = true;
  BackKey::Unregister(_close);
  ScaleTo(_panel, 0.85f, 0.12f).On(Clock::Real);
  FadeTo(_group, 0, 0.12f).On(Clock::Real).OnEnd([this] {
    if (_isClosing) GetNode().SetActive(false);
  });
  _subjectClose.Send();
}
