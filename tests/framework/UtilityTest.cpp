/*
 * Checks the framework's small helpers with fixed inputs against the exact results they must give:
 * random and weighted drawing, level arithmetic, a curved flight, text and CSV handling,
 * encryption and a keyed store. Where chance plays a part, a fixed seed or a preset draw makes the
 * outcome repeatable. Bad input is checked next to good, because the exception or fallback it
 * leads to is part of the promise.
 */
#include <gtest/gtest.h>

#include "engine/data/DataError.h"
#include "framework/crypto/CryptoManager.h"
#include "framework/crypto/EncrypterForCrossplatform.h"
#include "framework/serializer/CsvSerializer.h"
#include "framework/util/KeyValueRepositoryOnMemory.h"
#include "framework/util/LevelTable.h"
#include "framework/util/MathUtility.h"
#include "framework/util/PalabolaSampler.h"
#include "framework/util/StringUtility.h"
#include "framework/util/WeightedChoice.h"

TEST(SeedRandom, GivesTheSequenceThatAllDevicesShare) {
  SeedRandom random(0);
  std::vector<int32_t> drawn;
  // The numbers themselves count, not just their spread: another generator, or another way to
  // scale a draw to the range, would give a different sequence.
  for (int i = 0; i < 5; ++i) drawn.push_back(random.Range(0, 100));
  EXPECT_EQ(drawn, (std::vector<int32_t>{72, 81, 76, 55, 20}));
}

TEST(WeightedChoice, PicksByWeightAndNeverWhatHasNone) {
  WeightedChoice<std::string> choice(New<SeedRandom>(7));
  choice.Add("often", 3);
  choice.Add("never", 0);
  choice.Add("seldom", 1);
  choice.Add("often", 100);  // is there already
  std::unordered_map<std::string, int> picked;
  for (int i = 0; i < 4000; ++i) ++picked[choice.Choice().first];
  EXPECT_EQ(picked["never"], 0);
  // Weights 3 and 1 give 3/4 of 4000 draws, thus 3000. Had the second Add set the weight to 100,
  // about 3960 would come out.
  EXPECT_NEAR(picked["often"], 3000, 150);
  choice.RemoveChoice();
  EXPECT_EQ(choice.Count(), 2);
  EXPECT_THROW(WeightedChoice<int32_t>().Choice(), std::out_of_range);
}

TEST(WeightedChoice, EvenTheHighestDrawPicksAnItemThatHasWeight) {
  struct Fixed : IRandom {
    float draw = 0;
    void Reset(int32_t) override {}
    int32_t Range(int32_t min, int32_t) override { return min; }
    float Range(float, float) override { return draw; }
    int32_t RandomForSeedIndex() override { return 0; }
  };
  using Item = std::pair<int32_t, int32_t>;
  auto random = New<Fixed>();
  for (auto [last, draw, picked] :
       {std::tuple{2, 0.0f, 1}, {2, 0.59f, 1}, {2, 0.6f, 3}, {2, 1.0f, 3}, {INT32_MAX - 3, 1.0f, 3}}) {
    WeightedChoice<Item> choice(random);
    int32_t number = 0;
    // With last = 2 the weights sum to 5: a draw of 0.59 lands at 2.95, inside the 3 of item 1,
    // and 0.6 reaches 3 and thus item 3. A draw of 1 lands on the sum itself and must still give
    // item 3, not the weightless item 4. The largest last brings the sum to exactly INT32_MAX.
    for (int32_t weight : {0, 3, 0, last, 0}) choice.Add({{number++, 7}, weight});
    random->draw = draw;
    EXPECT_EQ(choice.Choice().first.first, picked) << draw;
    // Adding a pair refuses an item that is there already, whereas Add with a separate weight
    // keeps the first entry silently.
    EXPECT_THROW(choice.Add({{1, 7}, 5}), std::invalid_argument);
  }

  WeightedChoice<Ref<Object>> withoutSource(nullptr);
  withoutSource.Add(random, 1);
  EXPECT_TRUE(withoutSource.Choice().first);
}

TEST(LevelTable, CountsWithinTheLevelAndEndsAtTheSecondLastTotal) {
  LevelTable table(std::vector<int32_t>{100, 300, 600});
  for (auto [exp, level, have, span] :
       {std::tuple{0, 1u, 0u, 100u}, {99, 1u, 99u, 100u}, {150, 2u, 50u, 200u}, {300, 3u, 0u, 0u}}) {
    // For 150 the total below is 100 and the one above 300: level 2, with 50 of a span of 200.
    auto result = table.Calculate(exp);
    EXPECT_EQ(result.Level, level) << exp;
    EXPECT_EQ(result.Exp, have) << exp;
    EXPECT_EQ(result.Span, span) << exp;
  }
  EXPECT_FLOAT_EQ(table.Calculate(150).Rate, 0.25f);
}

TEST(PalabolaSampler, ReachesItsTargetInTime) {
  PalabolaSampler flight({1, 0, 2}, {5, 1, -4}, 9.8f, 0.7f);
  EXPECT_GT(flight.SampleByProgress(0.5f).y, 1);
  // Sample moves on by the time it gets, so seven steps use up the 0.7 of the flight, and a step
  // of 0 just reads the place.
  for (int i = 0; i < 7; ++i) flight.Sample(0.1f);
  EXPECT_LT(Distance(flight.Sample(0), {5, 1, -4}), 1e-3f);
  EXPECT_LT(Distance(PalabolaSampler({0, 0, 0}, {0, 3, 0}, -9.8f, 1).SampleByProgress(1), {0, 3, 0}), 1e-3f);
}

TEST(StringUtility, FillsPlaceholdersOnlyWhereTheirNumberAgrees) {
  const std::string text = "피해 <<x>>%, <<y>>s", pattern = "<<(.*?)>>";
  EXPECT_EQ(StringUtility::FindStrings(text, pattern), (std::vector<std::string>{"x", "y"}));
  // $1 must come out as written, not as a reference to a regex group. One value for two
  // placeholders leaves the text untouched instead of half filled.
  EXPECT_EQ(StringUtility::ReplacePatternStrings(text, {"$1", "2"}, pattern), "피해 $1%, 2s");
  EXPECT_EQ(StringUtility::ReplacePatternStrings(text, {"1"}, pattern), text);
  EXPECT_EQ(StringUtility::RemoveString("x[[a]]y[[b]]z", "[[", "]]", 1), "xy[[b]]z");
  EXPECT_EQ(StringUtility::RemoveString("]]x[[", "[[", "]]", 5), "]]x[[");
  // The limit counts characters, not UTF-8 bytes, and includes the ending: 3 less two dots leaves
  // one. With a limit of 1 the ending has no room and the text stays whole.
  EXPECT_EQ(StringUtility::LimitText("가나다라", 3, ".."), "가..");
  EXPECT_EQ(StringUtility::LimitText("가나다라", 1, ".."), "가나다라");
  EXPECT_EQ(MathUtility::Repeat(-1, 5), 4);
}

namespace {
struct Row : Record {
  int32_t Id = 0;
  std::string Name = "none";
  float Rate = 0;
  FIELDS(Id, Name, Rate)
};
}  // namespace

TEST(CsvSerializer, ReadsRowsByColumnNameAndRefusesValuesThatDontFit) {
  // The row with an empty first cell is dropped, so the Ids 3 and 5 remain. The last row has no
  // Rate and is accepted all the same.
  auto rows = CsvSerializer::Read<Row>("Name,Id,Rate\r\n\"a, b\",3,1.5\n,4,2\nc,5\n");
  ASSERT_EQ(rows.Count(), 2);
  EXPECT_EQ(rows[0]->Name, "a, b");
  EXPECT_EQ(rows[0]->Id, 3);
  EXPECT_FLOAT_EQ(rows[0]->Rate, 1.5f);
  EXPECT_EQ(rows[1]->Id, 5);
  EXPECT_EQ(CsvSerializer::ToCsv(",", rows, {"Rate"}), "Id,Name\n3,a, b\n5,c\n");
  EXPECT_THROW(CsvSerializer::Read<Row>("Id\nx\n"), DataError);
  EXPECT_TRUE(CsvSerializer::Read<Row>("Id,Name").empty());
}

TEST(Encrypter, PutsTheStartVectorWhereItIsAsked) {
  const std::string key(16, 'k'), data(16, 'd');
  Encrypter encrypter(key, New<CryptoOption>());
  const std::string text = encrypter.Encrypt(data, EncryptIvOrigin::End);
  // The 16 bytes of data grow to 32 by a full block of padding, and the 16 of the start vector
  // follow.
  ASSERT_EQ(text.size(), 48u);
  EXPECT_EQ(Decrypter(key, New<CryptoOption>()).Decrypt(text.substr(0, 32), text.substr(32)), data);
  EXPECT_EQ(encrypter.Encrypt(data, text.substr(32)), text.substr(0, 32));
  EXPECT_THROW(Decrypter(key, New<CryptoOption>()).Decrypt(text.substr(0, 31), text.substr(32)), DataError);
  EXPECT_THROW(Encrypter("short", New<CryptoOption>()), DataError);
}

TEST(EncrypterForCrossplatform, GivesEachTextOneNameThatAFileCanHave) {
  const EncrypterForCrossplatform names("0123456789abcdef", "fedcba9876543210");
  // With key and start vector fixed, a text leads to the same name again. A slash, which Base64
  // can contain, would split a path.
  const std::string name = "X63DA8odSw_LTR-13q5z7w==";  // made with the openssl command
  EXPECT_EQ(names.EncryptForFileName("World19Master"), name);
  EXPECT_EQ(names.DecryptForFileName(name), "World19Master");
  EXPECT_THROW(names.DecryptForFileName("no name"), DataError);
  EXPECT_THROW(EncrypterForCrossplatform("short", "fedcba9876543210"), DataError);
  EXPECT_THROW(EncrypterForCrossplatform("0123456789abcdef", ""), DataError);
}

TEST(KeyValueRepository, KeepsTheLastOfEachKey) {
  struct Words : KeyValueRepositoryOnMemory<char, std::string> {
    char ToKey(const std::string& word) const override { return word[0]; }
  };
  auto words = New<Words>();
  words->SetAll({"ant", "bee", "ape"});
  auto before = words->GetList();
  EXPECT_EQ(before.Items(), (std::vector<std::string>{"ape", "bee"}));
  // This list came from the repository itself, so SetAll must not lose its items while it replaces
  // its own.
  words->SetAll(before);
  EXPECT_EQ(words->GetOrDefault('b', ""), "bee");
  words->SetAll(nullptr);
  EXPECT_EQ(words->GetOrDefault('b', "none"), "none");
  EXPECT_EQ(before.Count(), 2);
}
