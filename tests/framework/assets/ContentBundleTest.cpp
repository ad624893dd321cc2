/*
 * Drives the download and loading of content bundles against an HTTP server inside the process. A
 * test fills the Store and publishes it; Update fetches the list of versions, NeedUpdateFiles
 * names what is missing or outdated, Batch downloads that into the local folder, and loaders open
 * bundles from there. Tasks advance on the fixture's frame loop, which Wait steps. After a change
 * of versions, Publish has to come before Update, or the server still serves the old list. Some
 * tests bend process-wide settings such as the package folder or the retry question, which must be
 * put back afterwards.
 */
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <map>

#include "FullDisk.h"
#include "engine/core/Waits.h"
#include "engine/data/Content.h"
#include "engine/data/ContentBundle.h"
#include "engine/data/MessagePack.h"
#include "engine/net/LocalServer.h"
#include "engine/net/Network.h"
#include "engine/render/gpu/Texture.h"
#include "engine/scene/Prefab.h"
#include "engine/scene/Scenes.h"
#include "framework/DeviceFixture.h"
#include "framework/assets/ContentBundleAssetLoader.h"
#include "framework/assets/ContentBundleBatchDownloader.h"
#include "framework/assets/FileDownloader.h"
#include "framework/assets/MultiAssetLoader.h"
#include "framework/assets/MultiFileDownloader.h"
#include "framework/assets/PackageDataAssetLoader.h"
#include "framework/assets/ResourcesAssetLoader.h"
#include "framework/assets/TextAsset.h"
#include "framework/master/MasterListEntry.h"
#include "framework/scene/SceneManager.h"

namespace {
struct CavePresenter : SceneBase {};

/// A file store with bundles that tests change at will.
struct Store {
  std::map<std::string, std::string> files;
  std::vector<std::pair<std::string, int32_t>> versions;  // in the order of the list
  Map<std::string, Ref<ContentBundleData>> info;
  std::atomic<int> running = 0, most = 0;
  std::function<void(const LocalServer::Visit&, const std::string& content)> misbehave;

  // Prepares a bundle for the next Publish. The version is appended, not replaced, so a test that
  // adds a name again clears versions first.
  void Add(const std::string& name, int32_t version, const ContentBundle::Files& content,
           std::vector<std::string> needs = {}) {
    files[name] = ContentBundle::Pack(content);
    versions.emplace_back(name, version);
    auto data = New<ContentBundleData>();
    for (auto& [path, bytes] : content) data->Assets.Add(path);
    data->Dependencies = List(needs);
    info.Set(name, data);
  }

  void Publish(int32_t version) {
    // The information is written first because its size enters the list. The list's own entry is
    // made before the list is packed, so it carries the size of the former list, or 0 at the first
    // call.
    files["assetbundle_info.msgpack"] = MessagePack::Write(info);
    Map<std::string, Ref<ContentBundleEntry>> list;
    auto add = [&](const std::string& name, int32_t itsVersion) {
      auto entry = New<ContentBundleEntry>();
      entry->Version = itsVersion;
      // The lookup creates an empty file for a name that has none, so such a name is served as
      // empty content rather than as a 404.
      entry->Size = int32_t(files[name].size());
      list.Set(name, entry);
    };
    for (auto& [name, itsVersion] : versions) add(name, itsVersion);
    add("assetbundle_info.msgpack", version);
    add("ResourceList.msgpack", version);
    files["ResourceList.msgpack"] = MessagePack::Write(list);
  }

  // Declared last on purpose: the handler reaches the members above through this, so they have to
  // exist before the server and outlive it.
  LocalServer server{[this](auto& visit) {
    most = std::max<int>(most, ++running);
    // From "GET /heroes HTTP/1.1" this skips the five characters up to and including the slash and
    // reads to the next blank, which gives "heroes".
    std::string path = visit.Request.substr(5, visit.Request.find(' ', 5) - 5);
    auto file = files.find(path);
    if (file == files.end()) {
      visit.Answer("404 Not Found", "<html>no</html>");
    } else if (misbehave) {
      misbehave(visit, file->second);
    } else {
      visit.Answer("200 OK", file->second);
    }
    --running;
  }};
};

struct ContentBundleTest : DeviceTest {
  FrameLoop loop;
  Network network{loop, 0.01};
  Store store;
  std::string folder = Config::Instance()->ContentBundlesLocalStorePath();
  // NewManager reads folder and store, so this member has to be declared after both.
  Ref<ContentBundleManager> manager = NewManager();

  ~ContentBundleTest() override {
    // The question is shared by the whole process and may refer to locals of the test that has
    // just ended.
    FileDownloader::SetRetryConfirm(nullptr);
    Prefab::ClearCache();
  }

  // A second manager on the same folder plays a restart of the app: what it knows at first can
  // come from the disk alone.
  Ref<ContentBundleManager> NewManager() {
    auto made = New<ContentBundleManager>(folder);
    made->SetAssetUrl(store.server.Url());
    return made;
  }
  template <class T>
  T Wait(Task<T> task) {
    // Each turn steps the loop by 0.01 s and sleeps 100 microseconds, which leaves the server time
    // to answer. After 20000 turns without a result, value() throws std::bad_optional_access, so a
    // stuck task fails the test instead of hanging it.
    std::optional<T> result;
    ::Run([&]() -> Task<> { result = co_await task; }).Forget();
    for (int i = 0; !result && i < 20000; ++i) loop.Step(0.01), usleep(100);
    return result.value();
  }
  bool Update() { return Wait(manager->UpdateResourceListAsync()); }
  bool Batch() {
    auto downloader = New<ContentBundleBatchDownloader>(manager, 4);
    return Wait(downloader->BatchDownloadAsync(manager->NeedUpdateFiles()));
  }
  // Keeps the manager's order, which the tests compare as well: bundles first, then the
  // information, and the list last.
  std::vector<std::string> Needed() {
    std::vector<std::string> names;
    for (auto& file : manager->NeedUpdateFiles()) names.push_back(file.Name);
    return names;
  }
  using Names = std::vector<std::string>;
};
}  // namespace

TEST_F(ContentBundleTest, FetchesWhatIsMissingAndOnDemandBundlesAtTheirFirstUse) {
  store.Add("heroes", 1, {{"text/Hero01.txt", "hero"}}, {"shared"});
  store.Add("pets-OnDemand", 1, {{"text/OnDemand/Pet/Cat.txt", "cat"}});
  store.Add("shared", 1, {{"Prefab/Common.xml", "<Node><Node id='in'/></Node>"}});
  store.Publish(7);
  EXPECT_FALSE(Wait(manager->DownloadAsync("heroes"))) << "nothing is known yet";
  ASSERT_TRUE(Update());
  // pets-OnDemand is published too, but its name keeps it out of the batch until somebody asks for
  // its content.
  EXPECT_EQ(Needed(), (Names{"heroes", "shared", "assetbundle_info.msgpack", "ResourceList.msgpack"}));
  ASSERT_TRUE(Batch());
  EXPECT_EQ(manager->GetVersion(), 7);
  EXPECT_FALSE(Files::Exists(folder + "pets-OnDemand"));

  // After a restart all is known, and the lists are fetched again.
  manager = NewManager();
  EXPECT_EQ(manager->GetVersion(), 7);
  auto cache = New<ContentBundleCache>();
  auto loader = New<MultiAssetLoader>(
      std::vector<Ref<IAssetLoader>>{New<ResourcesAssetLoader>(), New<ContentBundleAssetLoader>(manager, cache)});
  EXPECT_EQ(Wait(loader->LoadTextAsync("Pet/Cat")), std::nullopt) << "not yet: nobody has asked the server";
  ASSERT_TRUE(Update());
  EXPECT_EQ(Needed(), Names());

  // The name leaves out the folder OnDemand of text/OnDemand/Pet/Cat.txt. The bundle isn't on the
  // disk yet, so this load has to fetch it first.
  EXPECT_EQ(Wait(loader->LoadTextAsync("Pet/Cat")), "cat");
  EXPECT_EQ(Wait(loader->LoadTextAsync("Hero01")), "hero");
  EXPECT_TRUE(cache->Datas().Contains("shared")) << "what a bundle needs is opened with it";
  EXPECT_TRUE(Wait(loader->LoadAsync<Prefab>("Common"))->Template().Find("in"));
  // Asked for a ContentBundle, the loader gives the bundle that holds the asset of this name, not
  // the asset.
  EXPECT_TRUE(Wait(loader->LoadAsync<ContentBundle>("Hero01"))->GetFiles().Contains("text/Hero01.txt"));
  EXPECT_FALSE(Wait(loader->LoadAsync<Prefab>("Hero01"))) << "a text is no prefab";
  EXPECT_FALSE(Wait(loader->LoadTextAsync("Dragon")));
  cache->ClearAll();
  // Prefabs from a bundle go when the cache lets go of it.
  EXPECT_FALSE(Prefab::Exists("Prefab/Common"));
}

TEST_F(ContentBundleTest, AStageComesFromItsBundleAtItsFirstVisit) {
  const std::string package = Files::PackageFolder();
  Files::SetPackageFolder(temporary / "package");  // the game's own BattleSceneCore would come first
  Prefab::ClearCache();
  Scenes scenes(loop);
  TypeRegistry::Shared().Add<CavePresenter>();
  // CaveDeep begins like the wanted Cave and stands before it, so a search that compares just the
  // beginning would take the wrong scene. CaveMap sets the same trap in the bundle menus.
  store.Add("ondemand-cave", 1,
            {{"Scene/Under/CaveDeep.xml", "<Node><Node id='deep'/></Node>"},
             {"Scene/Under/Cave.xml", "<Node><Node id='stage'/></Node>"}},
            {"core"});
  store.Add("menus", 1,
            {{"Scene/CaveMap.xml", "<Node/>"}, {"Scene/Cave.xml", "<Node><Node><CavePresenter/></Node></Node>"}});
  store.Add("core", 1, {{"Prefab/BattleSceneCore.xml", "<Node><CavePresenter/></Node>"}});
  store.Publish(1);
  ASSERT_TRUE(Update() && Batch());

  SceneManager::SetAssetLoader(New<ContentBundleAssetLoader>(manager, New<ContentBundleCache>()));
  // The stage holds no presenter. It comes with BattleSceneCore from the bundle core, which the
  // stage depends on, and is hung into the node named stage.
  EXPECT_TRUE(Wait(::Run([]() -> Task<bool> {
    co_await SceneManager::LoadSceneByContentBundleAsync<CavePresenter>("Scene/Under/Cave");
    co_return SceneManager::CurrentScene()->GetNode().Parent()->Name() == "stage";
  })));
  // Here no name is given: the scene follows from the type, so CavePresenter leads to Cave.
  EXPECT_EQ(Wait(::Run([]() -> Task<std::string> {
              co_await SceneManager::LoadSceneAsync<CavePresenter>();
              co_return Scenes::Active()->Name();
            })),
            "Cave")
      << "what the app doesn't bring is found by its plain name too";
  // These settings are static and would reach into the next test, while scenes ends with this one.
  SceneManager::Reset();
  SceneManager::SetAssetLoader(nullptr);
  Files::SetPackageFolder(package);
}

TEST_F(ContentBundleTest, FollowsTheVersionsOfTheServer) {
  for (auto name : {"old", "same", "gone"}) store.Add(name, 3, {{std::string("text/") + name, "first"}});
  store.Publish(1);
  ASSERT_TRUE(Update() && Batch());

  // For same the server's number falls from 3 to 2, and a lower number doesn't make a file
  // outdated. gone is no longer listed and is deleted by Update itself, before a batch runs.
  store.versions = {{"old", 4}, {"same", 2}};
  store.Publish(2);
  ASSERT_TRUE(Update());
  EXPECT_EQ(Needed(), (Names{"old", "assetbundle_info.msgpack", "ResourceList.msgpack"}));
  EXPECT_FALSE(Files::Exists(folder + "gone"));
  EXPECT_TRUE(Files::Exists(folder + "old")) << "serves until the new one is here";

  // Killed before the batch: the next start still knows what is here.
  manager = NewManager();
  ASSERT_TRUE(Update());
  EXPECT_EQ(Needed().size(), 3);

  // An outdated file that nobody has renewed goes when the server drops it.
  store.versions = {{"same", 2}};
  store.Publish(3);
  // The first call finds work and brings the folder to version 3. The second finds nothing new and
  // says so with false.
  EXPECT_TRUE(Wait(manager->TestDownloadAsync()));
  EXPECT_FALSE(Files::Exists(folder + "old"));
  EXPECT_EQ(manager->GetVersion(), 3);
  EXPECT_FALSE(Wait(manager->TestDownloadAsync()));
}

TEST_F(ContentBundleTest, FailuresLeaveTheLastGoodFilesAndAreTold) {
  store.Add("art", 1, {{"text/a.txt", "good"}});
  store.Publish(1);
  ASSERT_TRUE(Update() && Batch());
  const auto good = Files::Read(folder + "art");

  const std::string list = store.files["ResourceList.msgpack"];
  // These answers arrive with status 200, so the content alone can show that they are no usable
  // list.
  for (auto nonsense : {"<html>Log in!</html>", "", "\x80", "\xC0", "\x81\xA1x"}) {
    store.files["ResourceList.msgpack"] = nonsense;
    EXPECT_FALSE(Update()) << nonsense;
  }
  EXPECT_TRUE(Wait(manager->DownloadAsync("art"))) << "the old list stays";

  // The second name would climb out of the folder. It has to be passed over without making the
  // whole update fail.
  store.versions = {{"art", 2}, {"../../../secret", 1}};
  store.files["art"] = ContentBundle::Pack({{"text/a.txt", "better"}});
  store.Publish(2);
  ASSERT_TRUE(Update());
  EXPECT_EQ(Needed(), (Names{"art", "assetbundle_info.msgpack", "ResourceList.msgpack"})) << "no way out of the folder";

  // A device that takes nothing: the folder can't be made.
  auto full = New<ContentBundleManager>(folder + "art/");
  full->SetAssetUrl(store.server.Url());
  ASSERT_TRUE(Wait(full->UpdateResourceListAsync()));
  EXPECT_FALSE(Wait(full->DownloadAsync("art")));

  // This bundle doesn't have the Size that the list tells, and it is accepted in the end: the size
  // in the list doesn't decide whether a file is good.
  const auto better = ContentBundle::Pack({{"text/a.txt", "even better than the list knows"}});
  // The download itself succeeds with status 200, but what arrives is no bundle and must not
  // replace the good file.
  store.files["art"] = "<html>Log in!</html>";
  EXPECT_FALSE(Batch());
  EXPECT_EQ(Files::Read(folder + "art"), good);
  EXPECT_EQ(manager->GetVersion(), 0) << "not complete yet";

  // A question that throws counts as a no: the batch returns false, and IsDownloading has to fall
  // back to false as well.
  FileDownloader::SetRetryConfirm([](RequestException) -> Task<bool> { throw Cancelled(); });
  EXPECT_FALSE(Batch()) << "ends also where the player can't be asked";
  EXPECT_FALSE(manager->IsDownloading().Get());

  // The player is asked, the second attempt succeeds.
  std::vector<uint32_t> asked;
  // With the file gone the server answers 404. The question puts the file back and says yes, and
  // the same download tries again, so a single code is noted.
  store.files.erase("art");
  FileDownloader::SetRetryConfirm(Kept([&](RequestException error) -> Task<bool> {
    asked.push_back(error.Code);
    store.files["art"] = better;
    co_return true;
  }));
  ASSERT_TRUE(Update() && Batch());
  EXPECT_EQ(asked, std::vector<uint32_t>{404});
  EXPECT_EQ(Files::Read(folder + "art"), better);
  EXPECT_EQ(manager->GetVersion(), 2);
}

TEST_F(ContentBundleTest, ADownloadThatBreaksOffOrFindsNoRoomLeavesNothingBehind) {
  store.Add("art", 1, {{"text/a.txt", "good"}});
  store.Publish(1);
  ASSERT_TRUE(Update() && Batch());
  const auto good = Files::Read(folder + "art"), list = Files::Read(folder + "ResourceList.msgpack");
  store.versions.clear();
  store.Add("art", 2, {{"text/a.txt", std::string(500'000, 'x')}});
  store.Publish(2);
  ASSERT_TRUE(Update());

  std::string reason;
  FileDownloader::SetRetryConfirm(Kept([&](RequestException error) -> Task<bool> {
    reason = error.what();
    co_return false;
  }));
  // What must hold after a failed download: a reason was given, the bundle and the stored list
  // keep their old bytes, and no partial file lies in the folder. exchange empties the reason, so
  // a later call can't pass on the text of an earlier one.
  auto expectFailure = [&](const std::string& what) {
    SCOPED_TRACE(what);
    EXPECT_FALSE(Wait(manager->DownloadAsync("art")));
    EXPECT_NE(std::exchange(reason, ""), "");
    EXPECT_EQ(Files::Read(folder + "art"), good);
    EXPECT_EQ(Files::Read(folder + "ResourceList.msgpack"), list);
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 3) << "bundle, information and list";
  };
  // With a length told, the missing bytes are plain. Without one, closing the connection is a
  // regular end of an HTTP answer, so the loss has to be noticed in another way.
  for (bool tellsLength : {true, false}) {
    // Captures by value, because the function is still kept when this turn of the loop, and
    // tellsLength with it, is over.
    store.misbehave = [=](auto& visit, auto& content) {
      const std::string length = "Content-Length: " + std::to_string(content.size()) + "\r\n";
      visit.Send("HTTP/1.1 200 OK\r\n" + (tellsLength ? length : "") + "\r\n" + content.substr(0, 300'000));
    };
    expectFailure(tellsLength ? "broken off" : "broken off, and no length told");
  }
  store.misbehave = nullptr;
  {
    // Leaves room for 100000 bytes, less than the text of 500000. The block ends the shortage
    // before the batch below, which then has to succeed.
    FullDisk full(100'000);
    expectFailure("full disk");
  }
  EXPECT_TRUE(Batch());
  EXPECT_EQ(Files::Read(folder + "art"), store.files["art"]);
}

TEST_F(ContentBundleTest, ATableWhoseDigestDiffersDoesNotReplaceTheOldOne) {
  Map<std::string, Ref<MasterListEntry>> entries;
  std::vector<std::string> urls;
  for (std::string name : {"right", "altered"}) {
    ASSERT_TRUE(Files::Write(folder + name, "old"));
    entries.Set(name, New<MasterListEntry>());
    entries[name]->Md5 = "900150983cd24fb0d6963f7d28e17f72";  // of "abc"
    urls.push_back(store.server.Url() + name);
  }
  store.files = {{"right", "abc"}, {"altered", "abd"}};
  auto downloader = New<MultiFileDownloader>(0);
  // Asked while the old file is still in place, so a refusal costs nothing but the new copy. It
  // fails the whole call, yet the other file is still replaced.
  downloader->Accept = [&](auto& name, auto& path) { return entries[name]->Matches(path); };
  std::vector<float> parts;
  downloader->OnProgress().Subscribe(downloader.get(), [&](float part) { parts.push_back(part); });

  EXPECT_FALSE(Wait(downloader->DownloadAsync(urls, folder)));
  EXPECT_EQ(Files::Read(folder + "right"), "abc");
  EXPECT_EQ(Files::Read(folder + "altered"), "old");
  // Two files make steps of one half. The refused file counts as done too, otherwise the progress
  // would stop at 0.5.
  EXPECT_EQ(parts, (std::vector{0.5f, 1.0f}));
}

TEST_F(ContentBundleTest, OddEntriesOfTheInformationDoNoHarm) {
  store.Add("art", 1, {{"text/a.txt", "a"}});
  store.Publish(1);
  // A proper bundle at the very place the odd dependency points to: if the path were followed, the
  // bundle would open and text/b.txt would exist.
  ASSERT_TRUE(Files::Write(folder + "../outside", ContentBundle::Pack({{"text/b.txt", "b"}})));
  // Nil, an empty entry, and one with a nil among its assets, a dependency outside the folder and a third element.
  store.files["assetbundle_info.msgpack"] =
      "\x83\xa1x\xc0\xa1y\x90\xa3"
      "art\x93\x92\xc0\xaatext/a.txt\x91\xaa../outside\x07";
  ASSERT_TRUE(Update() && Batch());
  auto loader = New<ContentBundleAssetLoader>(manager, New<ContentBundleCache>());
  EXPECT_EQ(Wait(loader->LoadTextAsync("a")), "a");
  EXPECT_FALSE(Content::Exists("text/b.txt"));
}

TEST_F(ContentBundleTest, BundlesMayComeWithTheApp) {
  const std::string package = Files::PackageFolder();
  Files::SetPackageFolder(temporary / "package");
  auto config = Config::Instance();
  config->ContentBundlesPathType = ContentBundlePath::PackageData;
  manager->SetAssetUrl(config->ContentBundlesPackageDataPathForUrl());
  // The package folder is a fresh one without bundles, so there is no list to read yet.
  EXPECT_FALSE(Update());

  store.Add("art", 1, {{"text/a.txt", "a"}});
  store.Publish(1);
  for (auto& [name, bytes] : store.files) EXPECT_TRUE(Files::Write(config->ContentBundlesFullPath() + name, bytes));
  EXPECT_TRUE(Update());
  EXPECT_EQ(Needed(), (Names{"art", "assetbundle_info.msgpack"}));
  EXPECT_TRUE(Batch());
  EXPECT_EQ(Wait(New<ContentBundleAssetLoader>(manager, New<ContentBundleCache>())->LoadTextAsync("a")), "a");
  // This loader reads by path within the package and gives the bundle's raw bytes, without opening
  // it.
  EXPECT_EQ(Wait(New<PackageDataAssetLoader>()->LoadTextAsync("Assets/AssetBundles/Android/art")), store.files["art"]);
  Files::SetPackageFolder(package);
}

TEST_F(ContentBundleTest, FilesAreReadByTheirAddress) {
  store.files = {{"news.txt", "news"}};
  auto loader = New<FileAssetLoader>(store.server.Url());
  EXPECT_EQ(Wait(loader->LoadTextAsync("news.txt")), "news");
  EXPECT_FALSE(Wait(loader->LoadTextAsync("missing.txt")));
  // The bytes arrive but make no picture, so the result is empty, as with a missing file.
  EXPECT_FALSE(Wait(loader->LoadAsync<Texture>("news.txt")));
}

TEST_F(ContentBundleTest, ACacheLoadsEachNameOnceAndForgetsFailures) {
  struct Numbers : Cache<int32_t> {
    int32_t loads = 0;
    std::vector<int32_t> cleared;
    Task<int32_t> LoadAsync(std::string) override {
      // The wait for a frame lets the three requests overlap. The first load fails for the one who
      // began it; the two that waited then share one new load, so both get 2.
      co_await NextFrame();
      if (++loads == 1) throw std::runtime_error("the first load fails");
      co_return loads;
    }
    void OnClear(int32_t& item) override { cleared.push_back(item); }
  };
  auto cache = New<Numbers>();
  auto failing = cache->GetOrLoadAsync("a"), second = cache->GetOrLoadAsync("a"), third = cache->GetOrLoadAsync("a");
  EXPECT_EQ(Wait(second), 2);
  EXPECT_EQ(Wait(third), 2);
  EXPECT_TRUE(failing.HasFailed());
  cache->ClearAll();
  // The failure left no entry, so one item is cleared. After that the name has to be loaded
  // afresh, which is load 3.
  EXPECT_EQ(cache->cleared, std::vector{2});
  EXPECT_EQ(Wait(cache->GetOrLoadAsync("a")), 3);
}

TEST_F(ContentBundleTest, ABatchKeepsWithinItsLimitAndTellsHowFarItIs) {
  for (int i = 0; i < 10; ++i) store.Add("b" + std::to_string(i), 1, {{"t", std::string(20000, 'x')}});
  store.Publish(1);
  ASSERT_TRUE(Update());
  auto downloader = New<ContentBundleBatchDownloader>(manager, 3);
  std::vector<int32_t> counts;
  float size = 0, total = 0;
  downloader->OnCompleteCount().Subscribe(manager.get(), [&](int32_t count, int32_t) { counts.push_back(count); });
  downloader->OnCompleteSize().Subscribe(manager.get(), [&](float done, float all) {
    EXPECT_LE(done, all);
    size = done, total = all;
  });
  EXPECT_TRUE(Wait(downloader->BatchDownloadAsync(manager->NeedUpdateFiles())));
  // Ten bundles, the information and the list make 12. The bundles' texts alone come to 10 * 20000
  // = 200000 bytes, so the size must lie above that.
  EXPECT_EQ(counts.back(), 12);
  EXPECT_TRUE(std::ranges::is_sorted(counts));
  EXPECT_GT(size, 200000);
  EXPECT_LE(size, total);
  // The store counts the answers that overlap, so the limit is checked from the server's side.
  EXPECT_LE(store.most, 3);
}

TEST_F(ContentBundleTest, TwoWhoWantOneBundleShareItsDownload) {
  store.Add("pets-ondemand", 1, {{"t", "x"}});
  store.Publish(1);
  ASSERT_TRUE(Update());
  const size_t before = store.server.Requests().size();
  auto first = manager->DownloadAsync("pets-ondemand"), second = manager->DownloadAsync("pets-ondemand");
  // Both calls are made before the loop takes a step. The second meets a download on its way and
  // has to join it, which leaves one request instead of two.
  EXPECT_TRUE(manager->IsDownloading().Get());
  EXPECT_TRUE(Wait(first) && Wait(second));
  EXPECT_EQ(store.server.Requests().size(), before + 1);
  EXPECT_FALSE(manager->IsDownloading().Get());
}

TEST_F(ContentBundleTest, BuiltInAssetsAreFoundWithAndWithoutTheirEnding) {
  const std::string package = Files::PackageFolder();
  Files::SetPackageFolder(temporary / "package");
  ASSERT_TRUE(Files::Write(temporary / "package/Effect/Hit.txt", "hit"));
  auto loader = New<ResourcesAssetLoader>();
  // The ending is dropped from a folder's name too, so Effect.txt/Hit.txt leads to Effect/Hit.txt.
  // A bare folder is no asset.
  for (auto path : {"Effect/Hit", "Effect/Hit.txt", "Effect.txt/Hit.txt"}) {
    EXPECT_EQ(Wait(loader->LoadTextAsync(path)), "hit") << path;
  }
  EXPECT_FALSE(Wait(loader->LoadTextAsync("Effect")));
  Files::SetPackageFolder(package);
}
