#include "framework/popup/ScreenSnapshot.h"

#include "engine/render/components/RenderWorld.h"

namespace {
constexpr float share =
    0.5f;  // of the screen's pixels on each side: it lies in the dark, and a little softness suits it
}

void ScreenSnapshot::Draw(Painter& painter, const Inherited& inherited) {
  if (std::exchange(_isWanted, false)) {
    SetTexture(RenderWorld::CaptureTarget(share)->SharedPicture(), true);
    Gpu::Draw(nullptr);
  }
  RawImage::Draw(painter, inherited);
}
