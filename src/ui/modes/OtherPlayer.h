#pragma once
#include <string>

#include "engine/core/Task.h"

class CharacterIconView;
class DataCharacterHero;
class PlainText;

/// Shows what another game has said about its player, which may be anything.
struct OtherPlayer {
  /// On one line, and cut where it is longer than any name can be.
  static void ShowName(const Handle<PlainText>& label, const std::string& nick);
  /// The first of all heroes stands in for null.
  static void ShowHero(const Handle<CharacterIconView>& cell, Ref<DataCharacterHero> hero);
  /// By the id alone, so without a level.
  static void ShowHero(const Handle<CharacterIconView>& cell, int32_t heroId);
};
