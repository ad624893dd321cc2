/*
 * Renders one picture off screen with cameras that are switched on for just that moment.
 * `CaptureAsync` turns a share of the screen into pixels, and `TakeScreenShot` does the work for
 * both.
 */
#include "framework/image/CameraCapture.h"

#include "engine/core/Numbers.h"
#include "engine/core/Waits.h"
#include "engine/render/components/RenderWorld.h"

Task<CameraCapture::Picture> CameraCapture::CaptureAsync(float downScale) {
  const Vec2 size = Vec2(RenderWorld::ScreenSize()) * downScale;
  return TakeScreenShot(RoundEven(size.x), RoundEven(size.y));
}

Task<CameraCapture::Picture> CameraCapture::TakeScreenShot(int32_t width, int32_t height) {
  co_await EndOfFrame();
  auto base = std::ranges::find_if(_renderCameras, [](auto& camera) { return camera && !camera->Overlay; });
  if (base == _renderCameras.end() || !Gpu::IsOpen()) co_return nullptr;

  // A small share can round to 0, so each side is kept at one pixel or more.
  auto target = New<RenderTarget>(Int2(std::max(1, width), std::max(1, height)));
  auto use = [this](const Ref<RenderTarget>& target) {
    for (auto& camera : _renderCameras) {
      if (!camera) continue;
      camera->SetTarget(target);
      camera->GetNode().SetActive(bool(target));
    }
  };
  use(target);
  (*base)->Render();
  // A null target both detaches the cameras and switches their nodes off.
  use(nullptr);
  co_return _captured = target->SharedPicture();
}
