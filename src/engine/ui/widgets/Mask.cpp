/*
 * Touches go by the plain rectangle, drawing by the rounded one.
 */
#include "engine/ui/widgets/Mask.h"

#include "engine/ui/paint/Painter.h"

void Mask::BeginClip(Painter& painter) { painter.PushClip(GetBox().Area(), _radius.Radii); }
void Mask::EndClip(Painter& painter) { painter.PopClip(); }
