/*
 * Hooks input, layout and drawing into the frame loop and passes display events on to Pointer,
 * Keys or the screen size. Draw paints the canvases that Canvases returns, and Pointer searches
 * the same list from its end, so what is drawn on top is also touched first. The screen size is
 * one static value from which ScreenScale is worked out.
 */
#include "engine/ui/Interface.h"

#include <algorithm>

#include "engine/core/TypeRegistry.h"
#include "engine/render/gpu/Display.h"
#include "engine/render/gpu/Gpu.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/input/BackKey.h"
#include "engine/ui/input/Keys.h"
#include "engine/ui/input/LateTaps.h"
#include "engine/ui/input/LongPress.h"
#include "engine/ui/input/Pointer.h"
#include "engine/ui/input/TouchArea.h"
#include "engine/ui/layout/Grid.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/layout/Stack.h"
#include "engine/ui/layout/TallBox.h"
#include "engine/ui/lists/CellScroller.h"
#include "engine/ui/lists/RecyclingList.h"
#include "engine/ui/lists/RowMask.h"
#include "engine/ui/lists/ScrollBar.h"
#include "engine/ui/lists/ScrollView.h"
#include "engine/ui/paint/Painter.h"
#include "engine/ui/text/Fonts.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Effect.h"
#include "engine/ui/widgets/Hole.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/Mask.h"
#include "engine/ui/widgets/ParticleImage.h"
#include "engine/ui/widgets/RawImage.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "engine/ui/widgets/Toggle.h"
#include "engine/ui/world/SpriteRenderer.h"
#include "engine/ui/world/TileMap.h"

namespace {
Int2 screen(Interface::Reference);
}

Interface::Interface(FrameLoop& loop) {
  // Starts at the reference size, so ScreenScale is 1 until another size is set.
  SetScreenSize(Int2(Reference));
  loop.Do(Phase::Input, Pointer::Refresh);
  loop.Do(Phase::Layout, Canvas::FollowCameras);
  loop.Do(Phase::Layout, Layout::Run);
  loop.Do(Phase::Layout, ScrollView::FollowAll);
  loop.Do(Phase::Draw, [this] { Draw(); });
  // What holds for a single frame, such as a key that came up or a finger that has begun, is
  // cleared in the End phase, so the phases before it can still read it.
  loop.Do(Phase::End, Keys::EndFrame);
  loop.Do(Phase::End, LateTaps::EndFrame);
  loop.Do(Phase::End, Pointer::EndFrame);
}

Interface::~Interface() {
  // This state is static and outlives the object: without the resets, the next Interface would
  // start with the presses, keys and back key targets of this one.
  Pointer::Reset();
  BackKey::Reset();
  LateTaps::Reset();
  Keys::Reset();
}

Int2 Interface::ScreenSize() { return screen; }

void Interface::SetScreenSize(Int2 pixels) {
  screen = pixels;
  // Walks a copy, so that a canvas made or removed meanwhile doesn't upset the loop.
  for (Canvas* canvas : std::vector(Canvas::All())) {
    if (canvas->IsDestroyed()) continue;  // it goes with the frame
    canvas->Fit();
    for (auto& box : canvas->GetNode().GetAllBelow<TallBox>()) box->GetBox().MarkForLayout();
  }
}

// The smaller ratio wins, so the whole reference fits. 1080 × 2400 gives min(1, 1.25) = 1 and
// leaves room in height; 1620 × 1920 gives min(1.5, 1) = 1 and leaves it in width.
float Interface::ScreenScale() { return std::min(float(screen.x) / Reference.x, float(screen.y) / Reference.y); }

void Interface::Take(const DisplayEvent& event) {
  using Kind = DisplayEvent::Kind;
  switch (event.Type) {
    case Kind::PointerDown: return Pointer::Down(event.Pointer, event.Position);
    case Kind::PointerMove: return Pointer::Move(event.Pointer, event.Position);
    case Kind::PointerUp: return Pointer::Up(event.Pointer, event.Position);
    case Kind::Scroll: return Pointer::Wheel(event.Position);
    case Kind::KeyDown: return Keys::Down(event.Key);
    case Kind::KeyUp: return Keys::Up(event.Key);
    case Kind::Text: return Keys::Type(event.Text);
    case Kind::Composing: return Keys::Compose(event.Text);
    case Kind::Resized: return SetScreenSize(Gpu::ScreenSize());
    // Ends all presses without a click.
    case Kind::Pause: return Pointer::LetGo();
    case Kind::Resume:
    case Kind::Quit: return;
  }
}

std::vector<Canvas*> Interface::Canvases() {
  std::vector<Canvas*> shown;
  for (Canvas* canvas : Canvas::All()) {
    if (canvas->IsShown()) shown.push_back(canvas);
  }
  // False sorts before true, so canvases placed on the screen come after all others, whatever
  // their order number. Within both groups the order number decides, and the stable sort keeps
  // equal ones as they stand in Canvas::All().
  std::ranges::stable_sort(
      shown, {}, [](Canvas* canvas) { return std::pair(canvas->_place == CanvasPlace::Screen, canvas->_order); });
  return shown;
}

Fonts& Interface::Letters() {
  static Fonts fonts;
  return fonts;
}

void Interface::Draw() {
  // Leaves before the painter is made, so without a display neither it nor, through it, the fonts
  // are needed.
  if (!Gpu::IsOpen()) return;
  if (!_painter) _painter = std::make_unique<Painter>(Letters());
  Gpu::Draw(nullptr);
  for (Canvas* canvas : Canvases()) canvas->DrawAll(*_painter);
  Letters().Trim();
}

void Interface::RegisterTypes() {
  TypeRegistry::Shared().Add<SpriteRenderer, TileMap>();

  TypeRegistry& types = TypeRegistry::Shared();
  types.Add<Box, Canvas, CanvasGroup, Stack, Row, Column, Grid, TallBox>();
  types.Add<Image, RawImage, Text, PlainText, ShortNumber, Mask, Hole, Effect, ParticleImage>();
  types.Add<TouchArea, LongPress, Button, Toggle, ToggleGroup, Slider, InputField>();
  types.Add<ScrollView, ScrollBar, RowMask, Heading, RecyclingList, CellScroller>();
}
