#pragma once

class IRepository;
class ScenePresenterBase;
class SceneHeaderViewModel;
class UserDataModel;

/// Asked by the side scenes for their header, which shows nothing of the player at present: the answer is null.
class SceneHeaderUseCase : public Object {
public:
  explicit SceneHeaderUseCase(Ref<IRepository> repository) : _repository(std::move(repository)) {}

  /// Makes the counter of the farming dungeon where the player has none yet.
  Ref<SceneHeaderViewModel> GetModel(const Ref<UserDataModel>& user, const ScenePresenterBase& parent) const;
  Ref<SceneHeaderViewModel> GetModel(const ScenePresenterBase& parent) const;

private:
  Ref<IRepository> _repository;
};
