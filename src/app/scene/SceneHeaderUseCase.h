#pragma once

class IRepository;
class ScenePresenterBase;
class SceneHeaderViewModel;
class UserDataModel;

/// What the header of a side scene shows: the player, the team, and the points of the farming dungeon.
class SceneHeaderUseCase : public Object {
public:
  explicit SceneHeaderUseCase(Ref<IRepository> repository) : _repository(std::move(repository)) {}

  /// Makes the counter of the farming dungeon where the player has none yet.
  Ref<SceneHeaderViewModel> GetModel(const Ref<UserDataModel>& user, const ScenePresenterBase& parent) const;
  Ref<SceneHeaderViewModel> GetModel(const ScenePresenterBase& parent) const;

private:
  Ref<IRepository> _repository;
};
