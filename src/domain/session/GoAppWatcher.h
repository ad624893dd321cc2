#pragma once
#include "engine/core/Subject.h"
#include "engine/scene/Component.h"

/// Tells when the app goes to the background, comes back or ends, and when the player has left the screen alone for so
/// long that it may rest. It outlives all scenes. The end of the app is told as a pause first.
class GoAppWatcher : public Component {
public:
  Observable<>& OnAppResume() { return _onAppResume; }
  Observable<>& OnAppPause() { return _onAppPause; }
  Observable<>& OnAppQuit() { return _onAppQuit; }
  Observable<>& OnTouch() { return _onTouch; }  ///< In each frame with a finger on the screen.
  Observable<>& OnRestMode() { return _onRestMode; }

  /// Real seconds since the last touch, pause or return.
  float NoTouchTime() const { return _curTime; }
  bool IsRestMode() const { return _isRestMode; }
  /// The last frame, by the server's clock in Unix ms: a device that sleeps under the game tells of it when it wakes.
  int64_t LastAwake() const { return _lastAwake; }
  /// The last touch is seconds ago: whoever watches has no wish, and may as well have gone.
  bool IsLeftAlone() const;
  /// So long ago that the screen rests, or would if the options let it.
  bool HasPlayerGone() const;
  /// Screens say whether they would like to rest; the watcher counts on all of them alike.
  void SetCheckRestMode(bool) {}

protected:
  void Awake() override;
  void Update() override;
  void OnPause(bool paused) override;
  void OnQuit() override { _onAppQuit.Send(); }
  void OnDestroy() override;

private:
  Routine CountIdleTime();
  void CheckRest();
  void CheckTouch();

  Subject<> _onAppResume, _onAppPause, _onAppQuit, _onTouch, _onRestMode;
  float _curTime = 0;
  int64_t _lastAwake = 0;
  bool _isRestMode = false;
};
