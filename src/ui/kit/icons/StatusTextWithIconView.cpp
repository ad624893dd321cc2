/*
 * Writes one stat with its rise, and later plays that rise as a clip followed by a number counting
 * up. Initiailze must come first, since it stores the pair of stats that LevelUpAnimation reads.
 * The count is kept in a member and not awaited, so the next filling can kill it.
 */
#include "ui/kit/icons/StatusTextWithIconView.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "base/sound/SoundManager.h"
#include "engine/core/Format.h"
#include "engine/ui/paint/Sprite.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"

void StatusTextWithIconView::Initiailze(Ref<CharacterStatusEntity> characterStatus,
                                        Ref<CharacterStatusEntity> nextStatus, bool isShowNextLevel) {
  // A count still running would go on writing the former stat over the new text.
  if (_counting) _counting->Kill();
  if (_animation) _animation->Stop();
  UIExtension::SetActive(_animation, false);
  _current = characterStatus;
  _next = nextStatus;
  if (!_current) return GetNode().SetActive(false);

  if (_icon) _icon->SetSprite(_current->GetIcon());
  UIExtension::Set(_nameUgui, CharacterStatusEntityExtension::GetName(_current->Type()));
  // Without a next stat the rise is 0 and the plain value is shown. A fall is written here as
  // well, while LevelUpAnimation wants at least 1.
  const int64_t rise = _next ? _next->ValueLong() - _current->ValueLong() : 0;
  if (rise != 0 && isShowNextLevel) {
    UIExtension::Set(_statusUgui, E_Localize::StatusWithNextLevelFormat, _current->GetString(), rise);
  } else {
    UIExtension::Set(_statusUgui, _current->GetString());
  }
}

Task<> StatusTextWithIconView::LevelUpAnimation() {
  // Kept to be compared after the clip, because the row can be filled again while this waits.
  const Ref<CharacterStatusEntity> current = _current;
  const int64_t rise = current && _next ? _next->ValueLong() - current->ValueLong() : 0;
  if (rise < 1) co_return;

  if (_animation) {
    UIExtension::SetActive(_animation, true);
    _animation->SetNormalizedTime(0);
    UIExtension::Set(_upgradeText, Format("+{0:N0}", rise));
    const float speed = GlobalConfigMaster::GetFloat(E_GlobalConfig::CharacterGrowLevelAnimationSpeed);
    co_await Tween(this, _animation->Length() / speed, [this](float t) { _animation->SetNormalizedTime(t); })
        .Of("rise")
        .On(Clock::Real);
  }
  if (current != _current) co_return;  // it has been filled anew meanwhile

  // The setting is in milliseconds: 500 gives half a second.
  const float seconds = float(GlobalConfigMaster::GetInt(E_GlobalConfig::CharacterGrowLevelAnimationTime)) * 0.001f;
  _counting = Tween(this, seconds, [this, current, rise](float t) {
                // A rise of 200 stands at 50 when t is 0.25. The last step takes the whole number
                // itself, as a float can't hold every large one exactly.
                const int64_t counted = t == 1 ? rise : RoundEven64(float(rise) * t);
                UIExtension::Set(_statusUgui, current->GetStringOfLong(current->ValueLong() + counted));
              }).On(Clock::Real);
  App::Sound()->PlaySe("se_status_up");
}
