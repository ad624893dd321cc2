#pragma once

class ScenePresenterBase;
class SceneHeaderViewModel;
class UserDataModel;

/// What the header of a side scene shows: the player, the team, and the points of the farming dungeon.
class SceneHeaderUseCase : public Object {
public:
  /// Makes the counter of the farming dungeon where the player has none yet.
  Ref<SceneHeaderViewModel> GetModel(const Ref<UserDataModel>& user, const ScenePresenterBase& parent) const;
  Ref<SceneHeaderViewModel> GetModel(const ScenePresenterBase& parent) const;
};
