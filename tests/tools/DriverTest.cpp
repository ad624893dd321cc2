/*
 * Tests the driver that plays the game in other tests: it taps, scrolls, types, waits, restarts
 * and tells what is wrong on the screen. Each test starts a TestGame before it places any piece,
 * then acts on nodes by their names and compares what the game shows or answers. Misuse of the
 * driver comes back as an exception, while errors logged by the game become failures of the test.
 */
#include <gmock/gmock.h>
#include <gtest/gtest-spi.h>

#include <thread>

#include "TestGame.h"
#include "base/device/UserAccount.h"
#include "base/time/NTP.h"
#include "domain/session/PlaySession.h"
#include "domain/userdata/account/UserDataModel.h"
#include "engine/core/Palette.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/lists/ScrollView.h"
#include "framework/popup/PopupPlain.h"
#include "master/PopupExtension.h"
#include "master/define/E_Language.h"
#include "master/text/Localize.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {
/// A piece on a canvas of its own, or below another node.
Handle<Node> PlacePiece(const std::string& piece, const std::string& id, Handle<Node> parent = {}) {
  // Without a parent each call makes a new canvas. The parentheses assign it to parent first, so
  // the copy below has a place to go.
  if (!parent) (parent = Node::Create("Canvas"))->Add<Canvas>();
  auto node = Prefab::Load("Prefab/Piece/" + piece)->CopyTo(*parent);
  // This is the name by which the driver finds the piece; several pieces may share one.
  node->SetName(id);
  return node;
}
}  // namespace

TEST(DriverTest, AnswersWindowsAsAPlayerDoesAndCantReachWhatIsCovered) {
  TestGame game;
  PlacePiece("ButtonYes", "behind");
  // The button has to answer to "yes" and to "Yes" alike. Each round opens a new question, as the
  // tap closes the last one.
  for (auto [name, answer] : {std::pair("yes", true), {"no", false}, {"Yes", true}}) {
    auto question = PopupExtension::ShowYesNoText(App::Popup(), "Sure?");
    // The three refused taps throw and leave the window open, so the real tap below still finds
    // it. The misspelt "yse" must bring up "yes" in the message.
    EXPECT_THAT([&] { game.Tap("behind"); }, ThrowsMessage<std::runtime_error>(HasSubstr("is covered by")));
    EXPECT_THAT([&] { game.Tap("Sure?"); }, ThrowsMessage<std::runtime_error>(HasSubstr("takes no touch")));
    EXPECT_THAT([&] { game.Tap("yse"); }, ThrowsMessage<std::runtime_error>(HasSubstr("yes")));
    EXPECT_EQ(game.TextOf("title"), "Notice");
    game.Tap(name);
    EXPECT_FALSE(game.Shows("title"));
    EXPECT_EQ(game.Await(question), answer);
  }

  for (bool byKey : {false, true}) {
    auto window = game.Open<PopupPlain>();
    auto input = window->WaitInputAsync();
    game.Wait(0.2);  // a touch outside may have been meant for what has opened the window
    byKey ? game.Back() : game.Tap("outside");
    EXPECT_EQ(game.Await(input, 1), -1);
    // Waits until the window has gone, so the next round doesn't open its own on top of it.
    game.Await(window->HideAsync());
  }
}

TEST(DriverTest, ScrollsTypesAndTapsOnAnyScreen) {
  TestGame game({.Screen = {414, 966}});
  auto list = PlacePiece("ScrollArea", "list");
  std::string tapped;
  for (int row = 0; row < 20; ++row) {
    auto button = PlacePiece("ButtonYes", "row", list->Find("content"));
    // The row is captured by value, because the loop's variable is gone by the time of the tap;
    // the text is shared by reference to collect the order of taps.
    button->Get<Button>()->OnClick().Subscribe(button.get(), [&, row] { tapped += std::to_string(row) + " "; });
  }
  game.Scroll("list", 300);
  EXPECT_NEAR(list->Get<ScrollView>()->Offset().y, 300, 20);
  // The index counts from zero among nodes of the same name, and a bare "row" means the first. So
  // this adds "17 " and the double tap adds "0 " twice.
  game.Tap("list/row[17]");
  game.DoubleTap("row");
  EXPECT_EQ(tapped, "17 0 0 ");

  PlacePiece("InputLine", "name");
  game.Type("name", "Ann");
  // Typing goes on after what the line already holds, and also takes letters outside ASCII.
  game.Type("name", "이");
  EXPECT_EQ(game.TextOf("name"), "Ann이");
}

TEST(DriverTest, APreparedPlayerOutlivesARestartAndTheCalendarGoesOn) {
  TestGame game({.Start = Starts::LatePlayer, .Language = E_Language::Kor});
  // A copy, not a reference, so that the comparison after the restart isn't made with the new
  // account itself.
  const std::string uid = UserAccount::Instance()->Uid;
  game.Skip(TimeSpan::FromHours(5));
  // The start given here must not replace the player: the account and the ascensions below are
  // still those of the late one.
  game.Restart(TimeSpan::FromDays(14), Starts::NewPlayer);

  // Both steps count: 14 days and 5 hours back from here is 2027-01-06 03:00, where the game's
  // calendar begins.
  EXPECT_EQ(App::Ntp()->UtcNow().ToText("yyyy-MM-dd HH:mm"), "2027-01-20 08:00");
  EXPECT_EQ(UserAccount::Instance()->Uid, uid);
  EXPECT_EQ(Localize::Language(), E_Language::Kor);
  EXPECT_GT(PlaySession::CurrentUser()->AscendCount(), 0);
}

TEST(DriverTest, AReportedErrorFailsTheTestFromWhateverThread) {
  // This macro catches only failures raised on the thread that runs it. The error is logged on
  // another one, so the game must carry it over, and do so before the block ends; that is why the
  // game lives inside it.
  EXPECT_NONFATAL_FAILURE(
      {
        TestGame game;
        std::thread([] { LogError("the disk is full"); }).join();
      },
      "the disk is full");
}

TEST(DriverTest, OneCallChangesWordsAndFontsButNotWhatCodeHasWritten) {
  TestGame game;
  Prefab::Load("Prefab/Gallery/Pieces")->CopyTo(Scenes::Active()->Top());
  auto hidden = game.Find("no"), han = PlacePiece("Note", "han");
  // Switched off during the change of language, and must still show the new word once it is
  // switched on again.
  hidden->SetActive(false);
  game.Find("sell/label")->Get<Text>()->SetText("7");
  han->Get<Text>()->SetText("直");
  // Han characters share one code point across languages while fonts draw them differently. The
  // text stays the same, so another glyph id shows that the font has changed.
  auto glyph = [&] { return han->Get<Text>()->Lines().Glyphs()[0].Id; };
  auto japanese = glyph();

  Localize::SetLanguage(E_Language::Chn);
  hidden->SetActive(true);
  EXPECT_EQ(game.TextOf("yes"), Localize::Get("SYSTEM_POPUP_YES", E_Language::Chn));
  EXPECT_EQ(game.TextOf("no"), Localize::Get("SYSTEM_POPUP_NO", E_Language::Chn));
  // Written by code and not by key, so the change of language must leave it alone.
  EXPECT_EQ(game.TextOf("sell"), "7");
  EXPECT_NE(glyph(), japanese);
}

TEST(DriverTest, SeesWhatIsWrongOnTheScreen) {
  const std::string tooLong = "far more words than anybody could ever fit into so small a place, in any size";
  auto label = [](Node& node) { return node.Find("label")->Get<Text>(); };
  struct Case {
    const char* piece;
    std::function<void(Node&)> spoil;
    const char* told;
  };
  // Each case names a piece, one way to spoil it and a part of the fault that must follow.
  for (auto& [piece, spoil, told] : std::vector<Case>{
           {"ButtonYes", [&](Node& node) { label(node)->SetText(tooLong + tooLong); }, "too high for"},
           {"ListRow", [&](Node& node) { node.Find("value")->Get<Text>()->SetText(tooLong); }, "too wide for Row"},
           {"Note", [&](Node& node) { node.Get<Text>()->SetText(tooLong + tooLong); },
            "runs to the edge of the screen"},
           {"Note",
            [&](Node& node) {
              // The words come first, because the next line needs their measured width.
              node.Get<Text>()->SetText("near");
              // Puts the right end of the words at 535: if they are 200 wide, their middle goes to
              // 435.
              Box::Of(node)->SetX(535 - node.Get<Text>()->Lines().Area().Size.x / 2);
            },
            "runs to the edge of the screen"},
           {"ButtonYes", [&](Node& node) { label(node)->SetKey("NO_KEY"); }, "missing key NO_KEY"},
           {"Icon", [](Node& node) { node.Get<Image>()->SetIcon("no-icon"); }, "missing icon no-icon"},
           {"Icon", [](Node& node) { node.Get<Image>()->SetSprite(nullptr); }, "sprite is missing"},
           {"ButtonYes", [](Node& node) { Box::Of(*PlacePiece("ButtonClose", "other", node.Parent()))->SetY(45); },
            "lies under other"},
           {"ButtonYes", [](Node& node) { Box::Of(node)->SetX(400); }, "lies off the screen"}}) {
    // A new game for each case, so no spoiled piece remains for the next.
    TestGame game({.Start = Starts::Windows});
    auto node = PlacePiece(piece, "piece");
    // The untouched piece must be faultless, and after spoiling exactly one fault is allowed, so
    // one slip isn't told twice.
    EXPECT_THAT(game.Faults(), testing::IsEmpty());
    spoil(*node);
    EXPECT_THAT(game.Faults(), ElementsAre(HasSubstr(told))) << piece;
  }
}

TEST(DriverTest, TakesPictures) {
  TestGame game({.Screen = {270, 480}, .Pictures = true});
  PlacePiece("Panel", "panel");
  // The middle of a screen of 270 x 480, which the panel covers. Comparing as text makes a failure
  // readable.
  EXPECT_EQ(game.Picture().At(135, 240).ToText(), Palette::Cream.ToText());
}
