/*
 * Declares components that add no fields and no behaviour of their own to `Component`, so that
 * whatever they do comes from that base class.
 */
#pragma once
#include "engine/scene/Component.h"

// Names that a scene may carry without any effect.
class EnemySpecialSkillNoDamageByTime : public Component {};
class HeroSkillApplyMissileAddStrafe : public Component {};
class MissionHandlerStageClearTargetCount : public Component {};
class MissionHandlerUseShopPet : public Component {};
class SelectEquipListPopupItem : public Component {};
class SelectSkillListPopupItem : public Component {};
class ServerEventInfoPopupItem : public Component {};
class FpsDisplay : public Component {};
