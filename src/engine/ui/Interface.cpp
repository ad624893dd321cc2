#include "engine/ui/Interface.h"

#include <algorithm>

#include "engine/core/TypeRegistry.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/input/BackKey.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/input/TouchArea.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/layout/Stack.h"
#include "engine/ui/widgets/Button.h"

namespace {
Int2 screen(Interface::Reference);
}

Interface::Interface(FrameLoop& loop) {
  SetScreenSize(Int2(Reference));
  loop.Do(Phase::Input, Pointer::Refresh);
  loop.Do(Phase::Layout, Layout::Run);
}

Interface::~Interface() {
  Pointer::Reset();
  BackKey::Reset();
}

Int2 Interface::ScreenSize() { return screen; }

void Interface::SetScreenSize(Int2 pixels) {
  screen = pixels;
  for (Canvas* canvas : std::vector(Canvas::All())) canvas->FitScreen();
}

float Interface::ScreenScale() { return std::min(float(screen.x) / Reference.x, float(screen.y) / Reference.y); }

std::vector<Canvas*> Interface::Canvases() {
  std::vector<Canvas*> shown;
  for (Canvas* canvas : Canvas::All()) {
    if (canvas->IsActive() && !canvas->IsInsideAnother()) shown.push_back(canvas);
  }
  std::ranges::stable_sort(shown, {}, &Canvas::Order);
  return shown;
}

void Interface::RegisterTypes() {
  TypeRegistry::Shared().Add<Box, Canvas, CanvasGroup, TouchArea, Button, Stack, Row, Column, Grid>();
}
