/*
 * Turns what the player gained, drew, fused, spent or reached into timestamped records for the log
 * repository. The usual path builds item lines, wraps them in a record with an event number and
 * extras, adds it and calls Save, which closes an open run, drops old records when due and
 * requests a write. Repeated uses instead wait in an open run and become records only when it
 * ends. The run lives in the repository, so instances that share the repository also share the
 * run.
 */
#include "domain/userdata/log/UserLogUseCase.h"

#include "base/App.h"
#include "base/time/NTP.h"
#include "domain/cloud/database/SDKFirebase.h"
#include "domain/cloud/remote/SDKFirebaseRemote.h"
#include "domain/data/equip/DataEquip.h"
#include "domain/data/reward/DataItem.h"
#include "domain/data/reward/DataRewardItem.h"
#include "domain/data/shop/DataPay.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/equip/UserEquipRepository.h"
#include "domain/userdata/item/UserItemModel.h"
#include "domain/userdata/item/UserItemUseCase.h"
#include "domain/userdata/log/RepositoryLogStore.h"
#include "domain/userdata/save/IRepository.h"
#include "domain/userdata/skill/UserMainSkillRepository.h"
#include "domain/userdata/skill/UserMainSkillUseCase.h"
#include "domain/userdata/stamp/UserTimeStampUseCase.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/ConstExtension.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_TIMESTAMP.h"
#include "master/define/ItemEnums.h"
#include "master/hero/MainSkillMaster.h"
#include "master/item/EquipMaster.h"
#include "master/text/Localize.h"
#include "master/text/LocalizeMaster.h"

namespace {
using LogLines = List<Ref<Item>>;

// Takes a plain number because the records fill Ev differently: item and text records store an
// E_LogEvent, a draw its shop item type and a fusion the grade.
template <class Entity>
Ref<Entity> NewLogRecord(int32_t event) {
  auto record = New<Entity>();
  record->Ts = App::Ntp()->UnixTimeMs();
  record->Ev = event;
  return record;
}

Ref<UserLogItemEntity> NewItemRecord(E_LogEvent e, LogLines lines, const LogExtras& extras) {
  auto record = NewLogRecord<UserLogItemEntity>(int32_t(e));
  record->It = std::move(lines);
  record->Ex = List<int64_t>(extras.Values);
  return record;
}

// The list itself can be null, so that is tested before its entries. One null entry rejects the
// whole list, since the code behind this check dereferences each of them.
template <class T>
bool IsWhole(const List<Ref<T>>& list) {
  return list && !list.Contains(nullptr);
}

LogLines LinesOf(const UserLogUseCase::Rewards& rewards) {
  auto items = New<UserItemUseCase>();
  auto skills = New<UserMainSkillUseCase>();
  LogLines lines;
  for (auto& reward : rewards) lines.Add(reward->ToLogItem(items, skills));
  return lines;
}

Ref<Item> SpentLine(int32_t itemId, int64_t count, int64_t held) {
  return New<Item>(int32_t(ConstExtension::ConvertyItemType(itemId)), itemId, count, held);
}

LogLines LinesOf(const Ref<UserItemModel>& model, int64_t useCount) {
  return {model ? model->ToLogItem(useCount) : New<Item>()};
}

LogLines LinesOf(const DataPay& pay) {
  LogLines lines;
  for (auto& held : pay.GetHasItems(PlaySession::CurrentUser())) {
    // Prices are matched by item id. A held item without a price still gets a line, with 0 as the
    // amount spent.
    auto price = pay.PayItems().Find([&](auto& item) { return item->ItemId() == held->ItemId(); });
    lines.Add(SpentLine(held->ItemId(), price ? price->Count() : 0, held->Count()));
  }
  return lines;
}

// Only equipment and skills can be epic, and a missing master row counts as not epic. A skill's
// Key may match several rows; the first one's grade decides.
bool IsEpic(const DataRewardItem& reward) {
  constexpr int32_t epicGrade = 4;
  if (reward.ItemType() == E_ItemType::Equip) {
    auto row = EquipMaster::Get(reward.ItemId());
    return row && row->Grade >= epicGrade;
  }
  if (reward.ItemType() != E_ItemType::Skill) return false;
  auto rows = MainSkillMaster::By<&MainSkillMaster::Key>(reward.ItemId());
  return !rows.empty() && rows.First()->Grade >= epicGrade;
}

/// Of a draw or a fusion.
template <class Entity>
Ref<Entity> NewResultRecord(int32_t event, const UserLogUseCase::Rewards& results, int32_t held) {
  auto epic = UserLogUseCase::GetEpic(results);
  auto record = NewLogRecord<Entity>(event);
  // Cnt covers all results, Ep and the lines only the epic ones: ten results with two epic give
  // Cnt 10, Ep 2 and two lines, or no lines where the remote setting isn't 0.
  record->Cnt = results.Count();
  record->Ep = epic.Count();
  record->My = held;
  if (App::Firebase()->Remote()->GlobalInt()->DisableGachaLogDetail == 0) record->It = LinesOf(epic);
  return record;
}

int32_t HeldEquipCount() { return App::Repository()->Equip()->GetAll().Count(); }
}  // namespace

UserLogUseCase::UserLogUseCase() : _repository(App::LogRepository()) {}

void UserLogUseCase::GetItem(E_LogEvent e, const Ref<DataRewardItem>& reward, const LogExtras& extras) {
  UseItem(e, LinesOf(Rewards{reward}), extras);
}

void UserLogUseCase::GetItem(E_LogEvent e, const Rewards& rewards, const LogExtras& extras) {
  GetItems(e, rewards, extras, false);
}

void UserLogUseCase::GetItems(E_LogEvent e, const Rewards& rewards, const LogExtras& extras, bool isForce) {
  if (!IsWhole(rewards)) return;
  Guard([&] {  // what was granted must be saved and shown, whatever becomes of its record
    _repository->Add(NewItemRecord(e, LinesOf(MergeRewardItems(rewards)), extras));
    Save(isForce);
  });
}

void UserLogUseCase::Fusion(const Rewards& results, int32_t grade) {
  _repository->Add(NewResultRecord<UserLogFusionEntity>(grade, results, HeldEquipCount()));
  Save();
}

bool UserLogUseCase::GachaEquip(E_ShopItemType gachaType, const Rewards& results, const LogExtras& extras) {
  return Gacha(gachaType, results, HeldEquipCount(), extras);
}

bool UserLogUseCase::GachaSkill(E_ShopItemType gachaType, const Rewards& results, const LogExtras& extras) {
  // Skills are counted by cards, not by kinds: two skills with Count 3 and 5 give 8, whereas
  // equipment counts its entries.
  int32_t cards = 0;
  for (auto& skill : App::Repository()->Skill()->GetAll()) cards += skill->Count;
  return Gacha(gachaType, results, cards, extras);
}

bool UserLogUseCase::Gacha(E_ShopItemType gachaType, const Rewards& results, int32_t held, const LogExtras& extras) {
  auto record = NewResultRecord<UserLogGachaEntity>(int32_t(gachaType), results, held);
  for (int64_t value : extras.Values) record->Ex.Add(int32_t(value));
  _repository->Add(record);
  Save(true);
  return record->Ep > 0;
}

void UserLogUseCase::BestStage(const List<Ref<DataEquip>>& equips, const std::optional<HeroStatusLog>& hero,
                               const LogExtras& extras) {
  LogLines lines;
  for (auto& equip : equips) {
    if (equip) lines.Add(equip->ToLogItem());
  }
  _repository->Add(NewItemRecord(E_LogEvent::BestStage, lines, extras));
  // Returning here skips Save, so the record stays unsaved until another call saves. With a hero,
  // the status record below ends in Save and takes this one along.
  if (!hero) return;

  // Extras are whole numbers without names, so a value is known by its position alone. Fractions
  // are scaled: a MoveSpeed of 1.25 becomes 125, a CriticalDamageRate of 1.5 becomes 1500. Eleven
  // values come first, so the pairs of DamageMeter start at index 11.
  LogExtras status{hero->Attack,
                   hero->SkillAttack,
                   hero->MaxHp,
                   hero->MaxMana,
                   ToInt64(hero->MoveSpeed * 100),
                   hero->Critical,
                   ToInt64(hero->CriticalDamageRate * 1000),
                   hero->SkillCritical,
                   ToInt64(hero->SkillCriticalDamageRate * 1000),
                   hero->Level,
                   hero->GrowLevel};
  std::ranges::copy(hero->DamageMeter, std::back_inserter(status.Values));
  LogExLong(E_LogEvent::BestStageStatus, status);
}

void UserLogUseCase::LogText(E_LogEvent e, std::string msg, const LogExtras& extras) {
  auto record = NewLogRecord<UserLogEntity>(int32_t(e));
  record->Ex = List<int64_t>(extras.Values);
  record->Str = std::move(msg);
  _repository->Add(record);
  Save();
}

void UserLogUseCase::UseItem(E_LogEvent e, int64_t useCount, const Ref<UserItemModel>& model) {
  if (model) UseItem(e, useCount, model, {});
}

void UserLogUseCase::UseItem(E_LogEvent e, int64_t useCount, const Ref<UserItemModel>& model, const LogExtras& extras) {
  UseItem(e, LinesOf(model, useCount), extras);
}

void UserLogUseCase::UseItem(E_LogEvent e, E_ItemType itemType, int64_t useCount, int64_t remain,
                             const LogExtras& extras) {
  UseItem(e, LogLines{New<Item>(int32_t(itemType), ConstExtension::ConvertItemId(itemType), useCount, remain)}, extras);
}

void UserLogUseCase::UseItem(E_LogEvent e, const Ref<DataPay>& pay, const LogExtras& extras) {
  if (pay && App::Session()) Guard([&] { UseItem(e, LinesOf(*pay), extras); });
}

void UserLogUseCase::UseItem(E_LogEvent e, const List<Ref<DataItem>>& items, const LogExtras& extras) {
  if (!IsWhole(items)) return;
  Guard([&] {
    auto held = New<UserItemUseCase>();
    LogLines lines;
    for (auto& item : items) lines.Add(SpentLine(item->ItemId(), item->Count(), held->GetHasCount(item)));
    UseItem(e, lines, extras);
  });
}

void UserLogUseCase::UseItem(E_LogEvent e, const List<Ref<Item>>& items, const LogExtras& extras) {
  _repository->Add(NewItemRecord(e, items, extras));
  Save();
}

void UserLogUseCase::UseItemStack(E_LogEvent e, int64_t useCount, const Ref<UserItemModel>& model, int64_t key,
                                  const LogExtras& extras) {
  UseItemStack(e, LinesOf(model, useCount), key, extras);
}

void UserLogUseCase::UseItemStack(E_LogEvent e, const Ref<DataPay>& pay, int64_t key, const LogExtras& extras) {
  if (pay && App::Session()) Guard([&] { UseItemStack(e, LinesOf(*pay), key, extras); });
}

void UserLogUseCase::UseItemStack(E_LogEvent e, const List<Ref<Item>>& items, int64_t key, const LogExtras& extras) {
  if (GlobalConfigMaster::GetInt(E_GlobalConfig::DisableLogStack) == 1) return UseItem(e, items, extras);

  // This must be a reference: StackUseItemFlush empties the run in place, and the code below then
  // starts again at Length 0.
  auto& run = _repository->OpenRun();
  bool endsRun = run.Last && (run.Last->Ev != int32_t(e) || run.Key != key);
  if (endsRun) StackUseItemFlush();

  // Last is replaced on each use, while First stays as the run began. After one use both are the
  // same record.
  run.Last = NewItemRecord(e, items, extras);
  run.Key = key;
  if (run.Length++ == 0) run.First = run.Last;

  // The limit is checked after counting: with LogStackMax 3 the third use closes the run, and with
  // 1 or less each use becomes a plain record.
  bool isFull = run.Length >= GlobalConfigMaster::GetInt(E_GlobalConfig::LogStackMax);
  if (isFull) StackUseItemFlush();
  // Nothing is saved while a run merely grows. The second argument keeps Save from flushing, which
  // would close the run that this use may have just opened.
  if (endsRun || isFull) Save(false, false);
}

void UserLogUseCase::StackUseItemFlush() {
  // The run is taken out first, so a second flush finds it empty and adds nothing. Three uses with
  // extras {7} leave two records, {7, 0} and {7, 3}; a single use leaves one with {7} unchanged.
  auto run = std::exchange(_repository->OpenRun(), {});
  if (run.Length > 1) {
    run.First->Ex.Add(0);
    run.Last->Ex.Add(run.Length);
    _repository->Add(run.First);
  }
  if (run.Last) _repository->Add(run.Last);
}

void UserLogUseCase::Save(bool isForce, bool isStackuseItemFlush) {
  // Flushing comes first so that the run's records are in the repository before old ones are
  // dropped and the save is requested.
  if (isStackuseItemFlush) StackUseItemFlush();
  auto stamps = New<UserTimeStampUseCase>();
  if (isForce || stamps->IsDue(E_TIMESTAMP::LOG_SAVE)) {
    stamps->Stamp(E_TIMESTAMP::LOG_SAVE);
    CleanUpOldLog();
  }
  _repository->SaveSoon();
  if (isForce) _repository->SavePending();
}

void UserLogUseCase::CleanUpOldLog() {
  int32_t hours = GlobalConfigMaster::GetInt(E_GlobalConfig::LogCleanUpTimeHour);
  // Records carry their time in the same unit. With 48 hours, a record goes once its Ts is more
  // than 48 hours back; one exactly at the limit stays.
  const int64_t cutOff = App::Ntp()->UtcNow().AddHours(-hours).UnixMs();
  auto isOld = [cutOff](auto& record) { return record->Ts < cutOff; };
  _repository->GetFusionAll().RemoveIf(isOld);
  _repository->GetGachaAll().RemoveIf(isOld);
  _repository->GetItemAll().RemoveIf(isOld);
  _repository->GetSimpleAll().RemoveIf(isOld);
  if (auto upload = _repository->Upload(); upload && upload->ts < cutOff) _repository->EndUpload(upload);
}

UserLogUseCase::Rewards UserLogUseCase::MergeRewardItems(const Rewards& rewards) {
  Rewards merged;
  Map<int32_t, int64_t> sums;
  for (auto& reward : rewards) {
    // Only plain items merge. Item 5 with 10, a piece of equipment and item 5 with 20 become the
    // equipment and then item 5 with 30; the rewards passed in stay unchanged.
    if (reward->ItemType() == E_ItemType::Item) {
      sums.Ensure(reward->ItemId()) += reward->ItemValue();
    } else {
      merged.Add(reward);
    }
  }
  for (auto& [id, sum] : sums) merged.Add(New<DataRewardItem>(id, E_ItemType::Item, sum));
  return merged;
}

UserLogUseCase::Rewards UserLogUseCase::GetEpic(const Rewards& rewards) {
  return rewards.Where([](auto& reward) { return IsEpic(*reward); });
}

std::string UserLogUseCase::GetEventName(E_LogEvent e) {
  std::string key = "Log" + ToText(e);
  // The row is checked first so that an event without a text gives an empty name.
  return LocalizeMaster::Get(key) ? Localize::Get(key) : "";
}
