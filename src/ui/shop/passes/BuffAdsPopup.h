#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Effect.h"
#include "framework/popup/PopupBase.h"
#include "framework/ui/ButtonClickEventHelper.h"

class BuffAdsManager;
class Button;
class Image;
class Slider;
class Text;
class UserBuffAdsModel;

/// One advert buff: its level, its time, and the buttons that start and raise it.
class BuffAdsPopupItem : public Component {
public:
  /// A buff that has never gained anything starts without an advert.
  static bool IsFree(const UserBuffAdsModel& model);

  void Initialize(Ref<UserBuffAdsModel> model);
  /// Whether the buff can be started, and for what.
  void ShowStart();
  /// It has ended when it returns.
  Task<> LevelUpAnimation();
  void SetActiveMark(bool isRunning);

  const Ref<UserBuffAdsModel>& Data() const { return _data; }
  Observable<>& OnClick() { return ButtonClickEventHelper::OnClickEvent(_button); }
  Observable<>& OnClickLevelUp() { return ButtonClickEventHelper::OnClickEvent(_levelup); }

private:
  void ShowLevel();
  /// The seconds that are left.
  int64_t ShowTime();

  Ref<UserBuffAdsModel> _data;
  Subscriptions _dispose;

  Handle<Text> _title, _desc, _txtLevel, _txtButton, _txtButtonFree, _txtexp, _txtRemain;
  Handle<Node> _adsButtonRoot, _levelupFx, _buttonLockMark;
  Handle<Slider> _slider;
  Handle<Button> _button, _levelup;
  std::vector<Handle<Image>> _icons;
  std::vector<Handle<Effect>> _uieffects;
  FIELDS(_title, _desc, _txtLevel, _txtButton, _txtButtonFree, _txtexp, _txtRemain, _adsButtonRoot, _levelupFx,
         _buttonLockMark, _slider, _button, _levelup, _icons, _uieffects)
};

/// Starts the advert buffs, and raises those that run.
class BuffAdsPopup : public PopupBase {
public:
  Task<> ShowAsync(Ref<BuffAdsManager> manager);

private:
  Task<> StartAsync(Handle<BuffAdsPopupItem> row);
  void LevelUp(BuffAdsPopupItem& row) const;

  bool _isStarting = false;

  Handle<BuffAdsPopupItem> _template;
  Handle<Button> _btn_close;
  FIELDS(_template, _btn_close)
};
