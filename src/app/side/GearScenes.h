#pragma once

/// The scenes of items, fusion and the equipment list.
void RegisterGearSceneTypes();
