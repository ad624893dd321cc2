#pragma once
#include "framework/ui/tables/SpriteTableBase.h"
#include "master/define/CharacterEnums.h"

/// The picture of each stat.
class CommonIconTable : public SpriteTableBase<CommonIconTable, E_CharacterStatus> {};
