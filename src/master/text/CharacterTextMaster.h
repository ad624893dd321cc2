#pragma once
#include "framework/master/MasterBase.h"

/// Lines of the story dialogues; a story plays its rows in the order of the file.
struct CharacterTextMaster : MasterBase<int32_t, CharacterTextMaster> {
  int32_t id = 0;
  std::string GroupKey;  ///< The story that the line belongs to; a story plays its rows in file order
  int32_t Position = 0;  ///< Speaker side: odd numbers right, even numbers left
  std::string Color;     ///< HTML colour of the speaker's picture while the line enters; empty for white
  /// Effect parameters separated by "/": "Shiny", then brightness in thousandths, then two times in ms of the shine
  /// effect; a negative number keeps the effect's own setting
  std::string ParamString;
  std::string Character;  ///< Speaker; "Current" means the player's current hero
  std::string Kr;         ///< Korean text
  std::string Eng;        ///< English text
  std::string Jpn;        ///< Japanese text
  int32_t Scale = 0;      ///< Size of the speaker's picture in thousandths; below 1 means normal size
  std::string KrFemale;   ///< Korean text for a female current hero
  std::string EngFemale;  ///< English text for a female current hero
  std::string JpnFemale;  ///< Japanese text for a female current hero
  std::string Chn;        ///< Chinese text
  std::string ChnFemale;  ///< Chinese text for a female current hero
  FIELDS(id, GroupKey, Position, Color, ParamString, Character, Kr, Eng, Jpn, Scale, KrFemale, EngFemale, JpnFemale,
         Chn, ChnFemale)
};
