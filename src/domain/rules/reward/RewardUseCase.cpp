/*
 * Hands each reward to the store that keeps its kind. Every overload of `Apply` ends in the one
 * that takes a type, whose switch picks the helper; what has no helper of its own falls to
 * `GiveToAccount`. Experience can lead back into `Apply`, as new levels bring rewards themselves.
 * The two models and `_putOn` are shared by all rewards of a batch, so later ones see what earlier
 * ones changed. The `ApplyAndSave` pair writes the save once the rewards are in.
 */
#include "domain/rules/reward/RewardUseCase.h"

#include <algorithm>

#include "base/App.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataLevelReward.h"
#include "domain/data/reward/DataRewardGroup.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/rules/growth/ContentsControlManager.h"
#include "domain/rules/reward/EquipGenerateSystem.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/account/UserDataUseCase.h"
#include "domain/userdata/buff/UserMonthlyFeeUseCase.h"
#include "domain/userdata/equip/UserEquipEntity.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/equip/UserEquipRuneUseCase.h"
#include "domain/userdata/equip/UserEquipUseCase.h"
#include "domain/userdata/hero/UserCharacterEntity.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/hero/UserCharacterRepository.h"
#include "domain/userdata/hero/UserCharacterUseCase.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/UserLogUseCase.h"
#include "domain/userdata/mission/UserEventPassUseCase.h"
#include "domain/userdata/pet/UserPetUseCase.h"
#include "domain/userdata/recovery/UserRecoveryModel.h"
#include "domain/userdata/recovery/UserRecoveryUseCase.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/save/NewFlagSaveData.h"
#include "domain/userdata/save/RepositoryStoreLocal.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "master/define/ConstExtension.h"
#include "master/define/EquipEnums.h"
#include "master/define/ItemEnums.h"
#include "master/define/ShopEnums.h"
#include "master/item/EquipMaster.h"
#include "master/item/ItemMaster.h"

namespace {
uint32_t StartMonthlyPass(int32_t passId) {
  const uint32_t uid = New<UserMonthlyFeeUseCase>()->Add(passId);
  // Comes after `Add`, so that the renewal can take the new pass into account. Without a session
  // there is nothing to renew.
  if (App::Session()) App::Session()->RenewAccountSkill();
  return uid;
}
}  // namespace

RewardUseCase::RewardUseCase(Ref<UserDataModel> userModel, Ref<UserCharacterModel> characterModel)
    : _userModel(std::move(userModel)),
      _userCharacterModel(std::move(characterModel)),
      _equipUseCase(New<UserEquipUseCase>()),
      _runeUseCase(New<UserEquipRuneUseCase>()),
      _userDataUseCase(New<UserDataUseCase>()) {}

uint32_t RewardUseCase::Apply(E_ItemType itemType, int32_t itemId, int64_t itemValue, int32_t seed, Origin origin) {
  // An item id may stand for another kind, so the type is settled before the switch.
  if (itemType == E_ItemType::Item) itemType = ConstExtension::ConvertyItemType(itemId);
  // Cards, pets and energy take this narrowed count; items and account values keep all 64 bits.
  // Equipment, heroes and passes use neither: a value of 3 still gives one piece.
  int32_t count = ToInt32(double(itemValue));
  switch (itemType) {
    case E_ItemType::Equip: return GiveEquip(itemId, seed);
    case E_ItemType::Item: return GiveItem(itemId, itemValue);
    case E_ItemType::Character: return GiveHero(itemId);
    case E_ItemType::MonthlyFee: return StartMonthlyPass(itemId);
    case E_ItemType::Skill: GiveCards(itemId, count); break;
    case E_ItemType::Pet: New<UserPetUseCase>()->Add(itemId, count); break;
    case E_ItemType::Energy: GiveEnergy(count); break;
    default: GiveToAccount(itemType, itemValue, origin);
  }
  return 0;
}

uint32_t RewardUseCase::Apply(const Ref<UserTreasureEntity>& treasure) {
  // The seed was drawn with the treasure, so equipment in it comes out as was settled then.
  return Apply(E_ItemType(treasure->ItemType), treasure->ItemId, treasure->ItemValue, treasure->Seed);
}

uint32_t RewardUseCase::Apply(const Ref<DataRewardItem>& data, Origin origin) {
  // Must come first: type, id, value and seed are read from the opened reward.
  data->OpenChest();
  // The uid is written back so that whoever shows the reward can find the piece.
  data->SetRewardedUid(Apply(data->ItemType(), data->ItemId(), data->ItemValue(), data->Seed(), origin));
  return data->UidForRewarded();
}

void RewardUseCase::Apply(const List<Ref<DataRewardItem>>& datas, Origin origin) {
  // The order counts: of two equally good pieces for a free slot, the first is put on.
  for (auto& data : datas) Apply(data, origin);
}

void RewardUseCase::ApplyAndSave(const Ref<DataRewardItem>& data) {
  Apply(data);
  New<RepositoryStoreLocal>()->UpdateWithSave();
}

void RewardUseCase::ApplyAndSave(const Ref<DataRewardGroup>& dataGroup, Origin origin) {
  Apply(dataGroup->Rewards(), origin);
  // One save for the whole group, after its last reward, so no save is written with half of it.
  New<RepositoryStoreLocal>()->UpdateWithSave();
}

// Adds to the account model and stores it. A type that is not listed changes nothing and is not
// stored.
void RewardUseCase::GiveToAccount(E_ItemType type, int64_t amount, Origin origin) {
  switch (type) {
    case E_ItemType::Coin:
    case E_ItemType::CoinStage: _userModel->AddCoin(amount); break;
    case E_ItemType::Gem: _userModel->AddGem(amount, origin == Origin::Bought); break;
    // These are paid gems whatever the origin says.
    case E_ItemType::PayGem: _userModel->AddGem(amount, true); break;
    case E_ItemType::Ruby: _userModel->AddRuby(amount); break;
    case E_ItemType::AscendPoint: _userModel->AddAscendPoint(amount); break;
    case E_ItemType::Mileage: _userModel->AddMileage(amount); break;
    // Returns at once, because `GiveUserExp` stores the model itself, before the level rewards go
    // out.
    case E_ItemType::UserExp: return GiveUserExp(amount);
    default: return;
  }
  _userDataUseCase->Update(_userModel);
}

void RewardUseCase::GiveUserExp(int64_t amount) {
  if (auto& session = App::Session()) session->Contents()->StampForDiff();  // a new level may open something
  const int32_t before = _userModel->Level();
  _userModel->AddExp(amount);
  _userDataUseCase->Update(_userModel);
  // Going from level 4 to 7 grants the rewards of 5, 6 and 7.
  if (_userModel->Level() > before) ProcessUserLevelUp(before, _userModel->Level());
}

void RewardUseCase::ProcessUserLevelUp(int32_t preLevel, int32_t currentLevel) {
  auto track = New<DataLevelReward>(1);
  for (int32_t level = preLevel + 1; level <= currentLevel; ++level) {
    auto rewards = track->Get(level);
    // These rewards may hold experience too. If 4 to 6 is being granted and the rewards of 5 lift
    // the account to 7, the inner call grants 7 and this loop goes on with 6, as its end was fixed
    // on entry. No level is paid twice.
    Apply(rewards);
    // Logged after `Apply`, when chests are opened and the uids are set.
    New<UserLogUseCase>()->GetItem(E_LogEvent::UserLevel, rewards, {level});
  }
}

uint32_t RewardUseCase::GiveEquip(int32_t equipId, int32_t seed) {
  // The uid is 0 until a store's `Add` gives the real one. An unknown id throws here, so the row
  // read below exists.
  auto entity = EquipGenerateSystem::Generate(0, equipId, seed);
  // Runes have a store of their own; they are neither raised to a slot's level nor put on.
  if (ConstExtension::ConvertEquipSlot(EquipMaster::Get(equipId)->EquipType) == E_EquipSlot::Rune) {
    uint32_t uid = _runeUseCase->Add(entity);
    App::NewFlag()->AddRune(uid);
    return uid;
  }

  // Levels belong to the slot rather than the piece: a new one is as high as the best of its type.
  entity->Level = std::max(entity->Level, _equipUseCase->GetHighestLevel(equipId));
  uint32_t uid = _equipUseCase->Add(entity);
  App::NewFlag()->AddEquip(uid);

  // Needs the stored model, which can be looked up only once `Add` has given the uid.
  PutOnWhereFree(_equipUseCase->GetModel(uid));
  return uid;
}

/// What the batch itself has put on gives way to a better piece from it; nothing that the player has chosen does.
void RewardUseCase::PutOnWhereFree(const Ref<UserEquipModel>& equip) {
  const E_EquipSlot slot = DataEquipExtension::ConvertEquipSlot(equip->DataEquip()->EquipType());
  const auto worn = _userCharacterModel->GetEquip(slot);
  // With an empty slot, a batch of grades 2 and 4 puts on the first, then swaps it for the second;
  // another 4 changes nothing. A piece worn before the batch is not in `_putOn` and stays, even at
  // grade 1.
  if (worn && (!_putOn.Contains(worn->Uid()) || equip->DataEquip()->Grade() <= worn->DataEquip()->Grade())) return;
  _userCharacterModel->SetEquip(slot, equip);
  _putOn.Add(equip->Uid());
  New<UserCharacterUseCase>()->Update(_userCharacterModel);
}

uint32_t RewardUseCase::GiveItem(int32_t itemId, int64_t count) {
  New<UserItemUseCase>()->Add(itemId, count);
  // The event pass hears only of ids that have an item row.
  if (ItemMaster::Get(itemId)) New<UserEventPassUseCase>()->AddEventItem(itemId, count);
  return uint32_t(itemId);
}

/// The first card of a skill has the passive effect of owning it.
void RewardUseCase::GiveCards(int32_t skillId, int32_t count) {
  auto skills = New<UserMainSkillUseCase>();
  // Asked before `Add`, after which the skill would be found each time.
  const bool isFirst = !skills->GetModel(skillId);
  skills->Add(skillId, count);
  // Further cards must not apply the effect again, or it would count more than once.
  if (isFirst) skills->ApplyTo(_userCharacterModel, _userModel);
}

/// One whom the player has stays as it is: of two copies, now one would be found and now the other, with its own
/// growth.
uint32_t RewardUseCase::GiveHero(int32_t heroId) {
  // The reward gets the uid of the hero already there, and nothing is given in its place.
  if (auto owned = App::Repository()->Character()->GetById(heroId)) return owned->Uid;
  auto hero = New<UserCharacterEntity>();
  hero->HeroId = heroId;
  // A new hero starts level with the current one, with the same experience and equipment.
  hero->Level = _userCharacterModel->Level();
  hero->Exp = _userCharacterModel->Exp();
  // An empty slot is kept as 0, so the later ones do not move up.
  for (auto& equip : _userCharacterModel->Equips()) hero->Equips.Add(equip ? equip->Uid() : 0);
  return New<UserCharacterUseCase>()->AddCharacter(hero);
}

void RewardUseCase::GiveEnergy(int32_t points) {
  auto energy = PlaySession::CurrentEnergy();
  energy->Recovery(points, E_PayType::Energy);
  New<UserRecoveryUseCase>()->Update(energy);
}
