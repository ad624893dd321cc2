#pragma once
#include "engine/core/Map.h"
#include "framework/util/SyncObject.h"

/// Keeps what was loaded under its name. Each name is loaded once until the next `ClearAll`; who asks meanwhile waits
/// for the same load. That there is nothing is remembered too, unless a cache decides otherwise; a load that threw is
/// not.
template <class T>
class Cache : public Object {
public:
  Task<T> GetOrLoadAsync(std::string name) {
    while (co_await _loadings->WaitUnlock(name)) {
    }
    if (T* known = _cache.Find(name)) co_return *known;
    auto lock = _loadings->Lock(name);
    T loaded = co_await LoadAsync(name);
    if (IsKept(loaded)) _cache.Set(name, loaded);
    co_return loaded;
  }

  void ClearAll() {
    for (auto& [name, item] : _cache) OnClear(item);
    _cache.Clear();
  }

  const Map<std::string, T>& Datas() const { return _cache; }

protected:
  virtual Task<T> LoadAsync(std::string name) = 0;
  /// What isn't kept is loaded anew at the next request.
  virtual bool IsKept(const T& item) const { return true; }
  virtual void OnClear(T& item) {}

private:
  Ref<SyncObject> _loadings = New<SyncObject>();
  Map<std::string, T> _cache;
};
