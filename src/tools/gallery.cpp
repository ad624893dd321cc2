/*
 * Turns the command line into wishes, the wishes into a list of sittings, and the finished
 * sittings into a report and a page. A sitting is one show in one language on one screen shape;
 * RunSittings works through them, and their faults are then gathered by show. The exhibits keep
 * spans into the vector of sittings, so it must neither grow nor be reordered once they are made.
 * The exit code is 0 only if something was shown, nothing had a fault and the page was written.
 */
#include <cstdio>
#include <thread>

#include "engine/core/CommandLine.h"
#include "engine/data/Files.h"
#include "master/define/E_Language.h"
#include "tools/driver/ScreenClasses.h"
#include "tools/gallery/GalleryPage.h"

namespace {
constexpr const char* about = R"(gallery [OPTIONS] [WORD]

Opens every window, panel and scene, or those whose name contains WORD, in four languages and on three screens, and
tells what is wrong with them. The pictures, and index.html that shows them, go to build/gallery.)";

const std::string folder = "build/gallery";
constexpr E_Language languages[] = {E_Language::Eng, E_Language::Kor, E_Language::Jpn, E_Language::Chn};

struct Wishes {
  std::string Word;
  std::vector<E_Language> Languages{std::begin(languages), std::end(languages)};
  std::vector<ScreenShape> Shapes{{"9x16", {540, 960}}, {"9x21", {540, 1260}}, {"3x4", {720, 960}}};
  bool WithPictures = true;
};

std::vector<Sitting> Plan(const Gallery& gallery, const Wishes& wishes) {
  std::vector<Sitting> sittings;
  std::set<std::string> names;
  for (const Show& show : gallery.Shows()) {
    // Names are also file names, so two alike would overwrite each other's pictures. This is
    // tested before the filter and therefore fails even when WORD leaves them out.
    if (!names.insert(show.Name).second) throw std::runtime_error("two shows are called " + show.Name);
    if (!show.Name.contains(wishes.Word)) continue;
    // Only the shows about to run lose their old results; those of other shows stay in the folder.
    // An empty word is contained in every name and selects all.
    Files::Delete(folder + "/" + show.Name);
    Files::Delete(folder + "/" + show.Name + ".png");
    // The order matters later: a show's sittings stay adjacent, and the first has the first shape
    // and language, by which its sheet is put together. By default a show gets 3 x 4 = 12.
    for (auto& shape : wishes.Shapes) {
      for (auto language : wishes.Languages) {
        sittings.push_back({&show, language, shape});
      }
    }
  }
  return sittings;
}

bool ShowAll(const Wishes& wishes) {
  Gallery gallery = Gallery::OfAllFeatures();
  std::vector<Sitting> sittings = Plan(gallery, wishes);
  // hardware_concurrency may return 0 where the number is unknown, hence the lower bound of 1.
  RunSittings(sittings, folder, wishes.WithPictures, int(std::max(1u, std::thread::hardware_concurrency())));

  std::vector<Exhibit> exhibits;
  for (auto first = sittings.begin(); first != sittings.end();) {
    // Finds where the next show begins. With 12 sittings each, the spans are 0 to 12, 12 to 24 and
    // so on.
    auto end = std::find_if(first, sittings.end(), [&](auto& sitting) { return sitting.Shown != first->Shown; });
    exhibits.push_back(Exhibit::Of({std::exchange(first, end), end}));
  }
  // Counted before the classes without a show join the list, as those were never shown.
  const size_t shown = exhibits.size();
  // With a filter, nearly every class would seem to have no show, so this is checked in full runs
  // only.
  for (auto& name : wishes.Word.empty() ? ScreenClasses() : std::vector<std::string>()) {
    if (std::ranges::none_of(sittings, [&](auto& sitting) { return sitting.Classes.contains(name); })) {
      exhibits.push_back({name, {}, {"no show opens it: add one in src/tools/gallery/shows"}});
    }
  }

  size_t faulty = 0;
  for (const Exhibit& exhibit : exhibits) {
    for (auto& fault : exhibit.Faults) std::printf("%s: %s\n", exhibit.Name.c_str(), fault.c_str());
    faulty += !exhibit.Faults.empty();
  }
  if (shown == 0) std::printf("No show has such a name. A feature adds its own in src/tools/gallery/shows.\n");
  bool isWritten = WriteGalleryPage(exhibits, folder);
  std::printf("%s/index.html\n%zu shown, %zu with faults\n", folder.c_str(), shown, faulty);
  return isWritten && shown > 0 && faulty == 0;
}
}  // namespace

int main(int count, char** arguments) {
  Wishes wishes;
  std::optional<Int2> screen;
  bool skipsPictures = false;
  CommandLine line(about);
  line.Add("--quick[=Kor]", "only in English or this language (Eng, Kor, Jpn, Chn), on a 9:16 screen",
           [&](auto language) {
             wishes.Shapes.resize(1);
             wishes.Languages = {ParseEnum(language, E_Language::Eng)};
             // A word that is no language falls back to Eng and then differs from its own text, so
             // it is refused; a bare --quick is accepted as English.
             return language.empty() || ToText(wishes.Languages[0]) == language;
           });
  line.Add("--screen WxH", "on one screen of so many pixels", screen);
  line.Add("--no-pictures", "only looks for faults", skipsPictures);
  // The exchange returns the former word, so a second one is refused.
  line.AddWord([&](auto word) { return std::exchange(wishes.Word, word).empty(); });
  if (auto end = line.Read(count, arguments)) return *end;
  // Applied after all options are read, so --screen replaces the shape of --quick in whichever
  // order they are given.
  if (screen) wishes.Shapes = {{"wished", *screen}};
  wishes.WithPictures = !skipsPictures;
  try {
    return ShowAll(wishes) ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
