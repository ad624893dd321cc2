/*
 * Enters this library's component classes in the shared type registry, from which prefabs know
 * them.
 */
#include "base/Base.h"

#include "base/extras/ArtHelpers.h"
#include "base/extras/Placeholders.h"
#include "base/motion/MotionComponents.h"
#include "base/scene/PlainBehaviour.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/screen/TutorialBox.h"

void Base::RegisterTypes() {
  auto& types = TypeRegistry::Shared();
  // A component class missing from these lists stays unknown to prefabs, so a new one has to be
  // added here before a prefab uses it.
  types.Add<SystemTextView, SystemTextCanvas, TutorialBox, PlainBehaviour>();
  types.Add<AnimatorSpeedRandomizer, TrailClearForDeactivate, ParticleTimeCustomizer>();
  types.Add<particle_col_test>();
  types.Add<EnemySpecialSkillNoDamageByTime, HeroSkillApplyMissileAddStrafe, MissionHandlerStageClearTargetCount,
            MissionHandlerUseShopPet, SelectEquipListPopupItem, SelectSkillListPopupItem, ServerEventInfoPopupItem,
            FpsDisplay>();
}
