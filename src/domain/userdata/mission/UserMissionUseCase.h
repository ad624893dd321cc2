#pragma once
#include "engine/core/List.h"

struct UserMissionEntity;
class UserMissionModel;
class UserMissionRepository;

/// Reads and changes the missions that the player has at present.
class UserMissionUseCase : public Object {
public:
  UserMissionUseCase();

  /// Missions without a row are left out, and stay in the save.
  List<Ref<UserMissionModel>> GetAll() const;
  /// Null where the player hasn't this mission.
  Ref<UserMissionModel> GetModel(int32_t missionId) const;
  /// The mission that follows in its group; null where the player hasn't one.
  Ref<UserMissionModel> GetNext(const Ref<UserMissionModel>& model) const;

  /// Gives the player a mission, which begins now. False where it is there already.
  bool Add(int32_t missionId);
  bool Remove(const Ref<UserMissionModel>& model);
  void Set(const Ref<UserMissionEntity>& entity);
  void Update(const Ref<UserMissionModel>& model);

private:
  Ref<UserMissionRepository> _repository;
};
