#pragma once
#include "engine/core/Subject.h"
#include "master/define/AppEnums.h"

class AccountSkillManager;
class ContentsControlManager;
class SceneParam;
class UserCharacterModel;
class UserDataModel;
class UserRecoveryModel;

/// The running battle as the rules see it: the live models of the player, through which every change goes while it
/// lasts. The battle derives from it and puts itself into `App::Session()`; title and download have none.
class PlaySession : public Object {
public:
  // For callers that work with a session or without one. Without, models are fresh copies from the stores, bonuses are
  // 0 and contents are locked.
  static Ref<UserDataModel> CurrentUser();
  static Ref<UserCharacterModel> CurrentHero();
  static Ref<UserRecoveryModel> CurrentEnergy();
  static bool IsUnlock(E_Contents contents);

  /// Becomes `App::Session()` and sets up account skills and contents for the player of these parameters.
  void Open(Ref<::SceneParam> param);
  /// Leaves `App::Session()` empty, unless another has opened since.
  void Close();

  const Ref<::SceneParam>& SceneParam() const { return _sceneParam; }
  const Ref<AccountSkillManager>& AccountSkill() const { return _accountSkill; }
  const Ref<ContentsControlManager>& Contents() const { return _contents; }

  /// Seconds of the battle that count towards its time-out.
  float PlayTime() const { return _playTimeForTimeOut; }
  void SetPlayTime(float seconds) { _playTimeForTimeOut = seconds; }

  /// The one model that the screen shows and that paying and granting change; read from the store at its first use.
  const Ref<UserRecoveryModel>& Energy();
  /// After a subscription has begun or ended: what it gives counts from now on.
  void RenewAccountSkill();

  /// Notes what the player did last, and when, for whoever looks into a crash.
  void AddLog(std::string log);
  const std::string& LastAction() const { return _lastAction; }
  int64_t LastActionTime() const { return _lastActionTime; }

  void SendUseEnergy(int32_t count) { _subjectUseEnergy.Send(count); }
  void SendAscend(int32_t stage) { _subjectAscend.Send(stage); }
  Observable<int32_t>& OnUseEnergy() { return _subjectUseEnergy; }
  Observable<int32_t>& OnAscend() { return _subjectAscend; }

private:
  Ref<::SceneParam> _sceneParam;
  Ref<AccountSkillManager> _accountSkill;
  Ref<ContentsControlManager> _contents;
  Ref<UserRecoveryModel> _energy;
  float _playTimeForTimeOut = 0;
  std::string _lastAction;
  int64_t _lastActionTime = 0;
  Subject<int32_t> _subjectUseEnergy, _subjectAscend;
};
