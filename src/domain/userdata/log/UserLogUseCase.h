#pragma once
#include "domain/userdata/log/E_LogEvent.h"
#include "engine/core/List.h"

enum class E_ItemType : int32_t;
enum class E_ShopItemType : int32_t;
class DataEquip;
class DataItem;
class DataPay;
class DataRewardItem;
class UserItemModel;
class UserLogRepository;
struct Item;

/// The numbers of a record, from braces or any list of integers: `Log(E_LogEvent::BattleStart, {world, stage, 0})`.
struct LogExtras {
  LogExtras() = default;
  LogExtras(std::initializer_list<int64_t> values) : Values(values) {}
  template <std::integral T>
  LogExtras(const std::vector<T>& values) : Values(values.begin(), values.end()) {}
  template <std::integral T>
  LogExtras(const List<T>& values) : LogExtras(values.Items()) {}

  std::vector<int64_t> Values;
};

/// What the hero on the field was like when it set a record.
struct HeroStatusLog {
  int64_t Attack = 0, SkillAttack = 0, MaxHp = 0, MaxMana = 0;
  float MoveSpeed = 0;
  int32_t Critical = 0;
  float CriticalDamageRate = 0;
  int32_t SkillCritical = 0;
  float SkillCriticalDamageRate = 0;
  int32_t Level = 0, GrowLevel = 0;
  std::vector<int64_t> DamageMeter;  ///< Key, damage, key, damage …
};

/// Records what the player did, gained and spent. Call it after the change, since a record tells what is held now. The
/// device's copy of the log follows with the next frame, or at once where the save is forced.
class UserLogUseCase : public Object {
public:
  using Rewards = List<Ref<DataRewardItem>>;

  UserLogUseCase();

  void GetItem(E_LogEvent e, const Ref<DataRewardItem>& reward, const LogExtras& extras = {});
  /// Equal items make one line. A list with a gap logs nothing.
  void GetItem(E_LogEvent e, const Rewards& rewards, const LogExtras& extras = {});
  void GetItem(E_LogEvent e, const Rewards& rewards, std::same_as<bool> auto isForce) {
    GetItems(e, rewards, {}, isForce);
  }
  void Fusion(const Rewards& results, int32_t grade);
  /// These tell whether any result is epic.
  bool GachaEquip(E_ShopItemType gachaType, const Rewards& results, const LogExtras& extras = {});
  bool GachaSkill(E_ShopItemType gachaType, const Rewards& results, const LogExtras& extras = {});
  /// Without a hero the record waits for the next save.
  void BestStage(const List<Ref<DataEquip>>& equips, const std::optional<HeroStatusLog>& hero, const LogExtras& extras);

  void Log(E_LogEvent e, const LogExtras& extras = {}) { LogText(e, "", extras); }
  void Log(E_LogEvent e, const std::convertible_to<std::string> auto& msg, const LogExtras& extras = {}) {
    LogText(e, msg, extras);
  }
  void LogExLong(E_LogEvent e, const LogExtras& extras) { Log(e, extras); }
  void UseRecovery(E_LogEvent e, int32_t useCount, int32_t remain) { Log(e, {useCount, remain}); }

  /// Nothing without a model.
  void UseItem(E_LogEvent e, int64_t useCount, const Ref<UserItemModel>& model);
  /// A line of zeros without a model.
  void UseItem(E_LogEvent e, int64_t useCount, const Ref<UserItemModel>& model, const LogExtras& extras);
  void UseItem(E_LogEvent e, E_ItemType itemType, int64_t useCount, int64_t remain, const LogExtras& extras = {});
  /// Nothing outside a battle.
  void UseItem(E_LogEvent e, const Ref<DataPay>& pay, const LogExtras& extras = {});
  void UseItem(E_LogEvent e, const List<Ref<DataItem>>& items, const LogExtras& extras = {});
  void UseItem(E_LogEvent e, const List<Ref<Item>>& items, const LogExtras& extras = {});

  // For buttons that repeat. Of a run of uses with one event and key the log keeps the first, with 0 behind its extras,
  // and the last, with the length of the run. Any other record ends the run.
  void UseItemStack(E_LogEvent e, int64_t useCount, const Ref<UserItemModel>& model, int64_t key,
                    const LogExtras& extras = {});
  void UseItemStack(E_LogEvent e, const Ref<DataPay>& pay, int64_t key, const LogExtras& extras = {});
  void UseItemStack(E_LogEvent e, const List<Ref<Item>>& items, int64_t key, const LogExtras& extras = {});
  void StackUseItemFlush();

  /// Drops old records too, where that is due or forced.
  void Save(bool isForce = false, bool isStackuseItemFlush = true);
  void CleanUpOldLog();

  /// Other rewards in their order, then a new one for each item with its sum.
  static Rewards MergeRewardItems(const Rewards& rewards);
  /// Equipment and skills above grade 3.
  static Rewards GetEpic(const Rewards& rewards);
  static int32_t GetEpicCount(const Rewards& rewards) { return GetEpic(rewards).Count(); }
  static std::string GetEventName(E_LogEvent e);

private:
  void LogText(E_LogEvent e, std::string msg, const LogExtras& extras);
  void GetItems(E_LogEvent e, const Rewards& rewards, const LogExtras& extras, bool isForce);
  bool Gacha(E_ShopItemType gachaType, const Rewards& results, int32_t held, const LogExtras& extras);

  Ref<UserLogRepository> _repository;
};
