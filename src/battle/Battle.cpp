/*
 * Fills the shared type registry with the classes of the battlefield: characters, stage parts,
 * camera, warning marks, touch controls and gauges. Classes whose headers are included here are
 * added directly, in groups; missiles, stage and behaviour tasks are left to register functions of
 * their own, called in between. It has to run before anything looks these classes up in the
 * registry.
 */
#include "battle/Battle.h"

#include "battle/ai/AiTypes.h"
#include "battle/character/BattleFieldObject.h"
#include "battle/character/CharacterAnimation.h"
#include "battle/character/CharacterComponents.h"
#include "battle/character/CharacterFieldComponents.h"
#include "battle/character/CharacterWeaponAttacher.h"
#include "battle/character/CollisionEventHandler.h"
#include "battle/character/enemy/LookAtTargetForCharacter.h"
#include "battle/missile/MissileTypes.h"
#include "battle/stage/PropSpread.h"
#include "battle/stage/StageTypes.h"
#include "battle/view/AudienceTurn.h"
#include "battle/view/BattleCamera.h"
#include "battle/view/EffectSound.h"
#include "battle/view/WarningAttackGuides.h"
#include "battle/view/input/TouchControlView.h"
#include "battle/view/overlay/BattleFieldTextView.h"
#include "battle/view/overlay/ChargeSkillBar.h"
#include "battle/view/overlay/EnemyHpBars.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "battle/view/overlay/GoDamageText.h"
#include "battle/view/overlay/HeroHpBar.h"
#include "battle/view/overlay/HpGaugeBar.h"
#include "battle/view/overlay/HpGaugeBarOverlap.h"
#include "battle/view/overlay/ShieldGaugeBar.h"
#include "engine/core/TypeRegistry.h"

void Battle::RegisterTypes() {
  // Held by reference, so that the classes go into the shared registry itself and not into a copy.
  auto& types = TypeRegistry::Shared();
  types.Add<BattleFieldObject, BattleFieldObjectStatic, CollisionEventHandler, CharacterWeaponAttacher>();
  types.Add<CharacterAnimation, CharacterAnimationGroupComponent>();
  types.Add<AnimationGameObjectChanger, AnimationMaterialChanger, CharacterComponentObjectActivator>();
  RegisterMissileTypes();
  RegisterStageTypes();
  types.Add<CharacterComponentBronzeGearRunFx, CharacterComponentCollisionAttacker, CharacterComponentGroundPlane>();
  types.Add<LookAtTargetForCharacter, PropSpread>();
  types.Add<AudienceTurn, EffectSound, BattleCamera, AutoCameraByTargetCamera>();
  types.Add<WarningAttackGuideGround, WarningAttackGuideLine, WarningAttackGuideTrail>();
  types.Add<DashCooltimeView, ChargeSkillBar, TouchControlView, CharacterDirectionView>();
  types.Add<FieldOverlay, GoDamageText, BattleFieldTextView, ShieldGaugeBar>();
  // A new gauge class belongs in such a list as well; deriving from a listed one doesn't register
  // it.
  types.Add<HpGaugeBar, HeroHpBar, HeroSubGaugeBar, HpGaugeBarOverlap, HpGaugeBarOverlap2, EnemyReinforceHpBar,
            EnemyBossHpBar>();
  // Behaviour tasks such as NcAttackNormal are defined inside their .cpp files and can't be named
  // here.
  RegisterAiTypes();
}
