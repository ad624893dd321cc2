/*
 * Declares the call that adds the result types to the registry.
 */
#pragma once

void RegisterResultTypes();
