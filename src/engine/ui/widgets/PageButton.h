#pragma once
#include "engine/ui/widgets/Button.h"

/// A button that only turns to another page, as the tabs of a menu do. That costs nothing, so it also takes a tap that
/// may have been meant for what has just closed over it.
class PageButton : public Button {};
