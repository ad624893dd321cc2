#pragma once
#include <string>

#include "domain/data/hero/DataCharacterHero.h"
#include "domain/data/league/DataPvpBattle.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Text.h"
#include "framework/ui/values/Gauge.h"
#include "ui/kit/icons/CharacterIconView.h"

class BattleManager;

/// The head of a league battle: both sides with their health and kills, and the time that is left. Times are seconds.
class PvpInfoView : public Component {
public:
  Task<> InitializeAsync(std::string nick, Ref<DataCharacterHero> player, Ref<DataPvpBattleEntity> target);
  /// From now on it calls the operations below by itself.
  void Follow(const Handle<BattleManager>& battle);

  void SetPlayerHp(float rate) { _playerHp->SetValue(rate); }
  void SetEnemyHp(float rate) { _enemyHp->SetValue(rate); }
  void SetPlayerScore(int32_t score);
  void SetEnemyScore(int32_t score);
  void SetTime(float remain);

  /// The player's wait shows in the middle of the screen too.
  void RevivePlayer(float remain);
  void ReviveEnemy(float remain);
  void ClearRevivePlayer();
  void ClearReviveEnemy() { _reviveRootEnemy->SetActive(false); }

private:
  Handle<Gauge> _playerHp, _enemyHp;
  Handle<CharacterIconView> _playerIcon, _enemyIcon;
  Handle<PlainText> _txtPlayer, _txtEnemy;
  Handle<Text> _txtPlayerScore, _txtEnemyScore, _txtTime, _txtPlayerRevive, _txtEnemyRevive;
  Handle<Node> _reviveRootPlayer, _reviveRootEnemy;
  FIELDS(_playerHp, _enemyHp, _playerIcon, _enemyIcon, _txtPlayer, _txtEnemy, _txtPlayerScore, _txtEnemyScore, _txtTime,
         _txtPlayerRevive, _txtEnemyRevive, _reviveRootPlayer, _reviveRootEnemy)
};
