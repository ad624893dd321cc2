#pragma once
#include "engine/core/Subject.h"
#include "engine/core/Task.h"

class UserMissionModel;
class UserMissionUseCase;

/// Turns the events of a battle into the progress of one mission. It neither claims nor grants, and `MissionGuide`
/// knows where a mission's button leads.
class MissionHandler : public Object {
public:
  /// Not yet started. Null for a mission without data, or of an unknown kind.
  static Ref<MissionHandler> Get(const Ref<UserMissionModel>& mission);

  const Ref<UserMissionModel>& Model() const { return _model; }

  virtual void Initialize(Ref<UserMissionModel> model);
  /// Fetches a count of which no event tells.
  virtual Task<> CheckManual() { co_return; }
  /// Whether the content that the mission is about has opened.
  virtual bool IsReady() const { return true; }
  /// May be called again: it listens once, to the world and the hero of that moment.
  void Start();
  void Release() { _dispose.Dispose(); }
  void UpdateRepository() const;

protected:
  /// Sets the count where the kind can tell it from the player's state, and begins to listen.
  virtual void Watch() = 0;
  bool IsActive() const;

  Subscriptions _dispose;

private:
  Ref<UserMissionModel> _model;
  Ref<UserMissionUseCase> _useCase;
};
