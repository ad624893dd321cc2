#pragma once
#include <string>
#include <string_view>

/// Finds a file that a package brings (fonts, icons) by its path below the project's or the game's folder: looks in the
/// working folder and the program's folder and above them. An absolute path is returned when the file exists; "" where
/// nothing is found.
std::string FindPackageFile(std::string_view path);
