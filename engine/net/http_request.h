#pragma once

#include <memory>
#include <optional>
#include <string>

#include "engine/core/cancel_token.h"

class TaskCore;

enum class HttpFailure {
  None,
  Status,  // the server answered, but not with success (2xx)
  TimedOut,
  NoConnection,  // unknown host, no answer, or a broken connection
  NotTrusted,    // the certificate is wrong
  TooLarge,
  BadAddress,  // neither http nor https
  Redirected,  // too often, or to where the game does not follow
};

struct HttpReply {
  HttpFailure failure = HttpFailure::None;
  int status = 0;       // 0 when no server answered
  std::string body;     // also of a refusal
  std::string message;  // what went wrong, for the log
  bool Succeeded() const { return failure == HttpFailure::None; }
};

// One GET. A task waits for its reply; a failure is a reply too. When the task ends first, so
// does the request.
//   HttpReply reply = co_await HttpRequest(address).TimeOut(5).Until(token);
class HttpRequest {
 public:
  explicit HttpRequest(std::string address);
  HttpRequest(HttpRequest&&) noexcept;
  ~HttpRequest();  // ends it when it still runs

  HttpRequest&& TimeOut(double seconds) &&;  // 30 unless set
  HttpRequest&& Until(CancelToken first, CancelToken second = {}) &&;

  // Called by co_await in the waiting task.
  bool await_ready() const { return false; }
  void Begin(TaskCore& task);
  HttpReply await_resume();

 private:
  friend class HttpArrivals;
  void GoOn();

  std::string _address;
  double _timeOut = 30;
  std::optional<TokenWatch> _first, _second;
  TaskCore* _task = nullptr;
  bool _hasArrived = false;
  std::shared_ptr<struct HttpTransfer> _transfer;
};
