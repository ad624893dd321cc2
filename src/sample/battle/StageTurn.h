#pragma once
#include "engine/scene/Component.h"

/// Turns the figure of a fighter that looks away from the audience to one side, as actors do: nobody wants to see
/// nothing but backs. Where the fighter itself looks, its battle goes on.
class StageTurn : public Component {
  float _least = 110;      // degrees between its view and the way into the picture
  float _turnSpeed = 540;  // degrees a second
  FIELDS(_least, _turnSpeed)

protected:
  void LateUpdate() override;

private:
  float _side = 1;  // the one that it shows: 1 is the right
  float _turn = 0;
};
