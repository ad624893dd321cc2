/*
 * Registers pictures of the main battle screen in its many states, from a plain running battle to
 * boss fights, special worlds and pause. Most shows go through one helper that skips the story,
 * lets the battle run and then hands over the live screen. Those that move to another battle wait
 * for it and must fetch the screen again, because the one they were given belongs to the battle
 * before. Boss shows share a watcher that clears the field around the boss until a condition
 * holds. A few panels that need no particular state of the battle are registered directly.
 */
#include "base/device/OptionSaveData.h"
#include "battle/character/enemy/GoCharacterEnemy.h"
#include "battle/character/hero/GoCharacterHero.h"
#include "battle/root/BattleManager.h"
#include "battle/stage/teams/EnemyManager.h"
#include "battle/stage/teams/PlayerManager.h"
#include "battle/view/overlay/FieldOverlay.h"
#include "domain/data/companion/DataCharacterSupporter.h"
#include "domain/data/skill/DataHeroSkill.h"
#include "domain/data/world/DataWorld.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "domain/userdata/equip/UserEquipModel.h"
#include "domain/userdata/hero/UserCharacterModel.h"
#include "domain/userdata/treasure/UserTreasureEntity.h"
#include "engine/core/Format.h"
#include "master/companion/SupporterMaster.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "master/define/StageEnums.h"
#include "master/hero/HeroSkillMaster.h"
#include "master/text/Localize.h"
#include "tools/driver/Driver.h"
#include "tools/gallery/Gallery.h"
#include "ui/main/BattleUI.h"
#include "ui/main/IScreenMoves.h"
#include "ui/main/PanelManager.h"
#include "ui/main/controls/BattlePauseView.h"
#include "ui/main/controls/CommonMenuButtonView.h"
#include "ui/main/controls/HeroSkillViews.h"
#include "ui/main/hud/CharacterTimeEffectView.h"
#include "ui/main/hud/ComboViews.h"
#include "ui/main/hud/TreasureInfoView.h"
#include "ui/main/side/SideMenu.h"
#include "ui/main/side/SideNotificationView.h"
#include "ui/main/stage/AutoBossBattleButton.h"
#include "ui/main/stage/StageBanners.h"
#include "ui/main/stage/StageProgressInfoView.h"
#include "ui/main/stage/WorldDifficultySelectPopup.h"

namespace {

// The bonus is linked to the equipment in the weapon slot, which is used without a check, so the
// hero must carry a weapon. It is set on the hero under control, so that hero must already be on
// the field.
void ShowBonus(BattleUI& ui) {
  auto bonus = New<DataHeroSkill>(HeroSkillMaster::GetList().First(), 1, 0);
  bonus->SetLinkedEquip(ui.Hero()->GetEquip(E_EquipSlot::Weapon)->DataEquip());
  ui.TimeEffectView()->Set(ui.Battle()->PlayerManager()->ControlHero(), bonus, 3);
}

/// The screen as it is when every feature has something to say.
void CrowdMainScreen(BattleUI& ui) {
  // The counter marks every third button as new: of seven buttons, those at 0, 3 and 6. The rest
  // are offered but not new, so both looks appear side by side.
  for (int32_t place = 0; auto& button : ui.GetNode().GetAllBelow<SideButton>(true)) {
    button->Clicks();
    button->SetOffered(true);
    button->SetNew(place++ % 3 == 0);
  }
  for (auto& tab : ui.GetNode().GetAllBelow<CommonMenuButtonViewItem>(true)) ui.CommonMenu()->ShowTab(tab->Menu());

  for (auto* part : {"offers", "laterOffers", "ruby"}) ui.GetNode().Find(part)->SetActive(true);

  auto chest = New<UserTreasureEntity>();
  chest->TreasureId = 1;
  // The three entries are the same entity, which is enough for a view of three chests but means a
  // change to one is a change to all.
  ui.SideNotification()->InitializeAsync({chest, chest, chest}).Forget();
  ui.SideNotification()->SetRandomAbilityButton(2);

  auto hero = ui.Battle()->PlayerManager()->ControlHero();
  auto knight = New<DataCharacterSupporter>(SupporterMaster::Get(1), 1);
  // The supporter is created in the background and appears a little later, so callers have to wait
  // before the picture is complete.
  ui.Battle()->PlayerManager()->CreateSupporterAsync(knight, hero->GetNode().Position()).Forget();
  ShowBonus(ui);
}

/// `open` gets the screen of a battle that has run for some seconds.
void AddOnMainScreen(Gallery& gallery, std::string name, std::function<void(Driver&, BattleUI&)> open,
                     Driver::Step start = Starts::FirstWorldBattle) {
  gallery.Add(
      std::move(name),
      [open](Driver& game) {
        // The story goes first so that the three seconds are spent in the battle itself. The
        // screen is looked up after that, when the show runs, since none need exist at
        // registration.
        Starts::SkipStory(game);
        game.Wait(3);
        open(game, *BattleUI::Instance());
      },
      start);
}

/// Nobody falls but those around the boss.
Handle<GoCharacterEnemy> WatchBoss(Driver& game, const std::function<bool()>& until) {
  auto& battle = *BattleUI::Instance()->Battle();
  // The hero must outlast the wait, however long the condition takes; a defeat would end the
  // battle being watched.
  battle.PlayerManager()->ControlHero()->Status()->SetNoDieMode();
  Handle<GoCharacterEnemy> boss;
  game.WaitUntil([&] {
    // The loop goes over a copy because an enemy that falls may leave the list while it is being
    // walked.
    for (auto& enemy : battle.EnemyManager()->FieldEemies().Copy()) {
      auto& monster = dynamic_cast<GoCharacterEnemy&>(*enemy);
      if (!monster.IsBoss()) {
        // The damage equals the enemy's present health, so one with 120 left takes 120 and falls
        // at once.
        monster.ForceDamage(monster.CurrentHp(), {}, false, false);
      } else if (!std::exchange(boss, &monster)) {
        // The exchange returns the former value, which is null only when the boss is first met.
        // This therefore happens once, though the loop sees the boss again at each check.
        monster.Status()->SetNoDieMode();
      }
    }
    // The condition is not asked until a boss has been found, so text left from before can't end
    // the wait early.
    return boss && until();
  });
  return boss;
}

/// The views that no rule calls up at present.
void ShowSpareViews(Driver& game, BattleUI& ui) {
  auto row = HeroSkillMaster::GetList().First();
  // The row is changed before the skill is built from it, so that the skill shown below has an
  // icon, a name and a description.
  row->Icon = "dragon-head";
  row->Name = Localize::Get(E_Localize::BlessSkill);
  row->Desc = Localize::Get(E_Localize::NoDieBossNextLevelTip);
  auto skill = New<DataHeroSkill>(row, 1, 0);
  Node& hero = ui.Battle()->PlayerManager()->ControlHero()->GetNode();
  Node& treasure = *Node::Create("Treasure");  // away from the hero, whose numbers stay readable
  treasure.SetPosition(hero.Position() + Vec3(2, 0, 2));
  // The awaited result is the view itself, and its text box can be opened only once it exists.
  game.Await(ui.TreasureInfo()->CreateAsync(&treasure, skill))->ShowTextBox();
  ui.ComboKillView()->ShowAsync(4, Localize::Get(E_Localize::MonsterCombo)).Forget();
  ui.MonsterComboView()->SetBonus(7);
  ui.Overlay()->SpawnChargeBar(&hero);

  auto notice = Prefab::Load("Prefab/Piece/SkillNotice")->CopyTo(ui.Canvas()->GetNode());
  notice->Get<Box>()->SetY(-220);
  notice->Get<GetSkillInfoView>()->Show(skill);
  game.Wait(0.3);
}

}  // namespace

void AddMainShows(Gallery& gallery) {
  // The opener does nothing: the picture is the battle after its three seconds.
  AddOnMainScreen(gallery, "BattleUI", [](Driver&, BattleUI&) {});
  AddOnMainScreen(
      gallery, "BattleUI-Crowded",
      [](Driver& game, BattleUI& ui) {
        CrowdMainScreen(ui);
        // The boss button, the tutorial focus and the failed auto battle are put on top of the
        // crowded screen by hand, as they would hardly occur together in play. The closing two
        // seconds also cover the tasks that the crowding has only started.
        ui.StageProgress()->ShowBossButton(*ui.User(), *ui.Battle()->DataWorld());
        ui.FirstTutorialBossButtonFocus()->SetActive(true);
        ui.AutoBattleButton()->SetFail();
        game.Tap("autoSkill");
        game.Wait(2);
      },
      Starts::LateBattle);
  AddOnMainScreen(gallery, "BattleUI-SubMenu", [](Driver& game, BattleUI& ui) {
    CrowdMainScreen(ui);
    game.Tap("more/button");
    game.Wait(0.5);
  });
  AddOnMainScreen(gallery, "BattleUI-SpareViews", ShowSpareViews);
  // Each entry is a path of taps. For Passes the menu is opened first and the button inside it
  // second, which is why every tap is followed by settling before the next.
  const std::pair<const char*, std::vector<std::string>> choices[] = {{"Dungeons", {"dungeon/button"}},
                                                                      {"Passes", {"more/button", "passes/button"}},
                                                                      {"Rankings", {"more/button", "ranking/button"}}};
  for (auto& [name, taps] : choices) {
    AddOnMainScreen(
        gallery, Format("SelectButtonPopup-{0}", name),
        [taps](Driver& game, BattleUI&) {
          for (auto& control : taps) {
            game.Tap(control);
            game.Settle();
          }
        },
        Starts::LateBattle);
  }
  AddOnMainScreen(
      gallery, "BattleUI-Pad",
      [](Driver&, BattleUI& ui) {
        // Changing the option alone does not reach the screen; the call after it makes the screen
        // take up the new mode.
        OptionSaveData::Instance()->TouchMove = false;
        ui.UpdateTouchMode();
      },
      Starts::NewBattle);
  AddOnMainScreen(gallery, "BattleUI-Boss", [](Driver& game, BattleUI& ui) {
    ui.StageProgress()->InvokeBossButton();
    Starts::WatchNextBattle(game);
    WatchBoss(game, [&] { return game.Shows(Localize::Get(E_Localize::Tutorial_BossAttack)); });
    // The boss button has led to a new battle by now, so the screen is fetched again; the
    // parameter still refers to the one before.
    ShowBonus(*BattleUI::Instance());
    game.Tap("bonuses/tray");
    game.Wait(0.3);
  });
  AddOnMainScreen(gallery, "BattleUI-BossRage", [](Driver& game, BattleUI& ui) {
    ui.StageProgress()->InvokeBossButton();
    Starts::WatchNextBattle(game);
    WatchBoss(game, [&] { return game.Shows("rageCall"); });
    // The wait starts when the call first shows, so the picture falls 1.1 seconds into it.
    game.Wait(1.1);
  });
  AddOnMainScreen(gallery, "BattleUI-BossBelow", [](Driver& game, BattleUI& ui) {
    ui.StageProgress()->InvokeBossButton();
    Starts::WatchNextBattle(game);
    Handle<GoCharacterEnemy> boss = WatchBoss(game, [&] { return game.Shows("rage"); });
    // The boss is halted before it is placed; with its logic running it could walk away from the
    // spot during the last half second.
    boss->StopLogic();
    auto hero = BattleManager::PlayersHero();
    hero->ControlOff();  // it would go after the boss, and the camera with it
    // The boss is placed relative to the hero, three to the side and eight back along z, so it
    // stands below the hero wherever the fight has led.
    boss->GetNode().SetPosition(hero->Position() + Vec3(3, 0, -8));
    game.Wait(0.5);
  });
  AddOnMainScreen(
      gallery, "BattleUI-Hard",
      [](Driver& game, BattleUI& ui) {
        // The difficulty is set before the boss button is used, so the battle that follows starts
        // with it.
        ui.User()->SetDifficulty(1);
        ui.StageProgress()->InvokeBossButton();
        game.WaitUntil([&] { return game.Shows("clockNote"); });
        game.Wait(1);
      },
      Starts::LateBattle);
  for (E_WorldType mode : {E_WorldType::FarmingDungeon, E_WorldType::Defence, E_WorldType::NoDieBoss,
                           E_WorldType::Challenge, E_WorldType::Dungeon}) {
    AddOnMainScreen(gallery, "BattleUI-" + ToText(mode), [mode](Driver& game, BattleUI&) {
      // The world is looked up by the name of its type and the first match is taken, so each
      // listed type needs at least one row in the table.
      int32_t world = WorldMaster::By<&WorldMaster::WorldType>(ToText(mode)).First()->World;
      IScreenMoves::Current().MoveToSceneForSpecialWorld(world).Forget();
      Starts::WatchNextBattle(game);
    });
  }
  AddOnMainScreen(gallery, "BattlePauseView", [](Driver& game, BattleUI& ui) {
    // The survivor stage is set before the pause view is shown, so the view comes up over that
    // kind of stage.
    ui.SetSurvivorStage();
    game.Await(ui.Pause()->ShowAsync());
  });
  AddOnMainScreen(gallery, "BossWarning", [](Driver& game, BattleUI& ui) {
    ui.SetSurvivorStage();
    ui.SetPlayTimeText("00:42");
    // The warning is started and not awaited, so the picture catches it 0.3 seconds in, while it
    // may still be running.
    ui.ShowBossWarning().Forget();
    game.Wait(0.3);
  });
  AddOnMainScreen(gallery, "ScreenSaverView", [](Driver&, BattleUI& ui) { ui.ShowScreenSaver(0); });
  gallery.Add("BossRushSceneMoveAnimation", [](Driver& game) {
    // This show awaits the whole animation, unlike the ones that catch a view partway.
    game.Await(PanelManager::Instance()->GetPanel<BossRushSceneMoveAnimation>()->ShowAsync(9, 10, 84));
  });
  gallery.Add("WorldDifficultySelectPopup",
              [](Driver& game) { game.Open<WorldDifficultySelectPopup>(PlaySession::CurrentUser()); });
}
