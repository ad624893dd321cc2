#pragma once
#include "engine/core/Task.h"
#include "master/define/E_Localize.h"

class Button;
class PopupBase;

/// The life of a filled window that is only looked at, in the common frame: its close button, the back key and a touch
/// outside end it.
Task<> ShowUntilClosed(Handle<PopupBase> window);
/// The same for one with a frame of its own, which a touch outside doesn't close.
Task<> ShowUntilClosed(Handle<PopupBase> window, Handle<Button> close);

/// The same where the window has more ways out: the id of the one that the player took, -1 for the close button.
Task<int32_t> ShowUntilChosen(Handle<PopupBase> window, Handle<Button> close);

/// The life of a filled window that asks, in the common frame. True for Yes; the back key means No.
Task<bool> ShowUntilAnswered(Handle<PopupBase> window, E_Localize yes = E_Localize::SYSTEM_POPUP_YES,
                             E_Localize no = E_Localize::SYSTEM_POPUP_NO);
