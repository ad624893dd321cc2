/*
 * Builds or refreshes a hero's 3D figure, then shows it over the screen and holds the caller until
 * the button is clicked.
 */
#include "ui/hero/select/CharacterGetPopup.h"

#include "domain/data/hero/DataCharacterHero.h"
#include "engine/ui/input/BackKey.h"

Task<> ScCharacterEvolutionAnimationView::InitializeAsync(Ref<DataCharacterHero> hero) {
  // A later call reuses the first figure, so only one is created.
  if (_figure) co_return co_await _figure->InitializeAsync(hero, _rawImage);
  _figure = co_await UIExtension::Create3dViewAsync(_rawImage, hero);
}

Task<> CharacterGetPopup::ShowAsync(uint32_t heroId) {
  co_await _view->InitializeAsync(DataCharacterHero::CreateHeroForIcon(int32_t(heroId)));
  _rootObject->SetActive(true);
  BackKey::Swallow(_rootObject);
  BackKey::SetLastResort(_rootObject, _button);
  co_await _button->OnClick().First();
  _rootObject->SetActive(false);
}
