#pragma once
#include "base/App.h"
#include "framework/popup/PopupManager.h"

/// Makes a window and shows it; ends with its answer when it has closed:
///
///   if (co_await OpenWindow<BuyConfirmPayPopup>(title, reward, price)) …
template <class T, class... Arguments>
auto OpenWindow(Arguments... arguments) -> decltype(std::declval<T&>().ShowAsync(arguments...)) {
  Handle<T> window = co_await App::Popup()->CreateAsync<T>();
  try {
    co_return co_await window->ShowAsync(arguments...);
  } catch (...) {
    if (window) window->HideAsync().Forget();  // or it would stay, with nobody left who closes it
    throw;
  }
}
