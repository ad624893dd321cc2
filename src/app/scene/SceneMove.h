#pragma once
#include "engine/core/Task.h"

enum class E_EquipSlot : int32_t;
enum class E_Scene : int32_t;
class UserCharacterModel;
class UserEquipModel;

/// The common moves between scenes. Those that give no task don't wait for the new scene.
struct SceneMove {
  /// Leaves the battle and closes all windows first.
  static void ToTitle();
  static void ToDownload(uint32_t masterVersion, uint32_t resourceVersion);
  static void ToItem();
  /// `main` may be null.
  static void ToFusion(Ref<UserEquipModel> main);
  static void ToEquipList();
  /// To fill a slot of this hero.
  static void ToEquipList(Ref<UserCharacterModel> hero, E_EquipSlot slot);
  static void ToLobby();
  static void ToTeamEdit();
  static void ToCharacter(uint32_t heroUid);
  // Behind the fader's cover.
  static Task<> LobbyWithFadeInAsync();
  static Task<> TitleWithFadeInAsync();
  /// Does nothing for a scene that needs more than its name.
  static void Move(E_Scene scene);
};
