/*
 * Keeps one window for each prefab and hides it instead of making it anew. Open finds or copies
 * it, Appear shows it, and Close fades it out.
 */
#include "sample/window/OverlayWindow.h"

#include <map>

#include "engine/scene/NodeTweens.h"
#include "engine/scene/Prefab.h"
#include "engine/ui/InterfaceTweens.h"
#include "engine/ui/input/BackKey.h"
#include "engine/ui/widgets/Graphic.h"
#include "sample/sounds/SoundBox.h"

Handle<OverlayWindow> OverlayWindow::Open(const std::string& prefab) {
  static std::map<std::string, Handle<OverlayWindow>> windows;
  auto& window = windows[prefab];
  if (!window) {
    Ref<Node> node = Prefab::Load("prefabs/" + prefab)->Copy();
    // Hidden first, so that Appear doesn't take it for open and return at once.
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
  // Kept before Appear sets the alpha to 0, as the value to fade back to.
  _darkness = _cover->Get<Graphic>()->Alpha();
}

void OverlayWindow::Appear() {
  if (GetNode().IsActive() && !_isClosing) return;
  _isClosing = false;
  GetNode().SetActive(true);
  BackKey::Register(_close);
  _panel->SetLocalScale(0.7f);
  ScaleTo(_panel, 1.0f, 0.2f).Ease(Easing::OutBack).On(Clock::Real);
  _cover->Get<Graphic>()->SetAlpha(0);
  FadeTo(_cover->Get<Graphic>(), _darkness, 0.15f).On(Clock::Real);
}

void OverlayWindow::Close() {
  if (_isClosing) return;
  _isClosing = true;
  SoundBox::Play("se_close");
  BackKey::Unregister(_close);
  FadeTo(_cover->Get<Graphic>(), 0, 0.12f).On(Clock::Real);
  ScaleTo(_panel, 0.6f, 0.12f).Ease(Easing::InQuad).On(Clock::Real).OnEnd([this] {
    // If the window was opened again during the fade, _isClosing is false by now and it stays.
    if (_isClosing) GetNode().SetActive(false);
  });
  // Sent at once, while the window is still fading.
  _subjectClose.Send();
}
