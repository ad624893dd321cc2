/*
 * PushHole is undone by the same PopClip that ends an ordinary clip.
 */
#include "engine/ui/widgets/Hole.h"

#include "engine/ui/paint/Painter.h"

void Hole::BeginClip(Painter& painter) { painter.PushHole(GetBox().Area(), _radius.Radii); }
void Hole::EndClip(Painter& painter) { painter.PopClip(); }
