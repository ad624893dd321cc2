/*
 * Each late update steps the live virtual camera, mixes its shot with the one shown when it took
 * over, and writes the result to the node and the camera beside it.
 */
#include "engine/render/components/CameraRig.h"

#include <glm/gtc/quaternion.hpp>

#include "engine/core/Time.h"
#include "engine/render/components/Camera.h"
#include "engine/render/components/RenderWorld.h"

void CameraRig::LateUpdate() {
  const Handle<VirtualCamera> next = RenderWorld::LiveCamera();
  const Handle<Camera> camera = Get<Camera>();
  if (!next || !camera) return;

  if (next != _live) {
    // A destroyed predecessor also leaves an empty handle, but it did show something, so the blend
    // still runs.
    const bool isFirst = !_live && !_live.IsDestroyed();
    // _shot is what was last shown, even halfway through a blend, so a takeover in mid-blend
    // starts without a jump.
    _from = _shot;
    _blended = isFirst || BlendTime <= 0 ? 1 : 0;
    _live = next;
  }
  _shot = _live->Step(Time::Delta());
  if (_blended < 1) {
    _blended = std::min(_blended + Time::Delta() / BlendTime, 1.f);
    const float share = Ease(BlendEasing, _blended);
    _shot = {Lerp(_from.Position, _shot.Position, share), glm::slerp(_from.Rotation, _shot.Rotation, share),
             Lerp(_from.Size, _shot.Size, share)};
  }
  GetNode().SetPosition(_shot.Position);
  GetNode().SetRotation(_shot.Rotation);
  camera->Size = _shot.Size;
}
