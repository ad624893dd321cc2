/*
 * Declares the step that `Ui::RegisterTypes` calls for abilities.
 */
#pragma once

void RegisterAbilityTypes();
