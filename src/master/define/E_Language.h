#pragma once
#include "engine/core/Enum.h"

/// The languages of the options. Texts exist in the first four; the others read English.
ENUM(E_Language, Eng, Kor, Jpn, Chn, Es, Ru)
