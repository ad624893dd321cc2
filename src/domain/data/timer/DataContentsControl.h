#pragma once
#include <string>

#include "engine/core/DateTime.h"
#include "engine/core/Ref.h"

enum class E_Contents : int32_t;
class UserDataModel;
struct ContentsControlMaster;

/// What a content waits for: one of the player's counters, or nothing that could ever come.
ENUM(E_ContentsCondition, Stage, Ascend, Quest, World, UserLevel, ComingSoon)

/// Whether one content of the game is open for the player, and the texts that say so. Each answer is worked out anew
/// from the player, the clock and the remote settings: it may change between two calls without any event.
class DataContentsControl : public Object {
public:
  using E_Condition = E_ContentsCondition;

  DataContentsControl(Ref<ContentsControlMaster> master, Ref<UserDataModel> user);

  const Ref<ContentsControlMaster>& Master() const { return _master; }
  E_Condition Condition() const { return _condition; }
  E_Contents Contents() const { return _contents; }
  bool IsLockByAdmin() const { return _isLockByAdmin; }
  void SetIsLockByAdmin(bool isLocked) { _isLockByAdmin = isLocked; }

  bool IsUnlock() const;
  /// Whether the player's latest ascension is what it has waited for.
  bool IsAscendUnlock() const;
  /// Unix ms at which the player's server opens the league or the raids; 0 for all else.
  int64_t GetRemoteOpenTime() const;
  /// Whether that time has passed.
  bool IsRemoteOpenTimeCheck() const;

  /// Announces that it has opened.
  std::string UnlockMessage() const;
  /// Says what it waits for, whether it is open or not.
  std::string Message() const;

private:
  bool IsConditionMet() const;
  std::string ConditionMessage() const;

  E_Condition _condition;
  E_Contents _contents;
  bool _isLockByAdmin;
  Ref<ContentsControlMaster> _master;
  Ref<UserDataModel> _user;
  DateTime _startDate;
};
