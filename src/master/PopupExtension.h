#pragma once
#include "engine/core/Task.h"

enum class E_Localize : int32_t;
class PopupManager;

/// The dialogs that the whole game uses for a message, a question and an error. Each ends when its window has closed; a
/// question answers whether it was Yes. Texts are given as they are or by their key.
struct PopupExtension {
  /// With `autoClose` above 0 the box counts so many seconds down and closes by itself.
  static Task<> ShowOk(Ref<PopupManager> pm, std::string title, std::string desc, std::string ok, int32_t fontSize = 42,
                       int32_t autoClose = 0);
  static Task<> ShowOk(Ref<PopupManager> pm, std::string key);
  static Task<> ShowOk(Ref<PopupManager> pm, E_Localize key, std::string absent = "", int32_t autoClose = 0);
  static Task<> ShowOkText(Ref<PopupManager> pm, std::string text, int32_t fontSize = 42, int32_t autoClose = 0);

  /// Before the way to the title: what a reward or a purchase still opens stays below it.
  static Task<> ShowLast(Ref<PopupManager> pm, std::string text);

  /// Only the two buttons close it; the back key means No.
  static Task<bool> ShowYesNo(Ref<PopupManager> pm, std::string title, std::string desc, std::string yes,
                              std::string no);
  static Task<bool> ShowYesNo(Ref<PopupManager> pm, std::string key);
  static Task<bool> ShowYesNo(Ref<PopupManager> pm, E_Localize key, std::string absent = "");
  static Task<bool> ShowYesNo(Ref<PopupManager> pm, E_Localize titleKey, E_Localize descKey);
  static Task<bool> ShowYesNoText(Ref<PopupManager> pm, std::string text);

  /// The code stands for {0} in the text. There is one box for each code at a time.
  static Task<> ShowErrorAsync(Ref<PopupManager> pm, std::string key, uint32_t errorCode);
  static Task<> ShowErrorAsync(Ref<PopupManager> pm, E_Localize key, uint32_t errorCode);
};
