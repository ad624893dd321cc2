/*
 * Opens the dialogs of PopupExtension over tables that the tests write themselves, and compares
 * what the window shows with those tables. The fixture moves the home folder, writes texts and the
 * button order there, and puts the old folder back at the end. Tests open a dialog, let frames
 * pass, read it through Shown and press buttons found by ButtonOf. Loaded tables are cached, so a
 * change to the files needs the cache cleared, which Write does itself.
 */
#include "master/PopupExtension.h"

#include "Folder.h"
#include "engine/data/Files.h"
#include "framework/popup/PopupFixture.h"
#include "master/Tables.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_Localize.h"
#include "master/text/Localize.h"
#include "master/text/LocalizeMaster.h"

/// Dialogs with the texts and settings of the tables.
struct PopupExtensionTest : PopupTest {
  Folder home;
  std::string oldHome = Files::HomeFolder();

  PopupExtensionTest() {
    Files::SetHomeFolder(home / "home");
    MasterLoader::ClearCacheAll();
    WriteTexts({{"SYSTEM_POPUP_TITLE_DEFAULT", "Notice"},
                {"SYSTEM_POPUP_CONFIRM", "OK"},
                {"SYSTEM_POPUP_YES", "Yes"},
                {"SYSTEM_POPUP_NO", "No"},
                {"AskSell", "Sell it?"},
                {"Lost", "Lost ({0})"}});
    SetYesNoPosition(0);
  }
  // The cache goes too, so that the next test doesn't meet the tables of this home.
  ~PopupExtensionTest() override {
    MasterLoader::ClearCacheAll();
    Files::SetHomeFolder(oldHome);
  }

  static void Write(std::string_view table, const MasterTable::Rows& rows) {
    // A failed assertion leaves Write alone; its callers and the test run on.
    ASSERT_TRUE(Files::Write(MasterLoader::PathOf(table), Tables::Find(table)->Write(rows)));
    MasterLoader::ClearCacheAll();
  }
  static void WriteTexts(std::initializer_list<std::pair<const char*, const char*>> texts) {
    MasterTable::Rows rows;
    for (auto [key, text] : texts) {
      auto row = New<LocalizeMaster>();
      row->Key = key, row->NameEng = text;
      rows.push_back(row);
    }
    Write("LocalizeMaster", rows);
  }
  // Replaces the whole table, so this setting is then its one row.
  static void SetYesNoPosition(int32_t value) {
    auto row = New<GlobalConfigMaster>();
    row->Key = "ButtonYesNoPosition", row->ValueInt = value;
    Write("GlobalConfigMaster", {row});
  }

  /// All that stands in the open window, from above: title, texts, captions.
  std::vector<std::string> Shown() {
    std::vector<std::string> texts;
    for (auto& text : popups->ContentsRoot().GetNode().GetAllBelow<Text>()) {
      if (text->GetText() != "×") texts.push_back(text->GetText());
    }
    return texts;
  }
  Handle<Button> ButtonOf(const std::string& caption) {
    for (auto& button : popups->ContentsRoot().GetNode().GetAllBelow<Button>()) {
      auto text = button->GetNode().GetBelow<Text>();
      if (text && text->GetText() == caption) return button;
    }
    return {};
  }
};
using Texts = std::vector<std::string>;

TEST_F(PopupExtensionTest, AQuestionIsAnsweredByItsButtonsAlone) {
  struct Row {
    int32_t position;
    Texts shown;
    std::function<void()> answer;
    bool isYes;
  };
  // Position 1 puts No before Yes, and the back key counts as No.
  Row rows[] = {{0, {"Notice", "Sell it?", "Yes", "No"}, [&] { Tap(ButtonOf("Yes")); }, true},
                {1, {"Notice", "Sell it?", "No", "Yes"}, [&] { Tap(ButtonOf("No")); }, false},
                {1, {"Notice", "Sell it?", "No", "Yes"}, [&] { BackKey::Press(); }, false}};
  for (auto& row : rows) {
    SetYesNoPosition(row.position);
    auto answer = PopupExtension::ShowYesNo(popups, "AskSell");
    Rest();
    EXPECT_EQ(Shown(), row.shown);
    TapOutside();
    Rest();
    ASSERT_FALSE(answer.IsDone());
    row.answer();
    Rest();
    // Awaiting a pending answer would suspend the check below, so it must be finished first.
    ASSERT_TRUE(answer.IsDone());
    ::Run([&]() -> Task<> { EXPECT_EQ(co_await answer, row.isYes); }).Forget();
  }
}

TEST_F(PopupExtensionTest, AMessageMayCloseByItself) {
  auto closed = PopupExtension::ShowOkText(popups, "Saved", 42, 3);
  for (int32_t left : {3, 2, 1}) {
    // Half a second before and after the look keeps it away from the change of number: at 0.5 it
    // reads 3, at 1.5 it reads 2, at 2.5 it reads 1.
    Frames(1, 0.5);
    EXPECT_EQ(Shown(), (Texts{"Notice", "Saved", Localize::GetWithArgs(E_Localize::AutoCloseFormat, left), "OK"}));
    Frames(1, 0.5);
  }
  Rest();
  EXPECT_TRUE(closed.IsDone());

  PopupExtension::ShowOkText(popups, "Saved").Forget();
  // Without a time the dialog outlasts thirty frames and has no line for the countdown.
  Frames(30, 1);
  EXPECT_EQ(Shown(), (Texts{"Notice", "Saved", "OK"}));
}

TEST_F(PopupExtensionTest, AnErrorTellsItsCode) {
  PopupExtension::ShowErrorAsync(popups, "Lost", 42).Forget();
  Rest();
  EXPECT_EQ(Shown(), (Texts{"Notice", "Lost (42)", "OK"}));
}

/// The first errors of all may come before there are tables.
TEST_F(PopupExtensionTest, DialogsNeedNoTables) {
  EXPECT_TRUE(Files::Delete(Files::DataFolder()));
  MasterLoader::ClearCacheAll();
  PopupExtension::ShowYesNoText(popups, "Try again?").Forget();
  Rest();
  // The wording without tables is left open; title, question and two captions must be there.
  EXPECT_EQ(Shown().size(), 4u);
}
