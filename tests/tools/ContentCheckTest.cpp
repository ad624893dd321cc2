/*
 * Lays out a small content folder on disk, runs the checks of content over it and compares the
 * faults they give back. The fixture registers the types, points the package folder at a temporary
 * folder and fills that with faultless files; a test then adds its own files beneath it. Writing,
 * checking and deleting all go by the package folder set at that moment, which is state shared by
 * the whole process and therefore put back at the end.
 */
#include "tools/check/ContentCheck.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Folder.h"
#include "engine/animation/Animations.h"
#include "engine/core/ContentName.h"
#include "engine/data/Files.h"
#include "engine/runtime/Engine.h"
#include "engine/trees/BehaviourTree.h"
#include "tools/check/UnusedClasses.h"
#include "tools/content/Gaps.h"
#include "tools/content/Problems.h"

namespace {
// The underscore is dropped in content: _sound is set there by the attribute sound, _triggers by
// triggers.
struct CheckedBell : Component {
  SoundName _sound;
  List<TriggerName> _triggers;
  FIELDS(_sound, _triggers)
};
// One field is set by the content of a test and the other by none, so a single class shows both
// outcomes.
struct CheckedDrum : Component {
  int32_t _sticks = 2, Skin = 0;
  FIELDS(_sticks, Skin)
};
// Registered, but no file written here names it as an element, which makes it the class to be told
// as unused.
struct CheckedGong : Component {};
}  // namespace

/// A small content folder without a fault, to which each case adds one file.
struct ContentCheckTest : testing::Test {
  Engine engine{{.Headless = true}};
  // Read while the members are initialised, before the constructor's body moves the package
  // folder.
  std::string before = Files::PackageFolder();
  Folder folder;

  ContentCheckTest() {
    RenderWorld::RegisterTypes();
    Animations::RegisterTypes();
    BehaviourTree::RegisterTypes();
    Interface::RegisterTypes();
    TypeRegistry::Shared().Add<CheckedBell, CheckedDrum, CheckedGong>();
    // Has to come before the first Write, which builds its path from the package folder; otherwise
    // the files would land in the folder that was set before.
    Files::SetPackageFolder(folder / "content");
    Write("Styles.xml", R"(<Styles><Note fontSize="30"/></Styles>)");
    WriteSound("Sound/Se/se_ring.ogg", 48000);
    Write("Animator/Bell.xml", R"(<AnimatorController><Trigger name="Swing"/></AnimatorController>)");
    Write("Prefab/Piece/Tag.xml",
          R"(<Image color="Gold"><Defaults key=""/><Parts label="#label"/><Text id="label" key="$key"/></Image>)");
    // Uses the sound, trigger, style and piece written above, so it holds good counterparts to
    // many of the slips below.
    Write("Prefab/Popup/Good.xml",
          R"(<Box layer="Enemy" tag="Pet"><CheckedBell sound="se_ring" triggers="Swing | Swing"/>
      <Image icon="broadsword"/><Text key="LEVEL_UP" font="Kor" style="Note"/><Text text="Lv 3 ×"/><Tag key="LEVEL_UP"/></Box>)");
  }
  ~ContentCheckTest() override { Files::SetPackageFolder(before); }

  // Returns void because ASSERT_TRUE needs that; a failure leaves only this function, not its
  // caller.
  static void Write(const std::string& path, std::string_view text) {
    ASSERT_TRUE(Files::Write(Files::PackageFolder() + "/" + path, text));
  }
  /// Only the beginning, up to the rate.
  static void WriteSound(const std::string& path, uint32_t rate) {
    // The rate fills bytes 40 to 43, in the byte order of the machine, after 40 bytes of filler.
    Write(path, std::string(40, '.') + std::string(reinterpret_cast<const char*>(&rate), sizeof(rate)));
  }
  // Checks anew at each call, so it sees the folder as it is then. LEVEL_UP is the one key handed
  // in, which is why LEVELUP is told.
  static std::vector<std::string> Faults() { return ContentCheck({"LEVEL_UP"}).Faults(); }
};

TEST_F(ContentCheckTest, EachSlipIsToldWithFileAndLine) {
  // Ends the test if the fixture has a fault of its own, since that could be mistaken for the one
  // a case looks for.
  ASSERT_THAT(Faults(), testing::IsEmpty());
  struct Case {
    std::string element, told, file = "Prefab/Popup/Bad.xml", root = "Box";
  };
  for (auto& [element, told, file, root] : std::vector<Case>{
           {R"(<Image icon="broadswrod"/>)", "broadswrod"},
           {R"(<Node layer="Enemi"/>)", "Enemi"},
           {R"(<Node tag="Pets"/>)", "Pets"},
           {R"(<Text font="Kr"/>)", "Kr"},
           {R"(<Text key="LEVELUP"/>)", "LEVELUP"},
           {R"(<Tag key="LEVELUP"/>)", "LEVELUP"},
           {R"(<Text style="Notes"/>)", "Notes"},
           {R"(<Text color="Golden"/>)", "Golden"},
           {R"(<CheckedBell sound="ring"/>)", "ring"},
           {R"(<CheckedBell triggers="Swing | Swign"/>)", "Swign"},
           {R"(<TreeRunner path="BehaviourTree/Wolf"/>)", "Wolf"},
           {R"(<Text text="$txet"/>)", "$txet"},
           {R"(<Defaults idle=""/>)", "no $idle"},
           {R"(<Node id="a"/><Node id="a"/>)", "a second time"},
           {R"(<Bad/>)", "neither a registered class"},
           {R"(<Use prefab="Bad"/>)", "uses itself"},
           {R"(<Parts label="#nobody"/>)", "#nobody"},
           {R"(<Tag id="t"/><Toggle on="#t/label"/>)", "reaches into a piece"},
           {R"(<Image color="#FF0000"/>)", "colour value"},
           {R"(<Text fontSize="31"/>)", "font size"},
           {R"(<Text text="Buy"/>)", "name their key"},
           {R"(<Node tag="Pets"/>)", "Pets", "Scene/Bad.xml", "Node"},
           {R"(<Wait Secnds="1"/>)", "Secnds", "BehaviourTree/Bad.xml", "Tree"},
           {R"(<Clip name="A"><Event call="Se" text="se_rign"/></Clip>)", "se_rign", "Animation/Bad.xml", "Clips"},
           {R"(<Layer><State name="A"><Go to="A" if="Swign"/></State></Layer>)", "Swign", "Animator/Bad.xml",
            "AnimatorController"},
           {R"(<Icon name="broadswrod"/>)", "broadswrod", "SpriteTable/Bad.xml", "Atlas"}}) {
    Write(file, "<" + root + ">\n" + element + "</" + root + ">");
    // The same fault must have both the place and the word; further faults from one slip are
    // allowed.
    EXPECT_THAT(Faults(), testing::Contains(AllOf(testing::StartsWith(file + ":2: "), testing::HasSubstr(told))))
        << element;
    // Cases differ in their folders, so a file left behind would go on being told in the later
    // ones.
    Files::Delete(Files::PackageFolder() + "/" + file);
  }
}

TEST_F(ContentCheckTest, ASoundOfAnotherRateThanTheMixersIsTold) {
  WriteSound("Sound/Bgm/bgm_slow.ogg", 44100);
  // Exactly one fault is allowed, so the fixture's sound at 48000 must pass. No line number
  // follows the path here.
  EXPECT_THAT(Faults(), testing::ElementsAre(testing::HasSubstr("Sound/Bgm/bgm_slow.ogg: has a rate of 44100 Hz")));
}

TEST_F(ContentCheckTest, ClassesAndFieldsThatNoContentUsesAreTold) {
  // Whistle stands in the code but is never registered, and it must not be told. CheckedBell is
  // used by Good.xml of the fixture.
  Write("Code/Drums.cpp", "struct CheckedBell {}; struct CheckedDrum {}; struct CheckedGong {}; struct Whistle {};");
  Write("Prefab/Piece/Drum.xml", "<CheckedDrum sticks='1'/>");
  auto faults = [](const std::string& list) {
    Problems problems;
    // The heading is put in front here, so callers pass only rows, and an empty list means no
    // excused gaps.
    Gaps gaps(Csv::Parse("What,Names,Why\n" + list, "Gaps.csv"), problems);
    return UnusedClasses(Files::PackageFolder() + "/Code", Files::PackageFolder(), gaps).Faults();
  };
  EXPECT_THAT(faults(""), testing::ElementsAre(testing::HasSubstr("the field CheckedDrum.Skin"),
                                               testing::HasSubstr("the class CheckedGong")));
  // A class and a field are each excused by a row; the field goes by its bare name, without its
  // class.
  EXPECT_THAT(faults("Class,CheckedGong,not yet\nField,Skin,not yet\n"), testing::IsEmpty());
}
