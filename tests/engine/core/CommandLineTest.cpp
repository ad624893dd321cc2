/*
 * Runs CommandLine over a list of argument sets and compares either the values it stored or the
 * message it printed. Each case starts from fresh variables, so the defaults show what was not
 * given.
 */
#include "engine/core/CommandLine.h"

#include <gtest/gtest.h>

TEST(CommandLine, TakesEachOptionInItsFormAndTellsWhatIsWrong) {
  struct Case {
    std::vector<const char*> Given;
    std::string Outcome;  ///< What has been read; else the message.
  };
  // The values are joined as minutes, late, quick, size and word. A bare --quick hands over an
  // empty value, hence the two spaces in its case; without the option the dash stays.
  for (auto& [given, outcome] : std::initializer_list<Case>{
           {{}, "10 0 - 720x1280 "},
           {{"--minutes", "3", "--late", "Shop"}, "3 1 - 720x1280 Shop"},
           {{"--minutes=3", "--quick"}, "3 0  720x1280 "},
           {{"--quick=Kor", "--size", "64x32"}, "10 0 Kor 64x32 "},
           {{"--minutes", "three"}, "--minutes can't be \"three\""},
           {{"--minutes", "3.5"}, "--minutes can't be \"3.5\""},
           {{"--size", "8x8"}, "--size can't be \"8x8\""},
           {{"--minutes"}, "--minutes N lacks its value"},
           {{"--late=yes"}, "--late takes no value"},
           {{"--minute", "3"}, "there is no option --minute"},
           {{"Shop", "Hero"}, "\"Hero\" is no option"},
       }) {
    int minutes = 10;
    bool isLate = false;
    std::string quick = "-", word;
    Int2 size{720, 1280};
    CommandLine line("sample");
    line.Add("--minutes N", "", minutes);
    line.Add("--late", "", isLate);
    line.Add("--size WxH", "", size);
    line.Add("--quick[=Kor]", "", [&](std::string_view value) {
      quick = value;
      return true;
    });
    // Takes one word at most: exchange returns the empty old word for Shop, but Shop for Hero, so
    // Hero is refused.
    line.AddWord([&](std::string_view value) { return std::exchange(word, value).empty(); });

    std::vector<const char*> arguments{"program"};
    arguments.insert(arguments.end(), given.begin(), given.end());
    testing::internal::CaptureStderr();
    const auto end = line.Read(int(arguments.size()), arguments.data());
    const std::string message = testing::internal::GetCapturedStderr();
    // Read returns a value, 2 here, when the arguments are wrong. If a case expected to fail is
    // accepted, the comparison in the other branch catches it.
    if (end) {
      EXPECT_EQ(*end, 2);
      EXPECT_EQ(message, outcome + "; --help tells all options\n");
    } else {
      EXPECT_EQ(std::to_string(minutes) + (isLate ? " 1 " : " 0 ") + quick + " " + std::to_string(size.x) + "x" +
                    std::to_string(size.y) + " " + word,
                outcome);
    }
  }
}
