#pragma once
#include "engine/render/components/Camera.h"

/// Takes pictures of the world with cameras of its own, which are off at other times. The interface isn't on them.
class CameraCapture : public Component {
  std::vector<Maybe<Camera>> _renderCameras;  // one that isn't an overlay, and those that draw over it
  FIELDS(_renderCameras)

public:
  using Picture = std::shared_ptr<const Texture>;

  /// At the end of this frame, at this share of the screen's size. Null without a camera or a display.
  Task<Picture> CaptureAsync(float downScale);
  Task<Picture> TakeScreenShot(int32_t width, int32_t height);
  /// The last one.
  const Picture& CapturedTexture() const { return _captured; }

private:
  Picture _captured;
};
