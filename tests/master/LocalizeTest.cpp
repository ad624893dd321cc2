/*
 * Checks which text or setting comes out for a language and a key, and what takes its place when
 * there is none. Some tests write small tables of their own and ask for them by key, while others
 * hand a row straight to GetName, GetDesc or GetText. The language and the loaded tables are
 * shared by all tests, so the fixture empties the cache before and after each one and goes back to
 * English at the end. Tests that set no language rely on that.
 */
#include "master/text/Localize.h"

#include "framework/DeviceFixture.h"
#include "master/Tables.h"
#include "master/config/GlobalConfigMaster.h"
#include "master/define/E_GlobalConfig.h"
#include "master/define/E_Language.h"
#include "master/define/E_Localize.h"
#include "master/hero/HeroActiveSkillMaster.h"
#include "master/hero/HeroMaster.h"
#include "master/text/CharacterTextMaster.h"
#include "master/text/L_HeroActiveSkillMaster.h"
#include "master/text/L_ShopMaster.h"
#include "master/text/LocalizeMaster.h"

struct LocalizeTest : DeviceTest {
  LocalizeTest() { MasterLoader::ClearCacheAll(); }
  ~LocalizeTest() override {
    Localize::SetLanguage(E_Language::Eng);
    MasterLoader::ClearCacheAll();
  }

  // Call this before the first lookup in the table, while the cache is still empty. A failed
  // ASSERT_TRUE leaves only this function, and the test itself goes on.
  template <class T>
  static void Write(std::initializer_list<Ref<T>> rows) {
    auto bytes = Tables::Find(TypeName<T>())->Write(MasterTable::Rows(rows.begin(), rows.end()));
    ASSERT_TRUE(Files::Write(MasterLoader::PathOf(TypeName<T>()), bytes));
  }

  static Ref<LocalizeMaster> Row(std::string key, std::string eng, std::string kor, std::string jpn, std::string chn) {
    auto row = New<LocalizeMaster>();
    row->Key = key, row->NameEng = eng, row->NameKr = kor, row->NameJpn = jpn, row->NameChn = chn;
    // Filled in for every row to show that this column isn't used: the language Es is expected to
    // give the English text.
    row->NameEs = "Equipar";
    return row;
  }
};

TEST_F(LocalizeTest, ATextStandsInThePlayersLanguageOrInEnglishForChinese) {
  // The table holds a double slash and a backslash followed by n, which are read as one slash and
  // a line break. Korean and Japanese stay empty where they have no text; Chinese takes the
  // English one.
  Write<LocalizeMaster>({Row("EQUIP", "Equip//wear\\nnow", "장착", "", ""), Row("SELL", "Sell {0}", "", "", "出售")});

  for (auto [language, equip, sell] : {std::tuple{E_Language::Eng, "Equip/wear\nnow", "Sell {0}"},
                                       {E_Language::Kor, "장착", ""},
                                       {E_Language::Jpn, "", ""},
                                       {E_Language::Chn, "Equip/wear\nnow", "出售"},
                                       {E_Language::Es, "Equip/wear\nnow", "Sell {0}"}}) {
    Localize::SetLanguage(language);
    EXPECT_EQ(Localize::Get(E_Localize::EQUIP), equip) << ToText(language);
    EXPECT_EQ(Localize::Get("SELL"), sell) << ToText(language);
  }
}

TEST_F(LocalizeTest, WhatIsMissingOrDoesntFitIsStillShown) {
  Write<LocalizeMaster>({Row("SELL", "Sell {0} for {1}", "", "", "")});

  EXPECT_EQ(Localize::Get("SANG"), "[SANG]");
  EXPECT_EQ(Localize::Get("SANG", "Music"), "Music");
  EXPECT_EQ(Localize::Get("", "OK"), "OK");
  // When a language is given, a missing key comes back bare, without the brackets.
  EXPECT_EQ(Localize::Get("SANG", E_Language::Kor), "SANG");
  EXPECT_EQ(Localize::GetWithArgs(E_Localize::SELL, "sword", 5), "Sell sword for 5");
  // With too few arguments the pattern comes back unfilled and an error is noted. It is the only
  // one, as the missing keys above are no errors.
  EXPECT_EQ(Localize::GetWithArgs(E_Localize::SELL, "sword"), "Sell {0} for {1}");
  EXPECT_EQ(errors.size(), 1u);
}

TEST_F(LocalizeTest, ASkillTakesTheTextsOfItsGroupsFirstLevel) {
  auto first = New<L_HeroActiveSkillMaster>();
  first->id = 2041, first->NameEng = "Whirlwind";
  Write<L_HeroActiveSkillMaster>({first});

  auto skill = New<HeroActiveSkillMaster>();
  skill->id = 2043;
  // Skill 2043 takes its name from row 2041, the first level of its group. Skill 2053 belongs to
  // another group, which has no row, and must not borrow this name.
  EXPECT_EQ(Localize::GetName(skill), "Whirlwind");
  skill->id = 2053;
  EXPECT_EQ(Localize::GetName(skill), "");
}

TEST_F(LocalizeTest, DescriptionsOfTheShopAreEnglishOnlyForWhoReadsAllElseInEnglish) {
  auto row = New<L_ShopMaster>();
  row->Eng = "Chest", row->DescEng = "Ten weapons";
  for (auto [language, desc] : {std::pair{E_Language::Eng, "Ten weapons"},
                                {E_Language::Chn, ""},
                                {E_Language::Es, "Ten weapons"},
                                {E_Language::Ru, "Ten weapons"}}) {
    Localize::SetLanguage(language);
    EXPECT_EQ(Localize::GetName(row), "Chest") << ToText(language);
    // The name falls back to English in all four languages, but the description doesn't for
    // Chinese.
    EXPECT_EQ(Localize::GetDesc(row), desc) << ToText(language);
  }
}

TEST_F(LocalizeTest, AHeroineSpeaksForHerselfWhereTheLineHasAFormForHer) {
  auto line = New<CharacterTextMaster>();
  line->Character = "Current", line->Eng = "I came.", line->Jpn = "俺だ", line->JpnFemale = "私よ";
  auto heroine = New<HeroMaster>(), hero = New<HeroMaster>();
  // The heroine is simply a hero whose Male is left at its default.
  hero->Male = 1;

  EXPECT_EQ(Localize::GetText(line, heroine), "I came.");
  Localize::SetLanguage(E_Language::Jpn);
  EXPECT_EQ(Localize::GetText(line, heroine), "私よ");
  EXPECT_EQ(Localize::GetText(line, hero), "俺だ");
  // The female form needs a heroine, a language that has one, and "Current" as the character; with
  // another character even a heroine gets the common form.
  line->Character = "Oda";
  EXPECT_EQ(Localize::GetText(line, heroine), "俺だ");
}

TEST_F(LocalizeTest, ATextThatAnOlderTableLacksIsThatOfTheProgram) {
  Write<LocalizeMaster>({Row("SELL", "Sell it", "", "", "")});

  // The written table comes first, and the program's own texts only fill its gaps.
  EXPECT_EQ(Localize::Get(E_Localize::SELL), "Sell it");
  EXPECT_NE(Localize::Get("AskWhichSave"), "[AskWhichSave]");  // the title asks it before the download
}

TEST_F(LocalizeTest, ASettingThatAnOlderTableLacksIsThatOfTheProgram) {
  auto row = New<GlobalConfigMaster>();
  row->Key = "ContinueGem", row->ValueInt = 50;
  Write<GlobalConfigMaster>({row});

  EXPECT_EQ(GlobalConfigMaster::GetInt(E_GlobalConfig::ContinueGem), 50);
  EXPECT_GT(GlobalConfigMaster::GetInt(E_GlobalConfig::MaxStage), 0);
  // The row exists but has no string, so its empty one is returned; the default is only for a key
  // without a row.
  EXPECT_EQ(GlobalConfigMaster::GetString("ContinueGem", "none"), "");
  EXPECT_EQ(GlobalConfigMaster::GetString("EquipGradeColor_9", "none"), "none");
}
