#include "engine/ui/Canvas.h"

#include "engine/ui/Interface.h"
#include "engine/ui/TreePainter.h"

namespace {
std::vector<Canvas*> all;
}

const std::vector<Canvas*>& Canvas::All() { return all; }

Canvas::Canvas() { all.push_back(this); }
Canvas::~Canvas() { std::erase(all, this); }

bool Canvas::IsInsideAnother() const {
  Handle<Node> parent = GetNode().Parent();
  return parent && parent->GetAbove<Canvas>();
}

void Canvas::OnAdded() {
  Element::OnAdded();
  GetBox()._isCanvas = true;
  FitScreen();
}

void Canvas::FitScreen() {
  if (IsDestroyed() || IsInsideAnother()) return;
  Vec2 pixels(Interface::ScreenSize());
  float scale = Interface::ScreenScale();
  GetNode().SetLocalScale(scale);
  GetBox().SetSize(pixels / scale);
  GetBox().SetPosition(pixels * 0.5f);
}

void Canvas::DrawAll(Painter& painter) {
  if (!std::exchange(GetBox()._drawnAnew, false) && painter.Repeat(_picture)) return;
  painter.Begin(Interface::ScreenSize(), 1, _picture);
  TreePainter(painter).Draw(GetBox(), {});
  painter.End();
}
