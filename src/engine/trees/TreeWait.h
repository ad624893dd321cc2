#pragma once
#include "engine/trees/ActionTask.h"
#include "engine/trees/Parameter.h"

/// Does nothing for some seconds of the game clock.
class TreeWait : public ActionTask {
public:
  Parameter<float> Seconds = 1;
  FIELDS(Seconds)

private:
  void OnUpdate() override {
    if (ElapsedTime() >= Seconds) EndAction();
  }
};
