#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"

class Button;
class Text;
class UserDataModel;

/// Starts the account's timed bonus on coins or experience, for a boost item or else an advert. Its piece is `AdsBuff`.
class AdsBuffButton : public Component {
public:
  enum class AdsBuffType { Coin, Exp };

  void Initialize(Ref<UserDataModel> user, AdsBuffType type);
  /// Shows whether it runs, and counts its time down.
  void UpdateTime(Ref<UserDataModel> user, AdsBuffType type);

private:
  /// Whether it runs.
  bool ShowTime();
  void ShowStarts();
  Task<> ClickAsync();
  void StartBuff();

  Ref<UserDataModel> _user;
  AdsBuffType _type = AdsBuffType::Coin;
  bool _isStarting = false;
  Subscription _countdown;
  Subscriptions _following;

  Handle<Node> _on, _off;
  Handle<Text> _remainTime, _rate, _current;
  Handle<Button> _button;
  FIELDS(_on, _off, _remainTime, _rate, _current, _button)
};
