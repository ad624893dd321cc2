#include "app/side/GearScenes.h"

#include "app/scene/SceneMove.h"
#include "app/side/ScEquipList.h"
#include "app/side/ScFusion.h"
#include "app/side/ScItem.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "engine/core/TypeRegistry.h"
#include "framework/scene/SceneManager.h"
#include "master/define/ItemEnums.h"

void RegisterGearSceneTypes() {
  auto& types = TypeRegistry::Shared();
  types.Add<ScItemListViewItem, ScItemListView, ScItemView, ScItemPresenter>();
  types.Add<ScFusionListViewItem, ScFusionListView, ScFusionView, ScFusionPresenter>();
  types.Add<ScEquipListView, ScEquipListPresenter>();
}

void SceneMove::ToItem() { SceneManager::LoadSceneAsync<ScItemPresenter>().Forget(); }

void SceneMove::ToFusion(Ref<UserEquipModel> main) {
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
