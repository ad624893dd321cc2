#pragma once
#include "engine/scene/Component.h"

/// Keeps a face in sight. While its parent heads away from the camera, the model turns a little aside and its node
/// "gaze" looks over that shoulder, as actors do. Where the character aims and walks stays as it is.
class AudienceTurn : public Component {
  float _leastOfBody = 70, _leastOfFace = 138;  // degrees from the way into the picture
  float _turnSpeed = 540;                       // degrees a second
  FIELDS(_leastOfBody, _leastOfFace, _turnSpeed)

protected:
  void Awake() override;
  void LateUpdate() override;

private:
  Handle<Node> _gaze;
  float _side = 1;  // to which it turns: 1 is the right
  float _bodyTurn = 0, _faceTurn = 0;
};
