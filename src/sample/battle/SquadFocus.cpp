#include "sample/battle/SquadFocus.h"

#include "sample/battle/Arena.h"

void SquadFocus::Update() {
  Vec3 middle(0);
  auto& heroes = Arena::Current().Fighters(Side::Heroes);
  for (auto& hero : heroes) middle += hero->GetNode().Position() / float(heroes.size());
  if (heroes.empty()) middle = _camp->Position();
  middle.x *= 0.3f;  // the field isn't much wider than the picture
  middle.y = 0;
  GetNode().SetPosition(middle + _offset);
}
