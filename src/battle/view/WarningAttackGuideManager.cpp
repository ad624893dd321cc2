/*
 * Makes the marks that announce attacks from prefabs and keeps a handle to each copied node in
 * _caches. The spawners go through MakeAsync and then place or initialize the guide it returns;
 * the guide's own completion destroys the node and sweeps the list. Covering searches that same
 * list, and the one-time explanation uses it to notice when a mark has come under the player's
 * hero.
 */
#include "battle/view/WarningAttackGuideManager.h"

#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/root/IBattleScreen.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Localize.h"

// Checks the template for the wanted component before it copies, so a prefab of another kind
// yields an empty handle and leaves no stray node in the scene.
template <class Guide>
Task<Handle<Guide>> WarningAttackGuideManager::MakeAsync(std::string name) {
  Ref<Prefab> prefab = co_await _templateCache->GetOrLoadAsync(std::move(name));
  if (!prefab || !prefab->Template().Get<Guide>()) co_return nullptr;

  Handle<Node> node = prefab->CopyTo(Scenes::Active()->Top());
  Handle<Guide> guide = node->Get<Guide>();
  _caches.push_back(node);
  // The sweep goes by empty handles and not by this node, so entries whose nodes ended in some
  // other way are dropped with it.
  guide->OnComplete().SubscribeOnce(this, [this, node] {
    node->Destroy();
    std::erase_if(_caches, [](const Handle<Node>& live) { return !live; });
  });
  co_return guide;
}

void WarningAttackGuideManager::BeginSign(GoCharacterBase& character) {
  _announcers.insert(&character.GetNode());
  if (!_hasExplained) ExplainAtMark(&character);
}

void WarningAttackGuideManager::ExplainAtMark(Handle<GoCharacterBase> announcer) {
  const int32_t lastWorld = GlobalConfigMaster::GetInt(E_GlobalConfig::BossAttackWarningWorld);
  // A record equal to the configured world still gets the text: with 3 configured, a best of 3 is
  // told and a best of 4 isn't.
  if (PlaySession::CurrentUser()->BestRecordWorld() > lastWorld) return;
  _untilMark = EveryFrame().Subscribe(this, [=, this] {
    const auto hero = BattleManager::PlayersHero();
    // A margin of 0 asks for a mark over the hero's very position. The mark may be anybody's, as
    // the list doesn't record who announced it.
    if (!hero || !announcer || announcer->IsDie() || Covering(hero->Position(), 0).empty()) return;
    _hasExplained = true;
    const Ref<IBattleScreen> screen = BattleManager::Instance()->UI();
    screen->ShowTextAsync(E_Localize::Tutorial_BossAttack, 2.5f, E_FrameColor::Red, true).Forget();
    announcer->OnDieBefore().SubscribeOnce(announcer.get(), [](auto&&...) {
      if (BattleManager::IsExist()) BattleManager::Instance()->UI()->HideText(E_Localize::Tutorial_BossAttack);
    });
    // Comes last, because the closure that is running belongs to this subscription and its
    // captures are read above.
    _untilMark.Dispose();
  });
}

Task<Handle<WarningAttackGuideGround>> WarningAttackGuideManager::SpawnGround(std::string templateName, Vec3 pos,
                                                                              float size) {
  auto guide = co_await MakeAsync<WarningAttackGuideGround>(std::move(templateName));
  if (guide) {
    // The prefab is one unit across, so the scale is a diameter: size 3 gives a circle of radius
    // 1.5.
    guide->GetNode().SetLocalScale(size);
    guide->GetNode().SetPosition(pos);
  }
  co_return guide;
}

Task<Handle<WarningAttackGuideLine>> WarningAttackGuideManager::SpawnLine(Handle<Node> characterTrm, float size,
                                                                          uint32_t layermask, int32_t reflectCount,
                                                                          float customAngle, float limitDistance) {
  auto guide = co_await MakeAsync<WarningAttackGuideLine>("WarningAttackGuideLine");
  if (guide) guide->Initialize(characterTrm, size, layermask, reflectCount, customAngle, limitDistance);
  co_return guide;
}

Task<Handle<WarningAttackGuideTrail>> WarningAttackGuideManager::SpawnTrail(Handle<Node> characterTrm, float lifeTime,
                                                                            float size, uint32_t layermask,
                                                                            int32_t maxDistance) {
  auto guide = co_await MakeAsync<WarningAttackGuideTrail>("WarningAttackGuideTrail");
  if (guide) guide->Initialize(characterTrm, lifeTime, size, layermask, maxDistance);
  co_return guide;
}

void WarningAttackGuideManager::Clear() {
  // The list is emptied before anything is destroyed, so a sweep of _caches set off meanwhile
  // can't disturb this loop.
  for (auto& node : std::exchange(_caches, {})) {
    if (node) node->Destroy();
  }
}

std::vector<Handle<WarningAttackGuideBase>> WarningAttackGuideManager::Covering(Vec3 point, float margin) const {
  std::vector<Handle<WarningAttackGuideBase>> guides;
  for (auto& node : _caches) {
    // A node may be gone while its entry still waits for the next sweep.
    auto guide = node ? node->Get<WarningAttackGuideBase>() : nullptr;
    if (guide && guide->Covers(point, margin)) guides.push_back(guide);
  }
  return guides;
}
