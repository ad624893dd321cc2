/*
 * Shared helpers for gimmicks: one copies a template under a parent node, the others turn a
 * touched collider into a character or a team. The lookups answer with nothing for a destroyed
 * collider, so contact handlers can pass on what they get.
 */
#include "battle/stage/gimmicks/GoGimmickBase.h"

#include "battle/character/GoCharacterBase.h"
#include "battle/root/BattleManager.h"
#include "battle/root/BattlePrefabCache.h"
#include "engine/physics/Collider.h"
#include "master/define/CharacterEnums.h"
#include "master/define/SceneNames.h"

// The parent is used only after the loading, so it must still exist then. The template's own
// offset is dropped.
Task<Handle<Node>> GoGimmickBase::MakeAsync(std::string path, Handle<Node> parent) {
  auto prefab = co_await BattleManager::Instance()->PrefabCache()->GetOrLoadAsync(path);
  if (!prefab) throw std::runtime_error("there is no prefab " + path);
  auto node = prefab->CopyTo(*parent);
  node->SetLocalPosition(Vec3(0));
  co_return node;
}

Handle<GoCharacterBase> GoGimmickBase::LeaverOf(const Collider& collider) {
  return collider.IsDestroyed() ? nullptr : collider.Get<GoCharacterBase>();
}

Handle<GoCharacterBase> GoGimmickBase::CharacterOf(const Collider& collider) {
  auto character = LeaverOf(collider);
  return character && character->IsActive() ? character : nullptr;
}

// Goes by the tag alone, so it also answers for an inactive character.
std::optional<E_Team> GoGimmickBase::TeamOf(const Collider& collider) {
  if (collider.IsDestroyed()) return {};
  const Node& node = collider.GetNode();
  if (node.HasTag(Const::TAG_Player)) return E_Team::Player;
  if (node.HasTag(Const::TAG_Enemy)) return E_Team::Enemy;
  if (node.HasTag(Const::TAG_Neutral)) return E_Team::Neutral;
  return {};
}
