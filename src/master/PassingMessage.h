#pragma once
#include <functional>

#include "engine/core/Task.h"

class PopupManager;

/// Asks as long as the question stays the same. When another one would be right, or none, which is empty, it closes by
/// itself and means No.
Task<bool> AskWhileItHolds(Ref<PopupManager> pm, std::function<std::string()> question);

/// Tells of trouble that ends by itself, by the key of its text. The box closes then too: nobody may be there to do it.
Task<> ShowPassingMessage(Ref<PopupManager> pm, std::string key, std::function<bool()> isOver);
