/*
 * Checks the small tools for text, files, icons and JSON. The pure functions are fed with rows of
 * input and expected output. The others work on real files in the home and data folders, or need
 * engine.Play to let their work finish. Several cases fix what happens to bad input, where some
 * functions stop early, some throw and others fall back to a default.
 */
#include "base/BaseFixture.h"
#include "base/extras/Debug.h"
#include "base/extras/LargeJsonExtractorFast.h"
#include "base/extras/RandomCodeGenerator.h"
#include "base/util/HexStringEncoding.h"
#include "base/util/IconLoader.h"
#include "base/util/JsonSerializerForNetwork.h"
#include "base/util/ProjectUtilFiles.h"
#include "base/util/ProjectUtilText.h"
#include "engine/ui/paint/Sprite.h"
#include "master/define/E_TipType.h"

using testing::ElementsAre;
using BaseUtilTest = BaseTest;

TEST(Nickname, IsMeasuredAndCheckedByItsLetters) {
  struct Row {
    const char* nick;
    int32_t length;
    bool isAllowed, hasSpecial, hasLoneJamo;
  };
  // Hangul, kana and Han letters count 2 and ASCII letters 1, so "가나다12" is 3 * 2 + 2 = 8. The
  // checks are independent: "カな漢" is refused although neither of the other two objects. An empty
  // name passes, so a caller has to ask for a length itself.
  for (auto row : {Row{"가나다12", 8, true, false, false},
                   {"a_b-c", 5, true, false, false},
                   {"ㅋㅋ", 4, false, false, true},
                   {"カな漢", 6, false, false, false},
                   {"a<b", 3, false, true, false},
                   {"é😀", 3, false, false, false},
                   {"", 0, true, false, false}}) {
    SCOPED_TRACE(row.nick);
    EXPECT_EQ(ProjectUtil::GetLengthForNickname(row.nick), row.length);
    EXPECT_EQ(ProjectUtil::CheckNamingValidiation(row.nick), row.isAllowed);
    EXPECT_EQ(ProjectUtil::CheckSpecialText(row.nick), row.hasSpecial);
    EXPECT_EQ(ProjectUtil::IsHangulInvalid(row.nick), row.hasLoneJamo);
  }
  // Brackets go together with what they enclose, and so do spaces and the invisible zero-width
  // space.
  EXPECT_EQ(ProjectUtil::TrimTextSpecial(" [S1]  He\u200Bro[x] "), "Hero");
}

TEST_F(BaseUtilTest, ValuesAreReadFromTextsAsFarAsTheyGo) {
  EXPECT_THAT(ProjectUtil::GetStringSplit("a//b/", '/'), ElementsAre("a", "", "b", ""));
  // Empty pieces are skipped, but the first one that is no number ends the reading, so the 3 is
  // never reached.
  EXPECT_THAT(ProjectUtil::GetStringToSplitValue<int32_t>("1//2/x/3", '/').Items(), ElementsAre(1, 2));
  // A text without the separator gives -1, whereas a piece behind it that is no number throws.
  EXPECT_EQ(ProjectUtil::GetExtractStringConvertInt("wave", '_'), -1);
  EXPECT_THROW(ProjectUtil::GetExtractStringConvertInt("a_b_3", '_'), std::invalid_argument);
  // The name ends at its first dot, not at the extension.
  EXPECT_EQ(ProjectUtil::GetNameByUrl("http://a.b/c/pack.v2.zip"), "pack");
  // The digits are UTF-16 with the low byte first: U+AC00 becomes 00AC. On the way back an odd
  // digit at the end is dropped.
  EXPECT_EQ(HexStringEncoding::ToHexString("A가"), "410000AC");
  EXPECT_EQ(HexStringEncoding::FromHexString("410000AC5"), "A가");

  EXPECT_EQ(ProjectUtil::ConvertEnum<E_TipType>("raid"), E_TipType::Common);
  // The exchange also empties the list, so the expected error does not remain among the collected
  // ones.
  EXPECT_THAT(std::exchange(errors, {}), ElementsAre("casting error value raid to E_TipType"));
}

TEST_F(BaseUtilTest, FoldersAreCopiedAsAskedAndClearingTheCacheSparesTheSaves) {
  const std::string from = Files::HomeFolder() + "/from", to = Files::DataFolder() + "/to";
  ASSERT_TRUE(Files::Write(from + "/a", "abc") && Files::Write(from + "/sub/b", "b"));
  ProjectUtil::DirectoryCopy(from, to, false, false);
  EXPECT_TRUE(ProjectUtil::ValidateMD5(to + "/a", "900150983cd24fb0d6963f7d28e17f72"));
  EXPECT_FALSE(Files::Exists(to + "/sub"));
  // The first flag takes subfolders along and the second allows overwriting. Here "a" already
  // exists in the target, so the copy throws.
  EXPECT_ANY_THROW(ProjectUtil::DirectoryCopy(from, to, true, false));
  ProjectUtil::DirectoryCopy(from, to, true, true);
  EXPECT_TRUE(Files::Exists(to + "/sub/b"));

  ProjectUtil::CacheClear();
  EXPECT_FALSE(Files::Exists(to));
  EXPECT_TRUE(Files::Exists(from + "/a"));
}

TEST_F(BaseUtilTest, AnIconIsLoadedOnceAndToldToEarlyAndLateSubscribers) {
  auto loader = New<IconLoader>();
  std::vector<std::string> told;
  auto listen = [&] {
    loader->SpriteSubject().Subscribe(loader.get(), [&](Ref<Sprite> icon) { told.push_back(icon->Name); });
  };
  listen();
  loader->LoadAsync("ItemIcon", "gems").Forget();
  loader->LoadAsync("ItemIcon", "hearts").Forget();
  engine.Play(0.1);
  listen();
  // One "gems" is for each subscriber: the early one hears of it on loading, the late one on
  // subscribing. The second request is ignored because the loader already has its icon.
  EXPECT_THAT(told, ElementsAre("gems", "gems"));
}

namespace {
struct PickledAnswer : Record {
  std::string py_object;
  FIELDS(py_object)
};
}  // namespace

TEST(JsonSerializerForNetwork, TranslatesTheKeyThatNoFieldCanHave) {
  auto serializer = New<JsonSerializerForNetwork>();
  auto answer = serializer->Deserialize<PickledAnswer>(R"({"py/object":"Gift"})");
  EXPECT_EQ(answer->py_object, "Gift");
  EXPECT_EQ(serializer->Serialize(*answer), R"({"py/object":"Gift"})");
}

TEST_F(BaseUtilTest, AnObjectIsCutOutOfAFileByItsPath) {
  const std::string in = Files::HomeFolder() + "/in.json", out = Files::HomeFolder() + "/out.json";
  ASSERT_TRUE(Files::Write(in, R"({"x":[{"b":{}},{}],"a":{"list":[{},{}],"n":1,"b":{"c":5}}})"));
  // A number is not cut out, arrays are not entered, and a key has to lie at the given depth. The
  // path that succeeds comes last because its output file would spoil the checks for absence.
  for (auto [path, isFound] : {std::pair{"a/x", false}, {"a/n", false}, {"x/b", false}, {"b", false}, {"a/b", true}}) {
    auto work = LargeJsonExtractorFast::ExtractPathStreamingAsync(in, path, out);
    while (!work.IsDone()) engine.Play(0.1);
    EXPECT_EQ(Files::Exists(out), isFound) << path;
  }
  EXPECT_EQ(JsonValue::Read(*Files::Read(out)).Write(), R"({"c":5})");
}

TEST_F(BaseUtilTest, ALaterGeneratorKeepsTheCodesOfAnEarlierOne) {
  auto first = RandomCodeGenerator().Generate(3);
  RandomCodeGenerator().Generate(2);
  auto stored = JsonValue::Read(*Files::Read(RandomCodeGenerator::FilePath()))["Stored"];
  // The file has to hold 3 + 2 codes, so the second generator must read what is stored before it
  // writes.
  EXPECT_EQ(stored.As<JsonValue::List>()->size(), 5);
  EXPECT_THAT(*stored.As<JsonValue::List>(), testing::Contains(JsonValue(first[1])));
}

#ifndef ENABLE_LOG
// The list is empty, so First has nothing to return; the line passes because the macro drops its
// argument unevaluated.
TEST(Debug, WorksNoArgumentOutInABuildWithoutTheLog) { EXPECT_NO_THROW(DEBUG_ONLY(Log(List<std::string>().First()))); }
#endif
