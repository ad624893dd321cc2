#pragma once
#include "framework/master/MasterBase.h"

/// Lines of the story dialogues; a story plays its rows in the order of the file.
struct CharacterTextMaster : MasterBase<int32_t, CharacterTextMaster> {
  int32_t id = 0;
  std::string GroupKey;  ///< The story.
  int32_t Position = 0;  ///< Odd speaks from the right, even from the left.
  std::string Color;     ///< Tints the speaker's picture while it enters.
  /// "Shiny/" with brightness in thousandths and two times in milliseconds; negative ones keep what is set.
  std::string ParamString;
  std::string Character;  ///< "Current" is the player's own hero.
  std::string Kr, Eng, Jpn;
  int32_t Scale = 0;                           ///< Of the picture, in thousandths; 0 means 1000.
  std::string KrFemale, EngFemale, JpnFemale;  ///< What a heroine says instead, where it differs.
  std::string Chn, ChnFemale;
  FIELDS(id, GroupKey, Position, Color, ParamString, Character, Kr, Eng, Jpn, Scale, KrFemale, EngFemale, JpnFemale,
         Chn, ChnFemale)
};
