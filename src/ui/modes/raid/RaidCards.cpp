/*
 * Draws the fights of a raid as cards and asks the player before one begins. A card's Initialize
 * sets what stays fixed and then calls Bind, which subscribes to the fight's log and to a
 * one-second timer; both redraw through the derived class's ShowState and then the fighters'
 * icons. As Bind also draws at once, whatever ShowState reads has to be set before it. The ready
 * popup fills one of the two kinds of card and closes by itself when the fight or the whole raid
 * is cleared.
 */
#include "ui/modes/raid/RaidCards.h"

#include "base/App.h"
#include "base/screen/UIExtension.h"
#include "domain/cloud/raid/RaidManager.h"
#include "domain/data/enemy/DataEnemyReinforce.h"
#include "domain/data/enemy/DataEnemySpecialSkill.h"
#include "engine/core/Format.h"
#include "engine/core/Waits.h"
#include "master/define/E_Localize.h"
#include "master/mode/RaidMaster.h"
#include "master/stage/StageBattleMaster.h"
#include "master/text/Localize.h"
#include "ui/hero/select/CharacterInfoPopup.h"
#include "ui/kit/OpenWindow.h"
#include "ui/kit/ShowUntilClosed.h"
#include "ui/modes/OtherPlayer.h"

void RaidPanelUserItem::Awake() {
  // A click before Initialize, or on a member without characters, does nothing.
  _iconView->OnClick().Subscribe(this, [this] {
    if (_data && !_data->Characters().empty()) OpenWindow<CharacterInfoPopup>(_data->Characters().First()).Forget();
  });
}

void RaidPanelUserItem::Initialize(Ref<DataRaidUser> member) {
  _data = std::move(member);
  OtherPlayer::ShowName(_text, _data->Nick());
  // The first character stands in only where HeroId is not above 0. With no characters either,
  // HeroId is passed on as it is.
  if (_data->HeroId() > 0 || _data->Characters().empty()) return OtherPlayer::ShowHero(_iconView, _data->HeroId());
  OtherPlayer::ShowHero(_iconView, _data->Characters().First());
  if (!_text) _iconView->HideText();
}

void RaidCard::Bind(Ref<DataRaidBattleRoom> room) {
  _data = std::move(room);
  // A card can be bound again, so the subscriptions to the former room go first; otherwise its log
  // would go on redrawing this card.
  _following.Dispose();
  auto show = [this] {
    ShowState();
    ShowUsers();
  };
  _following.Add(_data->OnLog().Subscribe(this, [show](const Ref<DataRaidBattleNodeLog>&) { show(); }));
  _following.Add(Interval(1, Clock::Real).Subscribe(this, [show](int64_t) { show(); }));  // some battles end by time
  show();
}

void RaidCard::ShowUsers() {
  List<Ref<DataRaidUser>> fighters;
  // Icons keep the order of first starts: starts by A, B and A again give A, B. A log whose Uid is
  // not among the raid's users gives no icon.
  for (auto& log : _data->Logs()) {
    auto member = App::Raid()->Users().Find([&](auto& user) { return user->Uid() == log->Uid; });
    if (log->IsStart() && member && !fighters.Contains(member)) fighters.Add(member);
  }
  auto icons = _users.Resize(_userTemplate, fighters.size());
  for (size_t i = 0; i < icons.size(); ++i) icons[i]->Initialize(fighters[i]);
}

void RaidPanelBattleRoomBoss::Initialize(Ref<DataRaidRoom> room) {
  _room = std::move(room);
  SetLock(!_room->IsBossUnlock());
  Bind(_room->BattleRooms().First());
}

void RaidPanelBattleRoomBoss::SetLock(bool enable) { UIExtension::SetActive(_lockButton, enable); }

void RaidPanelBattleRoomBoss::UpdateHp() {
  const float whole = float(_room->Master()->BossHp);
  // With a BossHp of 2000, 500 damage gives 0.75 and the text 75%. Damage beyond BossHp stays at 0
  // instead of going negative.
  const float share = std::clamp((whole - float(Data()->TotalBossDamage())) / whole, 0.0f, 1.0f);
  UIExtension::Set(_text, Format("{0:N0}%", share * 100));
  _health->SetValue(share);
}

void RaidPanelBattleRoomBoss::ShowState() {
  UpdateHp();
  _clear->SetActive(_room->IsClear());
}

void RaidPanelBattleRoomItem::Initialize(const Ref<DataRaidBattleRoom>& battleRoom) {
  GetNode().SetActive(true);
  UIExtension::Set(_text, Format("Lv.{0}", battleRoom->Level()));
  UIExtension::Set(_name, battleRoom->Index());
  _warning->SetActive(bool(battleRoom->Reinforce()));
  auto stage = StageBattleMaster::GetList().Find(
      [&](auto& row) { return row->Index == battleRoom->StageIndex() && row->World == battleRoom->World(); });
  // Without a matching row both icons stay as they were. A kill target of 0 shows _iconBoss, one
  // of 30 shows _iconZako.
  if (stage) {
    _iconBoss->SetActive(stage->TargetMonsterKill == 0);
    _iconZako->SetActive(stage->TargetMonsterKill > 0);
  }
  Bind(battleRoom);
}

void RaidPanelBattleRoomItem::ShowState() {
  _clear->SetActive(Data()->IsClear());
  _battle->SetActive(Data()->IsBattleIng());
}

Task<bool> RaidBattleReadyPopup::ShowAsync(Ref<DataRaidRoom> room, Ref<DataRaidBattleRoom> battle, std::string desc) {
  SetTitle(Localize::Get(E_Localize::Battle));
  UIExtension::SetActive(_stageBoss, battle->IsRaidBoss());
  // The boss card takes the whole room, because its health is measured against the room's Master.
  battle->IsRaidBoss() ? _stageBoss->Initialize(room) : _stage->Initialize(battle);
  UIExtension::Set(_desc, desc);
  const bool hasSpecial = battle->Reinforce() && !battle->Reinforce()->SpecialSkills().empty();
  _specialRoot->SetActive(hasSpecial);
  if (hasSpecial) UIExtension::Set(_special, battle->Reinforce()->SpecialSkills().First()->Name());
  AddCloseTask(Until([room, battle] { return room->IsClear() || battle->IsClear(); }), -1);  // a friend was faster
  return ShowUntilAnswered(this);
}
