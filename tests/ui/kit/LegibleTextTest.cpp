/*
 * Writes a label in the colour of each grade and checks, from the text that it draws, that the
 * contrast with Palette::Sand is high enough.
 */
#include "ui/kit/LegibleText.h"

#include <gmock/gmock.h>

#include "TestGame.h"
#include "engine/core/Contrast.h"
#include "engine/scene/Node.h"

TEST(LegibleText, DrawsEveryGradesColorSoThatItCanBeReadOnItsRow) {
  TestGame game({.Start = Starts::Windows});
  auto node = Node::Create("row");
  auto label = node->Add<LegibleText>();
  auto drawnFor = [&](const std::string& color) {
    label->SetText("<color=" + color + ">Sword</color> <b> 1500");
    const std::string& drawn = label->DrawnText();
    EXPECT_THAT(drawn, testing::EndsWith(">Sword</color> <b> 1,500"));
    // Skips the 7 characters of "<color=" and reads up to the first ">", which is the colour after
    // the label's adjustment.
    return Color::Parse(drawn.substr(7, drawn.find('>') - 7)).value();
  };
  for (Color grade : Palette::Grades) {
    EXPECT_GE(Contrast(drawnFor(grade.ToText()), Palette::Sand), LeastContrast) << grade.ToText();
  }
  EXPECT_EQ(drawnFor("#ffffffff"), Palette::Plum);
  EXPECT_EQ(drawnFor("Violet"), Palette::Violet);  // dark enough as it is
}
