#pragma once
#include <vector>

#include "domain/data/raid/DataRaidBattleRoom.h"
#include "domain/data/raid/DataRaidRoom.h"
#include "engine/core/Subject.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Text.h"
#include "ui/chat/ChatView.h"
#include "ui/kit/RowCopies.h"
#include "ui/main/PanelManager.h"
#include "ui/modes/ModePanel.h"
#include "ui/modes/raid/RaidCards.h"

/// The raid that the player is in: its fights, members, chat and time, and at its end the player's reward. Closing it
/// after that leaves the raid.
class RaidPanel : public ModePanel {
public:
  static constexpr PanelRole Role = PanelRole::Raid;

  /// Ends when the panel shows.
  Task<> ShowAsync(Ref<DataRaidRoom> data);
  Task<> HideAsync() override;
  const Ref<DataRaidRoom>& Data() const { return _data; }

protected:
  void Awake() override;

private:
  void BuildCards();
  void ShowMembers();
  void FollowRaid();
  /// Shows how the raid stands, and gives the player their end of it. With each news, and each second for what time
  /// alone changes.
  void Refresh();
  void ShowRest();
  Task<> BattleProcess(Ref<DataRaidBattleRoom> room);
  Task<> EndAsync();

  Ref<DataRaidRoom> _data;
  std::vector<Handle<Node>> _rows;
  RowCopies<RaidPanelUserItem> _members;
  bool _hasEnded = false;  // in this showing

  Handle<Button> _playButton, _publicButton, _copyButton;
  Handle<Node> _readyRoot, _timeoutRoot, _endProgressRoot, _clearRoot, _battleCooltimeRoot, _battleRoomRoot;
  Handle<Slider> _raidSlider;
  Handle<RaidPanelBattleRoomItem> _battleRoomTemplate;
  Handle<RaidPanelUserItem> _userTemplate;
  Handle<RaidPanelBattleRoomBoss> _bossBattleView;
  Handle<Text> _readyTip, _battleCooltime, _autoStartTime, _roomid, _remainTime, _roomPublicState, _fightsLeft;
  Handle<ChatView> _chatView;
  FIELDS(_playButton, _publicButton, _copyButton, _readyRoot, _timeoutRoot, _endProgressRoot, _clearRoot,
         _battleCooltimeRoot, _battleRoomRoot, _raidSlider, _battleRoomTemplate, _userTemplate, _bossBattleView,
         _readyTip, _battleCooltime, _autoStartTime, _roomid, _remainTime, _roomPublicState, _fightsLeft, _chatView)
};
