#pragma once
#include <functional>
#include <string>

#include "domain/rules/score/RankingUseCase.h"
#include "engine/scene/Component.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Image.h"
#include "engine/ui/widgets/Text.h"

class DataRank;
class ModeTickets;

/// The button that enters for a ticket, and the advert that takes its place while there is none. Its piece is
/// `TicketRow`.
class TicketButtons : public Component {
  Handle<Node> _buttonRoot;
  Handle<Button> _battleStart, _adButton;
  Handle<Image> _entryIcon;
  Handle<Text> _entryTicketCount, _adCount;
  FIELDS(_buttonRoot, _battleStart, _adButton, _entryIcon, _entryTicketCount, _adCount)

public:
  void Initialize(const ModeTickets& tickets);
  void UpdateView(const ModeTickets& tickets);
  const Handle<Button>& EnterButton() const { return _battleStart; }
  const Handle<Button>& AdvertButton() const { return _adButton; }
};

/// Shows both that a sweep takes: its item, and an entry of the mode. Its piece is `ButtonSweep`.
class FastClearButton : public Component {
  Handle<::Button> _fastStart, _needs;
  Handle<Image> _fastIcon, _entryIcon;
  Handle<Text> _fastTicketCount, _entryCount;
  const char* _needsText = "SweepNeeds";
  FIELDS(_fastStart, _needs, _fastIcon, _entryIcon, _fastTicketCount, _entryCount)

public:
  /// Instead of one that has merely been fought.
  void NeedWonLevel() { _needsText = "SweepNeedsWin"; }
  /// Where the entries are tickets. The icon of others stands in the prefab.
  void Initialize(const ModeTickets& tickets);
  /// It can be pressed where the mode allows it, and the player has the item. Otherwise a touch tells what it needs.
  /// `entries` are those left, as the mode writes them.
  void UpdateView(bool isAllowed, const std::string& entries);
  const Handle<::Button>& Button() const { return _fastStart; }

protected:
  void Awake() override;
};

/// The player's best score of the season in a mode, their rank, and the button to the ranking. Its piece is
/// `SeasonRecord`.
class SeasonRecordView : public Component {
  Handle<Text> _myScore, _rank;
  Handle<Button> _btnRank;
  bool _showsRank = false;
  FIELDS(_myScore, _rank, _btnRank)

public:
  /// An empty `score` is none. A server may keep a ranking to itself.
  void Initialize(const std::string& score, bool showsRank);
  /// A dash until the answer comes, which takes half a minute on a bad line.
  Task<> ShowRankAsync(std::function<Task<RankingUseCase::Standings>()> read);
  /// Null for a player who isn't ranked.
  void UpdateRankingView(const Ref<DataRank>& myRank);
  const Handle<Button>& RankButton() const { return _btnRank; }
};
