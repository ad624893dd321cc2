#include "sample/hud/MenuBar.h"

#include "engine/ui/lists/TabBar.h"
#include "sample/window/OverlayWindow.h"

void MenuBar::Awake() {
  auto tabs = Get<TabBar>();
  tabs->OnSelect().Subscribe(this, [this, tabs](int32_t tab) {
    if (tab == 0) return;
    OverlayWindow::Open(_window)->OnClose().SubscribeOnce(this, [tabs] { tabs->Select(0, false); });
  });
}
