/*
 * Sets the line's points whenever the node is enabled, which also brings back a line that Update
 * has emptied, and moves its texture along.
 */
#include "sample/battle/LinePoints.h"

#include "engine/core/Time.h"

void LinePoints::OnEnable() {
  _age = 0;
  auto line = Get<LineRenderer>();
  line->WorldSpace = false;
  line->SetPoints(_points);
}

void LinePoints::Update() {
  _age += Time::Delta();
  auto line = Get<LineRenderer>();
  line->TextureOffset += _flow * Time::Delta();
  if (_seconds > 0 && _age > _seconds) line->SetPointCount(0);
}
