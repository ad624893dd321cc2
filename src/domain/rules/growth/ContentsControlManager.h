#pragma once
#include <string>

#include "engine/core/List.h"
#include "engine/core/Task.h"

enum class E_Contents : int32_t;
class DataContentsControl;
class UserDataModel;

/// Tells which contents of the game are open to the player, and announces those that have just opened: take a stamp
/// before a step of progress and call `CheckUnlockMessage` after it. Each battle has one.
class ContentsControlManager : public Object {
public:
  void Initialize(Ref<UserDataModel> user);

  /// Null where the content has no row.
  Ref<DataContentsControl> GetContentsControl(E_Contents contents) const;
  Ref<DataContentsControl> GetContentsControl(const std::string& name) const;
  /// A content without a row is locked.
  bool IsUnlock(E_Contents contents) const;
  bool IsUnlock(const std::string& name) const;
  List<Ref<DataContentsControl>> GetUnlockContents() const;

  /// An earlier stamp stays until its contents have been announced, if need be by a later battle's manager.
  void StampForDiff();
  /// The same as if before the latest ascension: the battle in which it was made has been left.
  void StampBeforeAscend();
  /// What has opened since the stamp.
  List<Ref<DataContentsControl>> GetDiffContents() const;
  /// One dialog for each such content, then the battle's stories. It uses the stamp up, and does nothing without one.
  Task<> CheckUnlockMessage(bool isQuestComplete = false);

  /// The first open content whose story the player hasn't seen; null where there is none.
  Ref<DataContentsControl> GetStoryContents(const Ref<UserDataModel>& user) const;

private:
  static void Stamp(const List<Ref<DataContentsControl>>& open);

  Ref<UserDataModel> _user;
  List<Ref<DataContentsControl>> _list;
};
