#pragma once
#include <functional>
#include <optional>
#include <string>
#include <string_view>

/// Whole files by their path, with "/" between the names; doubled ones do no harm. Folders that are missing are made by
/// whoever writes. A failure is told by the result, its reason by the log.
namespace Files {
/// Nothing where the file is missing or can't be read.
[[nodiscard]] std::optional<std::string> Read(const std::string& path);

/// Replaces the file at one stroke: whoever reads it, even after a kill or a full disk, finds the old or the new
/// content.
[[nodiscard]] bool Write(const std::string& path, std::string_view content);

// The few small files without which a player would have lost everything are kept twice, should the disk damage one.

/// What is whole of the two; nothing where neither is. The other one is made the same again.
[[nodiscard]] std::optional<std::string> ReadTwin(const std::string& path,
                                                  const std::function<bool(const std::string& content)>& isWhole);
[[nodiscard]] bool WriteTwin(const std::string& path, std::string_view content);

bool Exists(const std::string& path);

/// Deletes a file, or a folder with all it holds. What can't be deleted stays and makes the result false, the rest
/// goes; a missing file is fine.
bool Delete(const std::string& path);

/// Copies a file, or a folder with all it holds, over what is there.
[[nodiscard]] bool Copy(const std::string& from, const std::string& to);

// Folders of the app, without "/" at the end. A player may clear `DataFolder`; what must outlive that, saves above all,
// lies beside it in `HomeFolder`.

/// The app's own place on the device.
const std::string& HomeFolder();
void SetHomeFolder(std::string path);
/// Private data: tables, bundles, caches.
std::string DataFolder();
/// What was delivered with the app; nobody writes there.
const std::string& PackageFolder();
void SetPackageFolder(std::string path);
}  // namespace Files
