/*
 * Turns words into placed glyphs, and glyphs into distance fields. `Shape` looks a word up in the
 * maps of its font; a new word is split into runs that share a font file, and HarfBuzz places the
 * glyphs of each run. A glyph's id carries the file's number in its top eight bits, from which
 * `MakeField` finds the file again and reads the outline through FreeType. Both sides open files
 * through `Files::Open`, which keeps them until the end.
 */
#include "engine/ui/text/Fonts.h"

#include <ft2build.h>
#include <hb-ft.h>
#include <hb.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <unordered_map>
#include <utility>

#include "engine/core/Log.h"
#include "engine/ui/text/DistanceField.h"
#include "engine/ui/text/Outline.h"
#include "engine/ui/text/PackageFiles.h"
#include "engine/ui/text/Utf8.h"

namespace {
#define BALOO ".packages/node_modules/@fontsource/baloo-2/files/baloo-2-"
#define NOTO "/usr/share/fonts/opentype/noto/NotoSansCJK-Bold.ttc"
#define EMOJI ".packages/node_modules/@expo-google-fonts/noto-emoji/700Bold/NotoEmoji_700Bold.ttf"

/// Where fonts are found. Noto's letters are larger than Baloo's, so they are set smaller and lower beside them.
struct Source {
  const char* path;
  int face = 0;
  // `scale` applies to advances and offsets in `ShapeRun` and to the outline in `MakeField`; the
  // two must agree, or letters no longer fit their spacing. `drop` is in em.
  float scale = 1, drop = 0;
};
// The place in this table is the file's number in glyph ids, in `Language::han` and in `emoji`.
// `FileFor` also counts on each "latin-ext" standing right behind its "latin".
constexpr Source sources[] = {
    {BALOO "latin-800-normal.woff2"}, {BALOO "latin-ext-800-normal.woff2"},  // 0, 1: bold
    {BALOO "latin-600-normal.woff2"}, {BALOO "latin-ext-600-normal.woff2"},  // 2, 3: sentences
    {NOTO, 0, 0.92f, 0.05f},          {NOTO, 1, 0.92f, 0.05f},               // 4, 5: Japan, Korea
    {NOTO, 2, 0.92f, 0.05f},          {EMOJI, 0, 0.85f, 0.0f},               // 6: China; 7: what players chat with
};
constexpr uint32_t emoji = 7;
#undef BALOO
#undef NOTO
#undef EMOJI

struct Language {
  std::string_view name;
  uint8_t han;                // the file whose Han characters it prefers
  std::u32string_view marks;  // taken from that file too: as wide as a Han character and in the middle of the line
};
// `Font::Language` is an index into this table.
constexpr Language languages[] = {{"Eng", 4, U""}, {"Kor", 5, U""}, {"Jpn", 4, U"…"}, {"Chn", 6, U"…“”‘’—"}};

// Signs of our own, for what no font has: they need no file, so that text shows even where all fonts are missing.
constexpr uint32_t ownFile = 0xFF, missingSign = ownFile << 24, replacementSign = missingSign + 1;
constexpr float ownAdvance = 0.66f;
// Chosen by the lowest bit of the glyph id: 0 is the missing sign, 1 the replacement sign.
constexpr const char* ownPaths[] = {
    "M6 6h54v66h-54z M14 14v50h38v-50z",
    "M33 2L64 39L33 76L2 39z M33 15C24 15 19 21 19 29H27C27 25 29 22 33 22C40 22 40 30 35 34C30 38 29 41 29 47H37"
    "C37 42 38 41 42 37C51 28 47 15 33 15z M29 52V60H37V52z"};

// Together with `std::equal_to<>`, lets the maps be searched by a `string_view` without making a
// string first.
struct Hash : std::hash<std::string_view> {
  using is_transparent = void;
};
using Words = std::unordered_map<std::string, Fonts::Word, Hash, std::equal_to<>>;

bool IsInvisible(char32_t c) {
  return (c >= 0x200B && c <= 0x200F) || (c >= 0xFE00 && c <= 0xFE0F) || c == 0x2060 || c == 0xFEFF;
}
/// Signs that change the one before them or show nothing stay in its font.
bool Follows(char32_t c) { return IsInvisible(c) || (c >= 0x300 && c < 0x370) || c == 0x3099 || c == 0x309A; }
}  // namespace

std::optional<Font> Font::Find(std::string_view name, bool bold) {
  for (size_t i = 0; i < std::size(languages); ++i) {
    if (languages[i].name == name) return Font{uint8_t(i), bold};
  }
  return {};
}

std::string_view Font::Name() const { return languages[Language].name; }

struct Fonts::Files {
  struct File {
    FT_Face face = nullptr;
    hb_font_t* shaper = nullptr;
    bool tried = false;
    float em = 1000;
  };

  FT_Library library = nullptr;
  File files[std::size(sources)];
  hb_buffer_t* buffer = hb_buffer_create();
  Words words[std::size(languages) * 2], older[std::size(languages) * 2];  // a map for each font

  Files() { FT_Init_FreeType(&library); }
  ~Files() {
    hb_buffer_destroy(buffer);
    for (auto& file : files) {
      hb_font_destroy(file.shaper);
      FT_Done_Face(file.face);
    }
    FT_Done_FreeType(library);
  }

  // Tries each file once. A file that failed gives null from then on, and is logged a single time.
  File* Open(uint32_t index) {
    File& file = files[index];
    if (file.tried) return file.face ? &file : nullptr;
    file.tried = true;
    std::string path = FindPackageFile(sources[index].path);
    if (path.empty() || FT_New_Face(library, path.c_str(), sources[index].face, &file.face) != 0) {
      LogError("Font file not found or not readable: " + std::string(sources[index].path));
      return nullptr;
    }
    file.em = float(file.face->units_per_EM);
    // HarfBuzz takes its own reference to the face, and the font one to the tables, so ours to the
    // tables can go at once.
    hb_face_t* tables = hb_ft_face_create_referenced(file.face);
    file.shaper = hb_font_create(tables);  // reads the tables itself, which is faster than asking FreeType
    hb_face_destroy(tables);
    return &file;
  }

  // The first file that has the character wins. For bold Chinese the order is 0, 1, 6, 7, but "—"
  // is taken from 6 before Baloo is asked. An invisible sign counts as present in the first file
  // that opens, so that it doesn't show as a missing one.
  uint32_t FileFor(char32_t c, Font font) {
    const Language& language = languages[font.Language];
    uint32_t latin = font.Bold ? 0 : 2;
    if (language.marks.find(c) != language.marks.npos && Open(language.han)) return language.han;
    for (uint32_t index : {latin, latin + 1, uint32_t(language.han), emoji}) {
      File* file = Open(index);
      if (file && (IsInvisible(c) || FT_Get_Char_Index(file->face, c) != 0)) return index;
    }
    return ownFile;
  }

  void ShapeRun(Word& word, std::string_view text, size_t from, size_t end, uint32_t index) {
    if (index == ownFile) {
      for (size_t at = from; at < end;) {
        auto byte = uint32_t(at);
        char32_t c = NextCodePoint(text, at);
        if (IsInvisible(c)) continue;
        uint32_t sign = c == 0xFFFD ? replacementSign : missingSign;
        word.Glyphs.push_back({sign, word.Width, 0, ownAdvance, byte});
        word.Width += ownAdvance;
      }
      return;
    }
    hb_buffer_clear_contents(buffer);
    // Gets the whole word and the run's place in it, so that the neighbours count as context and
    // clusters are bytes from the word's start, as `Glyph::Byte` needs.
    hb_buffer_add_utf8(buffer, text.data(), int(text.size()), unsigned(from), int(end - from));
    hb_buffer_guess_segment_properties(buffer);
    // The guess may pick another direction from the script; the pen here only runs from left to
    // right.
    hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
    hb_shape(files[index].shaper, buffer, nullptr, 0);

    unsigned count = 0;
    auto* infos = hb_buffer_get_glyph_infos(buffer, &count);
    auto* places = hb_buffer_get_glyph_positions(buffer, &count);
    // From font units to em: with 1000 units per em, an advance of 500 in a Noto face becomes
    // 0.46.
    float scale = sources[index].scale / files[index].em;
    for (unsigned i = 0; i < count; ++i) {
      float advance = float(places[i].x_advance) * scale;
      word.Glyphs.push_back({index << 24 | infos[i].codepoint, word.Width + float(places[i].x_offset) * scale,
                             float(places[i].y_offset) * scale - sources[index].drop, advance, infos[i].cluster});
      word.Width += advance;
    }
  }

  // Walks the characters and shapes a run whenever the file changes, so that ligatures and kerning
  // work within a file. An accent doesn't look for a file of its own: it stays in the run of its
  // base.
  Word Shape(std::string_view text, Font font) {
    Word word;
    size_t from = 0;
    uint32_t current = ownFile;
    for (size_t at = 0; at < text.size();) {
      size_t start = at;
      char32_t c = NextCodePoint(text, at);
      if (start > 0 && Follows(c)) continue;
      // U+FFFD gets our own sign even where a font has one.
      uint32_t next = c == 0xFFFD ? ownFile : FileFor(c, font);
      if (start > 0 && next != current) {
        ShapeRun(word, text, from, start, current);
        from = start;
      }
      current = next;
    }
    if (from < text.size()) ShapeRun(word, text, from, text.size(), current);
    return word;
  }
};

Fonts::Fonts() : _files(std::make_unique<Files>()) {}
Fonts::~Fonts() = default;

// Words live in two generations. One found in the older map moves over as a node, without being
// shaped or copied again. References stay valid while further words are added.
const Fonts::Word& Fonts::Shape(std::string_view word, Font font) {
  size_t index = font.Language * 2u + font.Bold;
  Words &words = _files->words[index], &older = _files->older[index];
  if (auto found = words.find(word); found != words.end()) return found->second;
  if (auto found = older.find(word); found != older.end()) return words.insert(older.extract(found)).position->second;
  return words.emplace(word, _files->Shape(word, font)).first->second;
}

void Fonts::Trim() {
  constexpr size_t many = 4096;
  for (size_t i = 0; i < std::size(_files->words); ++i) {
    // The full map becomes the older one and the previous older one is dropped, so a word goes
    // when a whole generation passed without a request for it.
    if (_files->words[i].size() >= many) _files->older[i] = std::exchange(_files->words[i], {});
  }
}

DistanceField Fonts::MakeField(uint32_t glyph) {
  Outline outline;
  uint32_t index = glyph >> 24;
  if (index == ownFile) {
    (void)outline.AddSvg(ownPaths[glyph & 1], TexelsPerEm / 100, 72);
    return DistanceField::Make(outline);
  }
  Files::File* file = _files->Open(index);
  // Font units without hinting: one field serves all sizes, so the outline must not be fitted to
  // any pixel grid. On failure the empty field becomes a sprite that draws nothing.
  if (!file || FT_Load_Glyph(file->face, glyph & 0xFFFFFF, FT_LOAD_NO_SCALE | FT_LOAD_NO_HINTING) != 0) return {};

  struct Target {
    Outline& outline;
    float scale;
    Vec2 operator()(const FT_Vector* p) const { return Vec2(p->x, p->y) * scale; }
    // Both callbacks and target share one pointer, since FreeType passes only a `void*` through.
    static Target& Of(void* user) { return *static_cast<Target*>(user); }
  } target{outline, TexelsPerEm * sources[index].scale / file->em};
  using V = const FT_Vector*;
  // Each callback ends in 0, because FreeType stops at any other value.
  FT_Outline_Funcs draw{
      .move_to = [](V p, void* u) { return Target::Of(u).outline.MoveTo(Target::Of(u)(p)), 0; },
      .line_to = [](V p, void* u) { return Target::Of(u).outline.LineTo(Target::Of(u)(p)), 0; },
      .conic_to = [](V c, V p,
                     void* u) { return Target::Of(u).outline.CurveTo(Target::Of(u)(c), Target::Of(u)(p)), 0; },
      .cubic_to =
          [](V a, V b, V p, void* u) {
            Target& to = Target::Of(u);
            return to.outline.CurveTo(to(a), to(b), to(p)), 0;
          },
  };
  FT_Outline_Decompose(&file->face->glyph->outline, &draw, &target);
  // FreeType reports no end of a contour, only the start of the next, so the last one is closed
  // here.
  outline.Close();
  return DistanceField::Make(outline);
}
