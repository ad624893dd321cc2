#pragma once
#include <string>
#include <string_view>

/// Files, their checksums, and links that leave the game.
namespace ProjectUtil {

/// As 32 lower-case hexadecimal digits.
std::string ToMD5(std::string_view input);
/// Throws where the file can't be read.
std::string GetMD5(const std::string& fpath);
bool ValidateMD5(const std::string& fpath, std::string_view hash);

/// Empties the data folder: downloaded tables and bundles. Saves lie elsewhere.
void CacheClear();
/// Throws where the source is missing, or a file is in the way and must not be overwritten.
void DirectoryCopy(const std::string& sourceDirName, const std::string& destDirName, bool copySubDirs, bool overwrite);

/// Opens the game's page in the store.
void MoveStore();
/// Opens a letter that names the game's version above `code`.
void SendEmail(const std::string& email, std::string_view title, std::string_view code);
std::string MyEscapeURL(std::string_view url);

}  // namespace ProjectUtil
