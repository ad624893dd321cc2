#pragma once

class UserDataModel;
class Sprite;

/// What the account and data buttons of one showing of the settings do. An action may outlast the window.
class SettingActions : public Object {
public:
  /// Null at a title without a save.
  explicit SettingActions(Ref<UserDataModel> user);
  ~SettingActions() override;

  Task<> SaveAsync();
  Task<> RedeemCouponAsync();
  Task<> ChangeNickAsync();
  Task<> LinkAsync(Ref<Sprite> googleSprite);
  // These end at the title.
  Task<> ChangeLanguageAsync();
  Task<> ClearCacheAsync();
  Task<> RestartAsync();
  Task<> ResetDataAsync();

  /// Tells what a battle loses by it.
  static std::string TitleQuestion();
  /// Whether the player wants to go there. The question goes with the battle that it is about.
  static Task<bool> AskForTitleAsync();

  /// The window shall close.
  Observable<>& OnClose() { return _subjectClose; }
  /// Nickname or link are new.
  Observable<>& OnAccountChange() { return _subjectAccountChange; }
  void WindowHasClosed();

private:
  Task<> PrepareForTitleAsync(bool saveServer);
  /// As soon as the window has closed.
  void GoToTitle();

  Ref<UserDataModel> _user;
  std::string _code;  // as typed last, until it is accepted
  bool _isSaving = false, _toTitle = false, _hasWindow = true;
  Subject<> _subjectClose, _subjectAccountChange;
};
