#pragma once
#include <string>
#include <vector>

#include "tools/content/ContentNames.h"
#include "tools/content/Gaps.h"
#include "tools/content/Problems.h"
#include "tools/content/TableChecks.h"
#include "tools/content/Tunings.h"

/// Turns the tables that people write, `Table/*.csv` in the content folder, into the files that the game downloads and
/// reads. All tables are checked together first; with a single problem nothing is written.
class ContentBuilder {
public:
  /// `code` is the folder of the game's sources, which tell what is ever read. Without it, as for a trial of some
  /// tables, the others have no rows, and nothing is asked of them.
  explicit ContentBuilder(std::string content, std::string code = "");

  const Problems& Found() const { return _problems; }
  /// Only without problems. False where the folder can't be written; the log tells why. Throws `DataError` where the
  /// app's settings can't be read: they tell the names of the files.
  [[nodiscard]] bool Write(const std::string& output);

  /// Files and folders whose change asks for another run.
  std::vector<std::string> Sources() const;
  /// For whoever started the program.
  const std::string& Summary() const { return _summary; }

private:
  void ReadTables();
  void ReportMissingTables();
  std::string PathOf(const std::string& file) const { return _content + "/Table/" + file; }
  bool Read(const std::string& file, std::optional<Csv>& csv);

  std::string _content, _code;
  Problems _problems;
  Tunings _tunings;
  Gaps _gaps;
  ContentNames _names;
  TableChecks::Tables _tables;
  std::string _summary;
  bool _lacksTable = false;  // whose file has no form
};
