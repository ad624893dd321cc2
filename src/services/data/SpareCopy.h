#pragma once
#include <string>

class DataNode;

/// What keeps a player alone in the game when the database's file is damaged: nobody is there to put it in order. A
/// second file beside it holds all of the data as JSON.
namespace SpareCopy {
/// A damaged file is put aside under another name, and begun anew with what the copy holds. So is one without any rows:
/// the game may have ended before it had them. To be called before the file is opened; any other trouble with it is
/// left to whoever opens it. Throws a `DataError` where the disk is full: the next copy would be of an empty file.
void ReplaceDamaged(const std::string& file);

void Renew(const std::string& file, const DataNode& root);
}  // namespace SpareCopy
