/*
 * Joins a resource folder and a model's name into a path; heroes and pets share one folder,
 * enemies have another, and the declared type of the reference decides which applies.
 */
#include "domain/data/character/DataCharacterExtension.h"

#include "domain/data/companion/DataCharacterPet.h"
#include "domain/data/enemy/DataCharacterEnemy.h"
#include "domain/data/hero/DataCharacterHero.h"
#include "master/define/Path.h"

std::string DataCharacterExtension::GetPrefabPath(const Ref<DataCharacterHero>& hero) {
  return Path::RES_CHARACTER + hero->Prefab();
}

std::string DataCharacterExtension::GetPrefabPath(const Ref<DataCharacterPet>& pet) {
  return Path::RES_CHARACTER + pet->Prefab();
}

std::string DataCharacterExtension::GetPrefabPath(const Ref<DataCharacterEnemy>& enemy) {
  return Path::RES_MONSTER + enemy->Prefab();
}
