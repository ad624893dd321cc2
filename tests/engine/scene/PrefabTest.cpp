/*
 * Writes XML into a temporary package folder, loads it as prefabs or scenes, and compares both the
 * nodes that result and the list of reported errors. Elements become nodes, components, records or
 * other prefabs; attributes fill the members named in FIELDS, and "#id" binds a handle to another
 * element. What is wrong inside a file is reported with its line while the rest still loads, so
 * many tests end by comparing the errors. Package folder, type registry and prefab cache are
 * shared by the whole process.
 */
#include "Folder.h"
#include "engine/scene/Prefab.h"

#include "engine/data/Files.h"
#include "engine/scene/SceneFixture.h"

namespace {
// Makes a node of its own, so its element may bear an id and stand among other nodes, whereas
// Window joins the node of the element around it.
struct Label : Component {
  std::string _text;
  Vec2 Size{0};
  // Attributes are written without the leading underscore and in lower case: text fills _text,
  // size fills Size.
  FIELDS(_text, Size)
  bool MakesNode() const override { return true; }
};

struct Window : Component {
  Handle<Label> _title;
  Handle<Node> _lamp;
  // May stay empty without a report, unlike a Handle, which is reported when nothing sets it.
  Maybe<Label> _hint;
  List<Handle<Label>> _rows;
  std::vector<float> _steps;
  FIELDS(_title, _lamp, _hint, _rows, _steps)
};

struct Page : Record {
  Handle<Label> Title;
  List<Handle<Node>> Parts;
  int32_t Number = 0;
  FIELDS(Title, Parts, Number)
};

// Its records are written as child elements named after the member: one <cover>, and a <pages> for
// each entry of the list.
struct Book : Component {
  Ref<Page> _cover;
  List<Ref<Page>> _pages;
  FIELDS(_cover, _pages)
};
}  // namespace

struct PrefabTest : SceneTest {
  // Initialized before the constructor's body changes the folder, so it holds the one to go back
  // to. The order of the next two matters as well, since folder is built from temporary.
  std::string oldFolder = Files::PackageFolder();
  Folder temporary;
  std::string folder = temporary / "folder";

  PrefabTest() {
    TypeRegistry::Shared().Add<Label, Window>();
    Files::SetPackageFolder(folder);
    // The cache goes by name, and several tests write a "Shop" of their own; without this, one
    // would get the prefab of another.
    Prefab::ClearCache();
  }
  ~PrefabTest() override {
    Prefab::ClearCache();
    Files::SetPackageFolder(oldFolder);
  }
  void Write(const std::string& name, const std::string& text) {
    // A failed ASSERT leaves only this helper; the test that called it goes on.
    ASSERT_TRUE(Files::Write(folder + "/Prefab/" + name + ".xml", text));
  }
};

TEST_F(PrefabTest, BuildsNodesFromElementsAndUsesOtherPrefabsInside) {
  // $text stands for the attribute given by the user of the prefab or else for the default, so "a"
  // reads "empty!" and "b" reads "full!". Other attributes replace those of the root: a size of 7
  // becomes (7, 7) instead of (30, 40). The slot marks where nodes written inside the element go.
  Write("parts/ShopEntry", R"(<Label text="$text!" size="30 40"><Defaults text="empty"/><Slot/></Label>)");
  Write("parts/Shelf", R"(<Node><Label id="board"/></Node>)");
  Write("Shop", R"(
    <Node position="1 2 3">
      <Window title="#title" lamp="#lamp" rows="#a #b" steps="1 2.5"/>
      <Label id="title" text="Shop"/>
      <Shelf id="shelf"><Node id="vase"/></Shelf>
      <ShopEntry id="a"/>
      <ShopEntry id="b" text="full" size="7"><Node id="lamp" active="false" tag="Light"/></ShopEntry>
    </Node>)");

  auto shop = Prefab::Load("Prefab/Shop")->CopyTo(Scenes::Active()->Top());
  auto window = shop->Get<Window>();
  EXPECT_EQ(shop->LocalPosition(), Vec3(1, 2, 3));
  EXPECT_EQ(window->_title->_text, "Shop");
  EXPECT_EQ(window->_rows[0]->_text, "empty!");
  EXPECT_EQ(window->_rows[1]->_text, "full!");
  EXPECT_EQ(window->_rows[1]->Size, Vec2(7));
  EXPECT_EQ(window->_lamp, shop->Find("lamp"));
  EXPECT_TRUE(window->_lamp->HasTag("Light"));
  EXPECT_FALSE(window->_lamp->IsSelfActive());
  EXPECT_TRUE(shop->Child("shelf/vase"));  // a prefab without a slot takes them below its root
  EXPECT_EQ(window->_steps, (std::vector<float>{1, 2.5f}));
  EXPECT_EQ(errors, std::vector<std::string>{});
}

TEST_F(PrefabTest, APieceIsBoundAsAWholeOrByThePartsThatItNames) {
  // Parts gives names to what lies inside. "#yes" for a Label takes the part called label, for a
  // Node the root of the piece; "#yes.mark" picks one part by name. Card passes on the mark of the
  // piece within it, so its user needs to know only Card.
  Write(
      "Piece/Face",
      R"(<Node><Parts label="#label" mark="#mark"/><Node><Label id="mark" text="!"/><Label id="label" text="OK"/></Node></Node>)");
  Write("Piece/Yes", "<Face/>");
  Write("Piece/Card", R"(<Node><Parts mark="#yes.mark"/><Yes id="yes"/></Node>)");
  Write("Toy/Card", "<Node/>");  // a name may stand in two folders
  Write("Shop", R"(<Node><Window title="#yes" lamp="#yes" rows="#yes.mark #card.mark"/>
                     <Yes id="yes"/><Use id="card" prefab="Piece/Card"/></Node>)");
  auto shop = Prefab::Load("Prefab/Shop")->Copy();
  auto window = shop->Get<Window>();
  EXPECT_EQ(window->_title->_text, "OK");
  EXPECT_EQ(window->_lamp, shop->Child("yes"));
  EXPECT_EQ(window->_rows[0], shop->Child("yes")->Find("mark")->Get<Label>());
  EXPECT_EQ(window->_rows[1], shop->Child("card")->Find("mark")->Get<Label>());
  EXPECT_EQ(errors, std::vector<std::string>{});

  // Two folders hold a Card, so the bare name is refused with one error, while the full path in
  // <Use> above was clear.
  Write("Vague", "<Card/>");
  EXPECT_FALSE(Prefab::Load("Prefab/Vague"));
  EXPECT_EQ(std::exchange(errors, {}).size(), 1u);
}

TEST_F(PrefabTest, ReportsWhatIsWrongWithItsPlaceAndLoadsTheRest) {
  Write("Broken", R"(<Node>
  <Window title="#nobody" colour="red"/>
  <Lable/>
  <Label id="good" size="a b"/>
  <Node id="lamp"/>
</Node>)");
  auto broken = Prefab::Load("Prefab/Broken");
  ASSERT_TRUE(broken);
  EXPECT_TRUE(broken->Template().Child("good"));
  EXPECT_EQ(errors, (std::vector<std::string>{
                        "Prefab/Broken.xml:2: <Window> has no colour that could be \"red\"",
                        "Prefab/Broken.xml:3: <Lable> is neither a registered class nor a prefab",
                        "Prefab/Broken.xml:4: <Label> has no size that could be \"a b\"",
                        "Prefab/Broken.xml:2: <Window> title: #nobody is no Label of this prefab",
                        "Prefab/Broken.xml:2: <Window> leaves _title unset",
                        "Prefab/Broken.xml:2: <Window> leaves _lamp unset",
                    }));
  errors.clear();
  Write("NoXml", "<Node>\n<Node></Node>");
  EXPECT_FALSE(Prefab::Load("Prefab/NoXml"));
  EXPECT_FALSE(Prefab::Load("Prefab/Missing"));
  EXPECT_EQ(errors.size(), 2u);
}

TEST_F(PrefabTest, ASceneIsWholeWhenItsFirstNodeAwakesAndGoneWhenItsUnloadingEnds) {
  static std::string story;
  struct Presenter : Component {
    // The Label stands after the Presenter in the file, so finding it here shows that the whole
    // scene was in place before the first Awake.
    void Awake() override { story = Scenes::FindFirst<Label>() ? "found " : "alone "; }
    void OnDestroy() override { story += "destroyed"; }
  };
  TypeRegistry::Shared().Add<Presenter>();
  ASSERT_TRUE(Files::Write(folder + "/Scene/Stage.xml", "<Node><Node><Presenter/></Node><Label/></Node>"));
  auto first = Scenes::Active();
  ::Run([&]() -> Task<> {
    // A scene without a file yields an empty result and one error instead of an exception, so the
    // task goes on.
    EXPECT_FALSE(co_await Scenes::LoadAsync("Nowhere"));
    auto stage = co_await Scenes::LoadAsync("Stage");
    EXPECT_EQ(Scenes::All(), (std::vector{first, stage}));
    co_await Scenes::UnloadAsync(stage);
    story += " unloaded";
  }).Forget();
  Frames(3);
  EXPECT_EQ(story, "found destroyed unloaded");
  EXPECT_EQ(errors.size(), 1u);
}

TEST_F(PrefabTest, AClassTakesTheNameOfAPrefabOnlyWhereItIsRegisteredAndUseStillFindsThat) {
  // Used in code but not registered, so <Shelf> still means the prefab. Window is registered by
  // the fixture, so its plain element would mean the class and only <Use> reaches the prefab of
  // that name.
  struct Shelf : Component {};
  Node::Create("any")->Add<Shelf>();
  Write("parts/Shelf", R"(<Node><Node id="board"/></Node>)");
  Write("parts/Window", R"(<Node><Defaults text=""/><Label id="pane" text="$text"/></Node>)");
  Write("Room", R"(<Node><Shelf id="a"/><Use prefab="Window" id="b" text="view"/><Use prefab="Door"/></Node>)");
  Node& room = Prefab::Load("Prefab/Room")->Template();
  EXPECT_TRUE(room.Child("a/board"));
  EXPECT_EQ(room.Child("b/pane")->Get<Label>()->_text, "view");
  EXPECT_EQ(errors, std::vector<std::string>{"Prefab/Room.xml:1: <Use> names no prefab: \"Door\""});
}

TEST_F(PrefabTest, RecordsOfAComponentPointIntoEachCopy) {
  TypeRegistry::Shared().Add<Book>();
  Write("Diary", R"(<Node>
    <Book><cover title="#a"/><pages title="#a" number="1"/><pages title="#b" parts="#a #b" number="2"/>
      <pages number="x"/></Book>
    <Label id="a"/><Label id="b"/></Node>)");
  // Both copies come from one template, and their records must point to their own labels, not to
  // the template's or each other's. The second Load is answered from the cache, which is why each
  // error is listed once.
  for (auto& copy : {Prefab::Load("Prefab/Diary")->Copy(), Prefab::Load("Prefab/Diary")->Copy()}) {
    auto book = copy->Get<Book>();
    EXPECT_EQ(book->_cover->Title, copy->Child("a")->Get<Label>());
    EXPECT_EQ(book->_pages[1]->Title, copy->Child("b")->Get<Label>());
    EXPECT_EQ(book->_pages[1]->Parts[1], copy->Child("b"));
    EXPECT_EQ(book->_pages[1]->Number, 2);
  }
  EXPECT_EQ(errors, (std::vector<std::string>{"Prefab/Diary.xml:3: <pages> has no number that could be \"x\"",
                                              "Prefab/Diary.xml:3: <pages> leaves Title unset"}));
}
