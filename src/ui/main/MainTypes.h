/*
 * Declares the call that registers the main screen's component types.
 */
#pragma once

void RegisterMainTypes();
