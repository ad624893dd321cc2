#pragma once
#include "engine/render/components/Camera.h"
#include "engine/scene/Node.h"
#include "framework/ui/AdjustPositionByCameraViewPort.h"

/// Keeps a view of the screen's canvas over a node of the field, for as long as it lives or until `Stop`. While the
/// camera or the target is gone the view stays where it is.
class FloatingElement : public Object {
public:
  /// With `checkOut` the view is kept inside the screen.
  FloatingElement(Handle<Camera> worldCamera, Handle<Node> target, Handle<Node> self, bool checkOut)
      : _worldCamera(worldCamera), _target(target), _self(self), _checkOut(checkOut) {}

  /// Places the view at once. A smooth one glides after its target, unless that is far away.
  void Floating(bool smooth);
  void Stop() { _following.Dispose(); }
  void AdjustPositionByCameraViewPort() { _checkOut = true; }

private:
  void Place(bool smooth);

  Handle<Camera> _worldCamera;
  Handle<Node> _target, _self;
  bool _checkOut;
  Subscription _following;
};

/// The same on a canvas that a camera of its own draws. The view is placed from the end of this frame on.
class FloatingElementByUICamera : public Object {
public:
  FloatingElementByUICamera(Handle<Camera> worldCamera, Handle<Camera> uiCamera, Handle<Node> target, Handle<Node> self,
                            bool checkOut)
      : _worldCamera(worldCamera), _uiCamera(uiCamera), _target(target), _self(self), _checkOut(checkOut) {}

  void Floating();
  void Stop() { _following.Dispose(); }
  void AdjustPositionByCameraViewPort() { _checkOut = true; }

private:
  void Place();

  Handle<Camera> _worldCamera, _uiCamera;
  Handle<Node> _target, _self;
  bool _checkOut;
  Subscription _following;
};
