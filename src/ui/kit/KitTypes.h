#pragma once

/// Makes the components of ui/kit known to prefabs.
void RegisterKitTypes();
