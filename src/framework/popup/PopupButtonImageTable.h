#pragma once
#include "framework/popup/ButtonData.h"
#include "framework/ui/tables/SpriteTableBase.h"

/// The faces of the buttons at a window's bottom.
class PopupButtonImageTable : public SpriteTableBase<PopupButtonImageTable, ButtonType> {};
