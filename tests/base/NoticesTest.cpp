/*
 * Checks what a player reads on the screen: passing notices, tutorial messages and boxes, loading
 * tips, fonts and icon tables. The fixture hangs a fresh copy of the notice canvas into the active
 * scene. Most tests start a show without waiting for it, move time on with engine.Play and then
 * read the text, the opacity or the active state. Times within a test add up, so each check
 * depends on the plays before it.
 */
#include "base/BaseFixture.h"
#include "base/device/OptionSaveData.h"
#include "base/extras/ArtHelpers.h"
#include "base/screen/LookTables.h"
#include "base/screen/SystemTextCanvas.h"
#include "base/screen/TutorialBox.h"
#include "base/screen/UIExtension.h"
#include "master/define/CharacterEnums.h"
#include "master/define/E_Language.h"
#include "master/define/E_Localize.h"
#include "master/define/EquipEnums.h"
#include "master/define/GrowthEnums.h"
#include "master/define/ShopEnums.h"
#include "master/define/SkillEnums.h"
#include "master/define/StageEnums.h"
#include "master/text/TipMaster.h"

// The members are initialised in the order of their declaration, so root has to stay first: the
// other three are looked up in it.
struct NoticesTest : BaseTest {
  Handle<Node> root = Prefab::Load("Prefab/SystemTextCanvas")->CopyTo(Scenes::Active()->Top());
  Handle<SystemTextCanvas> notices = root->Get<SystemTextCanvas>();
  Handle<SystemTextView> view = root->GetBelow<SystemTextView>();
  Handle<Text> text = root->GetBelow<Text>();

  float Alpha() const { return view->Get<CanvasGroup>()->Alpha(); }
};

// The second notice starts at 1 s and goes between 3.4 and 3.8 s after its own start. If the first
// one's timer still ran, it would end the second about a second too early.
TEST_F(NoticesTest, ANewNoticeReplacesTheOldOneAndGetsItsFullTime) {
  notices->Show("first").Forget();
  engine.Play(1);
  notices->Show("second", E_FrameColor::Red).Forget();
  engine.Play(3.4);
  EXPECT_EQ(text->GetText(), "second");
  EXPECT_EQ(view->Get<Image>()->GetSprite()->Name, "Red");
  EXPECT_EQ(Alpha(), 1);
  engine.Play(0.4);
  EXPECT_EQ(Alpha(), 0);
  EXPECT_FALSE(view->IsShow());
}

// With a time scale of 0 the notice can only fade in and out if it counts unscaled time.
TEST_F(NoticesTest, ANoticeComesAndGoesWhileTheBattleIsHalted) {
  Time::SetScale(0);
  notices->Show("the server closes soon", E_FrameColor::Orange).Forget();
  engine.Play(1);
  EXPECT_EQ(Alpha(), 1);
  engine.Play(3);
  EXPECT_EQ(Alpha(), 0);
}

// The calls come at 0, 6, 12 and 18 s. The interval of 10 s counts from the last notice that was
// shown, not from the last refused call: otherwise the call at 12 s, only 6 s after a refusal,
// would be refused as well.
TEST_F(NoticesTest, ARepeatedNoticeWaitsForItsInterval) {
  for (bool shows : {true, false, true, false}) {
    notices->ShowIntervalAuto("again", 10).Forget();
    EXPECT_EQ(view->IsShow(), shows);
    engine.Play(6);
  }
}

TEST_F(NoticesTest, ATutorialMessageStaysUntilItIsClearedAndLeavesNothingBehind) {
  view->ShowTextAsync("before", 1, E_FrameColor::Blue).Forget();
  view->ShowTutorialMessage(E_Localize::Loading, true).Forget();
  view->ShowTextAsync("meanwhile", 1, E_FrameColor::Blue).Forget();
  engine.Play(5.3);
  EXPECT_EQ(text->GetText(), Localize::Get(E_Localize::Loading));
  EXPECT_EQ(Alpha(), 1);
  // The letters fade by their own colour while the canvas group stays at 1, so 5.3 s has to fall
  // where they are partly faded.
  EXPECT_LT(text->GetColor().A, 0.9f);

  // The next notice starts before the clearing has been given any time, so the task is kept to see
  // that it still ends without failing. The full colour at the end shows that no fading was left
  // on the letters.
  auto clearing = view->ClearTutorialMessage();
  view->ShowTextAsync("after", 2, E_FrameColor::Blue).Forget();
  engine.Play(0.7);
  EXPECT_TRUE(clearing.IsDone() && !clearing.HasFailed());
  EXPECT_EQ(Alpha(), 1);
  EXPECT_EQ(text->GetColor().A, 1);
}

TEST_F(NoticesTest, ATutorialBoxPlaysInRealTime) {
  auto box = Prefab::Load("Prefab/Piece/TutorialFrame")->CopyTo(*root);
  Time::SetScale(0);
  box->Get<TutorialBox>()->Play(1.5f).Forget();
  engine.Play(1.4);
  EXPECT_TRUE(box->IsActive());
  EXPECT_GT(box->LocalScale().x, 1);
  engine.Play(0.2);
  EXPECT_FALSE(box->IsActive());
}

// The second call comes at 1 s. At 2 s the box would be gone if the first call's 1.5 s still
// counted; the second call's time ends at 2.5 s, just before the last check at 2.6 s.
TEST_F(NoticesTest, ATutorialBoxThatIsCalledAgainShowsForItsWholeTime) {
  auto box = Prefab::Load("Prefab/Piece/TutorialFrame")->CopyTo(*root);
  for (int call = 0; call < 2; ++call) {
    box->Get<TutorialBox>()->Play(1.5f).Forget();
    engine.Play(1);
  }
  EXPECT_TRUE(box->IsActive());
  engine.Play(0.6);
  EXPECT_FALSE(box->IsActive());
}

TEST_F(NoticesTest, APlayersTextIsSetInTheFontOfItsScript) {
  struct Row {
    const char* message;
    int32_t language;
    const char* font;
  };
  // Kana alone gives Jpn and Hangul alone Kor. Han letters alone follow the language, but kana
  // beside them settles it for Jpn even with language 3. Where kana and Hangul meet, the language
  // decides again.
  for (auto row : {Row{"Hi, you!", 1, "Eng"},
                   {"café", 0, "Chn"},
                   {"かな", 0, "Jpn"},
                   {"漢", 0, "Jpn"},
                   {"漢", 3, "Chn"},
                   {"漢かな", 3, "Jpn"},
                   {"한글", 0, "Kor"},
                   {"か한", 1, "Kor"},
                   {"か한", 2, "Jpn"},
                   {"か한", 0, "Chn"},
                   {"", 1, ""}}) {
    OptionSaveData::Instance()->LanguageIndex = row.language;
    UIExtension::SetWithAutoFont(text, row.message);
    EXPECT_EQ(text->FontName(), row.font) << row.message;
  }
  UIExtension::SetWithAutoFont(text, "한");
  UIExtension::Set(text, E_Localize::TIME_FORMAT_DAY, 3);
  // Joining the text and the font name checks both at once: a font left over from the line before
  // would show up behind "3d".
  EXPECT_EQ(text->GetText() + text->FontName(), "3d");
}

TEST_F(NoticesTest, AnOccasionMixesItsTipsWithTheCommonOnesButAFirstStartKeepsToItsOwn) {
  auto kindsDrawn = [](const char* occasion) {
    std::set<std::string> kinds;
    // Tips are drawn at random, so many draws are needed before a missing kind means anything. The
    // kind is found by comparing the text, which needs texts that differ between kinds.
    for (int i = 0; i < 300; ++i) {
      std::string tip = New<BaseServices>()->Tip(occasion);
      kinds.insert(TipMaster::GetList().Find([&](auto& row) { return Localize::GetDesc(row) == tip; })->TipType);
    }
    return kinds;
  };
  EXPECT_THAT(kindsDrawn("League"), testing::ElementsAre("Common", "League"));
  EXPECT_THAT(kindsDrawn("First"), testing::ElementsAre("First"));
}

TEST_F(NoticesTest, EveryKindThatIsShownHasItsLook) {
  // Compares counts only: members of the enum minus entries of the table. The second argument is
  // there just for its type.
  auto lacking = []<class Table, class Key>(const Table& table, Key) {
    return int32_t(MembersOf(Key()).All().size()) - table.GetValues().Count();
  };
  EXPECT_EQ(lacking(AscendUpgradeTypeTable::Get(), E_AscendUpgradeType()), 0);
  EXPECT_EQ(lacking(CommonIconTable::Get(), E_CharacterStatus()), 0);
  EXPECT_EQ(lacking(EquipWeaponIconTable::Get(), E_WeaponType()), 0);
  EXPECT_EQ(lacking(LanguageIconTable::Get(), E_Language()), 0);
  EXPECT_EQ(lacking(PayIconTable::Get(), E_PayType()), 0);
  EXPECT_EQ(lacking(StageRoomTypeIconTable::Get(), E_RoomType()), 0);
  EXPECT_EQ(lacking(SkillSlotTypeIconTable::Get(), E_MainSkillSlot()), 1);  // Unknown
  EXPECT_EQ(lacking(ActiveSkillColorTable::Get(), E_ActiveSkillCategory()), 0);
  EXPECT_EQ(lacking(RandomAbilityTypeColorTable::Get(), E_RandomAbilitySlot()), 0);
  for (int32_t grade = 1; grade <= 7; ++grade) {
    // This table starts with grade 1 at index 0, while the other two are indexed by the grade
    // itself.
    EXPECT_EQ(EquipFrameTable::Get()[grade - 1]->Shape->Fill, SkillGradeColorTable::Get()[grade]);
    EXPECT_EQ(EquipRuneFrameTable::Get()[grade]->Shape->Fill, SkillGradeColorTable::Get()[grade]);
  }
  EXPECT_TRUE(CustomTileSpriteAtlas::EmptyTile());
}
