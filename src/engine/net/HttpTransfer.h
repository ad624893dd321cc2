#pragma once
#include <chrono>
#include <cstdio>

#include "engine/core/Calendar.h"
#include "engine/net/HttpRequest.h"

/// A request on its way. `HttpRequest::SendAsync` does for most; this is for those that may want to end it before.
class HttpTransfer : public Object {
public:
  /// Goes on by itself, whether anybody keeps the reference or not.
  static Ref<HttpTransfer> Start(HttpRequest request);
  ~HttpTransfer() override;

  Task<Ref<HttpResponse>> End() const { return _end.Wait(); }
  bool IsRunning() const { return !_end.IsDone(); }
  /// Whoever awaits the end goes on as cancelled. Of a file nothing is left.
  void Cancel();

private:
  friend class Network;
  template <class T, class... A>
  friend Ref<T> New(A&&...);
  explicit HttpTransfer(HttpRequest request) : _request(std::move(request)) {}

  void ReadFile(const std::string& path);
  void Prepare();
  void ReceiveHeader(std::string_view line);
  bool Receive(std::string_view bytes);
  bool WriteDraft(std::string_view bytes);
  std::string CompleteFile();
  /// In seconds.
  double Age() const { return std::chrono::duration<double>(Calendar::Steady() - _start).count(); }
  bool IsOverdue();
  /// Whether a server still owes an answer: all of it, or of a stream its beginning.
  bool IsAwaited() const { return !_request.OnData || _response->Status == 0; }
  void HandOver(bool isComplete);
  void Finish(int32_t curlCode);
  void Fail(std::string why);
  void Close();

  HttpRequest _request;
  Ref<HttpResponse> _response = New<HttpResponse>();
  Completion<Ref<HttpResponse>> _end;

  int64_t _received = 0, _moved = 0;  // bytes; the latter in both directions, when it was last looked at
  Calendar::Moment _start = Calendar::Steady(), _lastMove = _start;
  double _waited = 0;  // real seconds for which frames have stood still for it

  // While it runs.
  void* _curl = nullptr;
  struct curl_slist* _headers = nullptr;
  std::string _error;    // written by curl
  std::string _arrived;  // since the last frame, for OnData
  std::string _draftPath;
  std::FILE* _draft = nullptr;  // what is there of the file
};
