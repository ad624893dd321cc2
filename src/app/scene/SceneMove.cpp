/*
 * Starts scene changes by the type of the presenter to load. Where a scene needs arguments, a
 * callback gives them to its initialisation; it may run after the function here has returned, so
 * it captures by value. Moves without a task let the loading run on its own, while the two with a
 * fade can be awaited to the end.
 */
#include "app/scene/SceneMove.h"

#include "app/download/ScDownloadPresenter.h"
#include "app/side/ScCharacterPresenter.h"
#include "app/side/ScEquipList.h"
#include "app/side/ScFusion.h"
#include "app/side/ScItem.h"
#include "app/side/ScLobbyPresenter.h"
#include "app/side/ScTeamEditPresenter.h"
#include "app/title/ScTitlePresenter.h"
#include "base/App.h"
#include "domain/ports/IScenes.h"
#include "domain/session/DeviceManager.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/scene/Scenes.h"
#include "framework/fader/ScreenFader.h"
#include "framework/popup/PopupManager.h"
#include "framework/scene/SceneManager.h"
#include "master/define/AppEnums.h"
#include "ui/kit/price/CurrencyView.h"

void SceneMove::ToTitle() {
  // The battle, device events, windows and currency bars are all dealt with before loading begins.
  // The load isn't awaited, so the caller goes on while the old scene may still be there.
  IScenes::Current().LeaveBattle();
  App::Device()->ReleaseEvent();
  App::Popup()->CloseAll();
  for (auto& bar : Scenes::FindAll<CurrencyView>()) bar->GetNode().Destroy();
  SceneManager::LoadSceneAsync<ScTitlePresenter>().Forget();
}

void SceneMove::ToDownload(uint32_t masterVersion, uint32_t resourceVersion) {
  SceneManager::LoadSceneAsync<ScDownloadPresenter>([=](Handle<ScDownloadPresenter> download) {
    return download->InitializeAsync(masterVersion, resourceVersion);
  }).Forget();
}

void SceneMove::ToLobby() { SceneManager::LoadSceneAsync<ScLobbyPresenter>().Forget(); }

void SceneMove::ToTeamEdit() { SceneManager::LoadSceneAsync<ScTeamEditPresenter>().Forget(); }

void SceneMove::ToCharacter(uint32_t heroUid) {
  SceneManager::LoadSceneAsync<ScCharacterPresenter>([=](Handle<ScCharacterPresenter> scene) {
    return scene->InitializeAsync(heroUid);
  }).Forget();
}

void SceneMove::ToItem() { SceneManager::LoadSceneAsync<ScItemPresenter>().Forget(); }

void SceneMove::ToFusion(Ref<UserEquipModel> main) {
  // The captured reference keeps the piece alive until the scene takes it.
  SceneManager::LoadSceneAsync<ScFusionPresenter>([=](Handle<ScFusionPresenter> scene) {
    return scene->InitializeAsync(main);
  }).Forget();
}

void SceneMove::ToEquipList() {
  SceneManager::LoadSceneAsync<ScEquipListPresenter>([](Handle<ScEquipListPresenter> scene) {
    return scene->InitializeEquipListAsync();
  }).Forget();
}

void SceneMove::ToEquipList(Ref<UserCharacterModel> hero, E_EquipSlot slot) {
  SceneManager::LoadSceneAsync<ScEquipListPresenter>([=](Handle<ScEquipListPresenter> scene) {
    return scene->InitializeEquipListAsync(hero, slot);
  }).Forget();
}

Task<> SceneMove::LobbyWithFadeInAsync() {
  // Each step is awaited: the cover must be closed before the load and opens only when the new
  // scene is there.
  co_await App::ScreenFader()->FadeIn();
  co_await SceneManager::LoadSceneAsync<ScLobbyPresenter>();
  co_await App::ScreenFader()->FadeOut();
}

Task<> SceneMove::TitleWithFadeInAsync() {
  co_await App::ScreenFader()->FadeIn();
  co_await SceneManager::LoadSceneAsync<ScTitlePresenter>();
  co_await App::ScreenFader()->FadeOut();
}

void SceneMove::Move(E_Scene scene) {
  if (scene == E_Scene::ScLobby) ToLobby();
  if (scene == E_Scene::ScTeamEdit) ToTeamEdit();
  // Unlike ToTitle, this neither leaves the battle nor closes windows; it only fades.
  if (scene == E_Scene::ScTitle) TitleWithFadeInAsync().Forget();
  if (scene == E_Scene::ScEquipList) ToEquipList();
  // No piece is chosen beforehand on this way.
  if (scene == E_Scene::ScFusion) ToFusion(nullptr);
  if (scene == E_Scene::ScItem) ToItem();
}
