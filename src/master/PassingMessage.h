#pragma once
#include <functional>

#include "engine/core/Task.h"

class PopupManager;

/// Tells of trouble that ends by itself, by the key of its text. The box closes then too: nobody may be there to do it.
Task<> ShowPassingMessage(Ref<PopupManager> pm, std::string key, std::function<bool()> isOver);
