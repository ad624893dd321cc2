/*
 * Keys a colour table by ButtonType; all behaviour comes from ColorTableBase.
 */
#pragma once
#include "framework/popup/ButtonData.h"
#include "framework/ui/ColorTableBase.h"

class PopupButtonColorTable : public ColorTableBase<PopupButtonColorTable, ButtonType> {};
