#pragma once
#include "engine/core/Subject.h"
#include "engine/net/HttpTransfer.h"

/// What a server tells of its own accord.
struct ServerEvent {
  std::string Name = "message";
  std::string Data;
  std::string Id;
};

/// Listens to a server's event stream ("server-sent events") until it is closed or goes. After a break it connects
/// anew, at first after a second, then ever more rarely, and names the last event it knows; what came between is the
/// server's to repeat.
class EventStream : public Object {
public:
  using Headers = std::vector<std::pair<std::string, std::string>>;

  explicit EventStream(std::string url, Headers headers = {});
  ~EventStream() override;

  Observable<ServerEvent>& OnEvent() { return _subjectEvent; }
  /// The server refuses (status 4xx but "too slow" and "too often") or has no more to say (204). No other attempt
  /// follows.
  Observable<Ref<HttpResponse>>& OnEnd() { return _subjectEnd; }

  void Close();
  /// Something else has reached the server: where it was out of reach, the next attempt needn't wait.
  void Hurry();

private:
  void Connect();
  static Task<> WaitForEnd(Handle<EventStream> stream, Ref<HttpTransfer> transfer);
  void ConnectAgain(Ref<HttpResponse> answer);
  void Read(std::string_view bytes);
  void ReadLine(std::string_view line);

  std::string _url;
  Headers _headers;
  Ref<HttpTransfer> _transfer;
  bool _isClosed = false, _isOutOfReach = false;
  float _pause = 1, _nextPause = 1;  // seconds before another attempt: as the server wishes, and now
  Subscription _pauseEnd;

  std::string _line, _lastId;
  bool _afterReturn = false;  // a line feed would belong to the line before
  ServerEvent _event;         // as far as it has come
  bool _hasData = false;

  Subject<ServerEvent> _subjectEvent;
  Subject<Ref<HttpResponse>> _subjectEnd;
};
