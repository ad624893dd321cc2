/*
 * Presents a level-up: it fills the panel, switches it on, drives the clip by hand, lets the
 * picture float and waits for either close button. The filling comes first, loading of the picture
 * included, so nothing half-done appears.
 */
#include "ui/reward/result/CharacterLevelUpAnimationPanel.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/save/IRepository.h"
#include "engine/core/Tween.h"
#include "engine/ui/input/BackKey.h"
#include "framework/ui/ButtonClickEventHelper.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"
#include "master/hero/HeroMaster.h"
#include "ui/kit/UIExtensionIcons.h"

namespace {
// Falls back to the hero's own data when the appearance system is off, no look is chosen or its
// character isn't found. It serves the picture alone, so level 1 will do.
Ref<DataCharacterHero> HeroInChosenLook(const UserDataModel& user, const UserCharacterModel& hero) {
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::AppearanceSystem) == 1 && user.AppearanceCharacterUid() != 0) {
    if (auto look = App::Repository()->Character()->Get(user.AppearanceCharacterUid())) {
      return DataCharacterHero::Create(HeroMaster::Get(look->HeroId), {}, 1, 0);
    }
  }
  return hero.DataCharacter();
}

// Both copies share master and grow level, so they differ by the level passed in: for a new level
// 8, 7 against 8.
Ref<DataCharacterHero> BareHeroAt(const UserCharacterModel& hero, int32_t level) {
  auto bare = DataCharacterHero::Create(hero.DataCharacter()->Master(), {}, level, hero.GrowLevel());
  bare->ResetAbilityForDisplay();
  return bare;
}
}  // namespace

Task<> CharacterLevelUpAnimationPanel::InitializeAsync(Ref<UserDataModel> userDataModel, int32_t level,
                                                       Ref<UserCharacterModel> characterModel) {
  _animaton->Pause();
  _animaton->SetTime(0);
  // Speed 0 leaves the clip to the tween below, which sets its position on the real clock.
  _animaton->SetSpeed(0);
  UIExtension::Set(_expLevel, level);
  _expSlider->SetValue(0);
  UIExtension::Set(_level, E_Localize::LevelUpFormat, level);
  ButtonClickEventHelper::SetCloseSound(_close2);
  if (_illust)
    co_await UIExtension::LoadCharacterImageAsync(_illust, HeroInChosenLook(*userDataModel, *characterModel));
  _statusView->Initialize(BareHeroAt(*characterModel, level - 1), BareHeroAt(*characterModel, level), false);

  GetNode().SetActive(true);
  BackKey::Swallow(&GetNode());
  BackKey::SetLastResort(&GetNode(), _close2);
  co_await Tween(this, _animaton->Length(), [this](float time) { _animaton->SetNormalizedTime(time); }).On(Clock::Real);
  if (_illust) FloatIllust();
  _statusView->PlayLevelUpAnimation(true).Forget();

  // Clicks are listened for only from here, so a tap during the clip doesn't dismiss the panel.
  // The stat animation isn't waited for.
  co_await WhenAny(_close->OnClick().First(), _close2->OnClick().First());
  GetNode().SetActive(false);
}

void CharacterLevelUpAnimationPanel::FloatIllust() const {
  const float seconds = GlobalConfigMaster::GetFloat(E_GlobalConfig::IllustMoveAniTime);
  Handle<Node> picture = &_illust->GetNode();
  // Both tweens take the same time, which keeps the movement and the growth of 2.5 percent in
  // step.
  MoveLocalAxisTo(picture, 1, 20, seconds).Loop(-1, true).On(Clock::Real);
  ScaleTo(picture, 1.025f, seconds).Loop(-1, true).On(Clock::Real);
}
