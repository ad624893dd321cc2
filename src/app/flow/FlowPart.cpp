/*
 * Gives the parts of the flow short ways to the battle's world, user, character and hero, and to
 * the helpers for saving and granting that they share. World, user, character and hero are looked
 * up through the battle at each call and not kept, so a part sees the present ones.
 */
#include "app/flow/FlowPart.h"

#include "app/flow/BattleFlow.h"
#include "base/App.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleField.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/world/DataWorld.h"
#include "domain/rules/reward/RewardUseCase.h"
#include "domain/session/DoctorManager.h"
#include "domain/session/SceneParam.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "ui/main/BattleUI.h"

FlowPart::FlowPart(BattleFlow& flow) : _flow(&flow), _battle(flow.Battle()), _ui(flow.Ui()) {}
FlowPart::~FlowPart() = default;

const Ref<DataWorld>& FlowPart::World() const { return _battle->DataWorld(); }
const Ref<UserDataModel>& FlowPart::User() const { return _battle->SceneParam()->UserModel; }
const Ref<UserCharacterModel>& FlowPart::Character() const { return _battle->SceneParam()->CharacterModel; }
// Ask again after every wait: the player may have changed heroes, and the handle can be empty.
Handle<GoCharacterHero> FlowPart::Hero() const { return _battle->PlayerManager()->ControlHero(); }
Object* FlowPart::Screen() const { return &*_ui; }

void FlowPart::ForStage(Link subscription) const { _battle->Field().StageSubscriptions().Add(std::move(subscription)); }

void FlowPart::StoreUser() const { New<UserDataUseCase>()->Update(User()); }
void FlowPart::StoreCharacter() const { New<UserCharacterUseCase>()->Update(Character()); }

bool FlowPart::IsStageLogged() const {
  auto& remote = *App::Firebase()->Remote()->GlobalInt();
  if (remote.DisableLogEx == 1 && !App::Doctor()->IsWatch()) return false;
  // Logs only stages near the player's record. With LogReduce at 5 and a best total of 100, stages
  // from 95 up are logged; below 1 there is no such limit.
  return remote.LogReduce < 1 || World()->CurrentStage() >= User()->BestRecordStageTotal() - remote.LogReduce;
}

void FlowPart::Grant(const Rewards& rewards) const { New<RewardUseCase>(User(), Character())->Apply(rewards); }
