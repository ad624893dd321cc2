/*
 * The command that checks the content tables and builds the game's files from them. Building the
 * `ContentBuilder` reads and checks everything; if it found problems they are printed and nothing
 * is written. Otherwise the files are written, and then either a summary is printed or, with
 * --stamp, the build gets its list of sources and its time mark. The exit code is 1 for problems
 * and for failures.
 */
#include <cstdio>
#include <string>

#include "engine/core/CommandLine.h"
#include "engine/data/Files.h"
#include "framework/master/MasterListEntry.h"
#include "tools/content/ContentBuilder.h"

namespace {
constexpr const char* about = R"(content [OPTIONS]

Turns the tables in content/Table into the files that the game reads, and tells all that is wrong with them.
The build runs it by itself; ./test and ./play always see the tables as they are.

Tables are CSV files. The first line names the columns, in any order; what isn't needed is left out.
A column whose name begins with # is for remarks, as is a line that begins with "# ".

  A cell may calculate     round(Price * Growth^(Level - 1), 10)    with the columns of its row and the names
                           of Tunings.csv, + - * / ^ ( ) = <> < <= > >= and these functions:
                           round(x) round(x, step) floor(x) ceil(x) sqrt(x) min(a, b) max(a, b)
                           if(condition, then, else) pick(n, first, second, third)
  One line makes many rows 1..100    where a number is expected, or 4|7|10..12; two of them in a line make each pair
  A text takes values      sword_{Grade}    or with two digits: stage_{Index:D2}; and colours of the palette: {Grade3})";

/// The form that compilers use as well.
std::string PrintSources(const std::string& stamp, const std::vector<std::string>& sources) {
  std::string text = stamp + ":";
  for (const std::string& source : sources) {
    text += " \\\n  ";
    for (char c : source) text += c == ' ' ? "\\ " : std::string(1, c);
  }
  return text + "\n";
}
}  // namespace

int main(int count, char** arguments) {
  std::string content = "content", code = "src", output = "build/content", stamp;
  CommandLine line(about);
  line.Add("--content FOLDER", "where the content lies (content)", content);
  line.Add("--code FOLDER", "where the sources lie, which tell what is ever read (src)", code);
  line.Add("--output FOLDER", "where the built files go (build/content)", output);
  line.Add("--stamp FILE", "for the build: marks the time and, in FILE.d, what was read", stamp);
  // A value here is the exit code, and the program ends before it touches any content.
  if (auto end = line.Read(count, arguments)) return *end;

  try {
    ContentBuilder builder(content, code);
    if (size_t problems = builder.Found().Count()) {
      std::fprintf(stderr, "%s%zu problems in %s/Table\n", builder.Found().Text().c_str(), problems, content.c_str());
      return 1;
    }
    if (!builder.Write(output)) return 1;
    if (stamp.empty()) {
      std::printf("%s\n", builder.Summary().c_str());
      return 0;
    }
    std::vector<std::string> sources = builder.Sources();
    // The list of built tables counts as a source too, so when it is gone the build runs this step
    // again.
    sources.push_back(output + "/Master/" + MasterListEntry::FileName);  // somebody may have deleted what was built
    // The stamp comes last and only after its list of sources was written. It has to be newer than
    // the table list written above, and a failure must not leave a fresh stamp behind.
    return Files::Write(stamp + ".d", PrintSources(stamp, sources)) && Files::Write(stamp, "") ? 0 : 1;
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
  }
}
