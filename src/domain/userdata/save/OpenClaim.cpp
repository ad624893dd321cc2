/*
 * Keeps one text for each kind of claim in the device's store, under a key made from the kind; a
 * second note replaces the first.
 */
#include "domain/userdata/save/OpenClaim.h"

#include "framework/save/SaveDataManager.h"

namespace {
/// Each server has an account of its own.
std::string ClaimKey(std::string_view kind) { return SaveDataManager::KeyOf("OpenClaim" + std::string(kind)); }
}  // namespace

std::string OpenClaim::Find(std::string_view kind) { return SaveDataManager::Store().GetText(ClaimKey(kind)); }

void OpenClaim::Note(std::string_view kind, std::string text) {
  SaveDataManager::Store().SetText(ClaimKey(kind), std::move(text));
}

bool OpenClaim::NoteNow(std::string_view kind, std::string text) {
  // The text has to be in the store before the flush, which would otherwise miss it.
  Note(kind, std::move(text));
  return SaveDataManager::Store().Flush();
}

void OpenClaim::Drop(std::string_view kind) { SaveDataManager::Store().Delete(ClaimKey(kind)); }
