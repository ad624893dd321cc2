#pragma once

class BattleUI;
class UserDataModel;

/// Puts the badges on the side buttons of missions, gifts, the lab and ascension. A press on a button takes its badge
/// off.
class SideBadges : public Object {
public:
  explicit SideBadges(Handle<BattleUI> ui) : _ui(std::move(ui)) {}

  /// Once, when the screen is built.
  void Watch();
  void CheckAscendUpgradeNew(const Ref<UserDataModel>& user) const;

private:
  void WatchGifts();
  void WatchLab();

  Handle<BattleUI> _ui;
};
