#pragma once
#include "engine/core/Subject.h"

enum class E_Contents : int32_t;
class AccountSkillManager;
class ContentsControlManager;
class SceneParam;
class UserCharacterModel;
class UserDataModel;
class UserRecoveryModel;

/// The running battle as the rules see it. The battle derives from it and puts itself into `App::Session()`; title and
/// download have none.
class PlaySession : public Object {
public:
  // Who plays: the same objects from one login to the next, through all battles. Ask anew rather than keep them.
  static Ref<UserDataModel> CurrentUser();
  static Ref<UserCharacterModel> CurrentHero();
  static Ref<UserRecoveryModel> CurrentEnergy();
  // Between two battles there is no session, while a window may stand open or an answer come in.

  /// Without a session everything is locked.
  static bool IsUnlock(E_Contents contents);
  /// `AddLog` of the session, where there is one.
  static void NoteAction(std::string action);
  /// `SendLookAt` of the session, where there is one.
  static void LookAt(E_Contents contents);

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

  Ref<UserRecoveryModel> Energy() const { return CurrentEnergy(); }
  /// After a subscription has begun or ended: what it gives counts from now on.
  void RenewAccountSkill();

  /// Notes what the player did last, and when, for whoever looks into a crash.
  void AddLog(std::string log);
  const std::string& LastAction() const { return _lastAction; }
  int64_t LastActionTime() const { return _lastActionTime; }

  void SendUseEnergy(int32_t count) { _subjectUseEnergy.Send(count); }
  void SendAscend(int32_t stage) { _subjectAscend.Send(stage); }
  /// The player opens the window of a part of the game.
  void SendLookAt(E_Contents contents) { _subjectLookAt.Send(contents); }
  Observable<int32_t>& OnUseEnergy() { return _subjectUseEnergy; }
  Observable<int32_t>& OnAscend() { return _subjectAscend; }
  Observable<E_Contents>& OnLookAt() { return _subjectLookAt; }

private:
  Ref<::SceneParam> _sceneParam;
  Ref<AccountSkillManager> _accountSkill;
  Ref<ContentsControlManager> _contents;
  float _playTimeForTimeOut = 0;
  std::string _lastAction;
  int64_t _lastActionTime = 0;
  Subject<int32_t> _subjectUseEnergy, _subjectAscend;
  Subject<E_Contents> _subjectLookAt;
};
