/*
 * Splits one set of options between the player and the battle. The player is the first base class,
 * so its engine exists when the run asks for it.
 */
#include "battle/Field.h"

Field::Field(Options options)
    : Player({.sample = options.sample, .seed = options.seed, .pictures = options.pictures}),
      FieldRun(GetEngine(), {.World = options.world,
                             .Stage = options.stage,
                             .Boss = options.boss,
                             .Waves = options.waves,
                             .Overlay = options.overlay || options.pictures,
                             .StepsPerSecond = options.stepsPerSecond,
                             .Prepare = options.prepare}) {}
