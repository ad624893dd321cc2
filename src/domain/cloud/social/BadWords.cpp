/*
 * Joins the app's own word list with the caller's, and finds a text bad when it contains one of
 * the words.
 */
#include "domain/cloud/social/BadWords.h"

#include "engine/data/Content.h"
#include "master/ProjectUtil.h"

BadWords::BadWords(std::string_view more) {
  std::string builtIn = Content::Read("Text/bad_word.txt").value_or("");
  // A final newline would otherwise cling to the last word.
  if (builtIn.ends_with('\n')) builtIn.pop_back();
  _words = ProjectUtil::GetStringToSplitValue(builtIn + "," + std::string(more), ',');
}

bool BadWords::AreIn(std::string_view text) const {
  return std::ranges::any_of(_words.Items(), [&](auto& word) { return text.contains(word); });
}
