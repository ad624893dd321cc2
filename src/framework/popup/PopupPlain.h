#pragma once
#include "framework/popup/PopupBase.h"

/// A window with nothing of its own: message boxes put their texts into it.
class PopupPlain : public PopupBase {};
