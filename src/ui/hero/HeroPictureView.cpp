/*
 * Shows a hero as an illustration or as a 3D figure, whichever the master configuration asks for
 * at the call. The figure is made once and then refilled for later heroes.
 */
#include "ui/hero/HeroPictureView.h"

#include "base/screen/UIExtension.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "ui/kit/UIExtensionIcons.h"
#include "ui/kit/icons/UICharacter3DView.h"

bool HeroPictureView::IsIllustMode() { return GlobalConfigMaster::GetInt(E_GlobalConfig::IllustMode) == 1; }

Task<> HeroPictureView::ShowAsync(Ref<DataCharacterHero> hero, Ref<DataCharacterHero> look) {
  UIExtension::SetActive(_characterIllust, IsIllustMode());
  if (IsIllustMode()) {
    for (auto& frame : _characterFrames) frame->SetColor(hero->Color());
    UIExtension::SetActive(_characterImage, false);
    if (_characterIllust) co_await UIExtension::LoadCharacterImageAsync(_characterIllust, look ? look : hero);
    co_return;
  }

  _wanted = hero;
  // Overlapping calls share one creation: if B is asked for while A's figure is still being made,
  // both calls resume with `_wanted` at B and draw B.
  if (!_making) _making = MakeViewAsync(hero);
  co_await *_making;
  co_await _character3dView->InitializeAsync(_wanted, _characterImage);
}

Task<> HeroPictureView::MakeViewAsync(Ref<DataCharacterHero> hero) {
  _character3dView = co_await UIExtension::Create3dViewAsync(_characterImage, hero);
}
