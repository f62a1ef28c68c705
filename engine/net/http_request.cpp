/*
 * Lets a task wait for an HTTP reply while the transfer runs on the network's thread. Begin lists
 * the request and starts the transfer, whose done function posts Arrive to the main thread. Arrive
 * marks the request, GoOn resumes its task, and await_resume hands over the reply.
 */
#include "engine/net/http_request.h"

#include <algorithm>
#include <vector>

#include "engine/core/run_static.h"
#include "engine/core/task.h"
#include "engine/net/http_transfers.h"
#include "engine/net/net_worker.h"
#include "engine/scene/application.h"
#include "engine/scene/frame_loop.h"

// Requests whose tasks wait. Replies arrive at a frame's start; their tasks go on in their turn
// after the frame's ticks, or at once while the game itself stands still.
class HttpArrivals {
 public:
  // The list holds bare pointers, so a request must not move after Begin and must be forgotten
  // before it dies.
  static void Wait(HttpRequest& request) { s_waiting->push_back(&request); }
  static void Forget(HttpRequest& request) {
    if (s_waiting.IsTouched()) std::erase(*s_waiting, &request);
  }

  // A request destroyed meanwhile is no longer listed, and its late reply is ignored.
  static void Arrive(const std::shared_ptr<HttpTransfer>& transfer) {
    for (HttpRequest* request : *s_waiting) {
      if (request->_transfer != transfer) continue;
      request->_hasArrived = true;
      if (FrameLoop::IsSuspended()) request->GoOn();
      return;
    }
  }

  static void GoOn() {
    // Resumed tasks add and remove requests, so the loop runs over a copy and looks each pointer
    // up in the real list before touching it.
    std::vector<HttpRequest*> waiting = *s_waiting;
    for (HttpRequest* request : waiting)
      if (std::ranges::count(*s_waiting, request) && request->_hasArrived) request->GoOn();
  }

  // The loop ends only if each stopped task takes its request off the list.
  static void StopAll() {
    while (!s_waiting->empty()) s_waiting->back()->_task->Stop();
  }

 private:
  static RunStatic<std::vector<HttpRequest*>> s_waiting;
};
RunStatic<std::vector<HttpRequest*>> HttpArrivals::s_waiting;

namespace {

bool StartTransfers() {
  FrameLoop::Add(FrameSlot::HttpAnswers, &HttpArrivals::GoOn);
  return true;
}

void Stop() {
  // Tasks stop first, while the worker can still take their cancellations.
  HttpArrivals::StopAll();
  NetWorker::End();
}

const EngineModule s_transfers(StartOrder::Http, "net", &StartTransfers, &Stop);

}  // namespace

HttpRequest::HttpRequest(std::string address) : _address(std::move(address)) {}
HttpRequest::HttpRequest(HttpRequest&&) noexcept = default;

HttpRequest::~HttpRequest() {
  if (!_transfer) return;
  HttpArrivals::Forget(*this);
  if (NetWorker* worker = _hasArrived ? nullptr : NetWorker::IfRunning())
    worker->Post([worker, transfer = _transfer] { worker->Http().Cancel(transfer); });
}

HttpRequest&& HttpRequest::TimeOut(double seconds) && {
  _timeOut = seconds;
  return std::move(*this);
}

HttpRequest&& HttpRequest::Until(CancelToken first, CancelToken second) && {
  _first.emplace(std::move(first));
  _second.emplace(std::move(second));
  return std::move(*this);
}

void HttpRequest::Begin(TaskCore& task) {
  _task = &task;
  _transfer = std::make_shared<HttpTransfer>();
  _transfer->address = _address;
  _transfer->timeOut = _timeOut;
  HttpArrivals::Wait(*this);
  NetWorker& worker = NetWorker::Get();
  worker.Post([&worker, transfer = _transfer] {
    // The transfer owns this function, so a strong pointer to itself would keep both alive
    // forever.
    transfer->done = [weak = std::weak_ptr(transfer)] {
      MainThread::Post([transfer = weak.lock()] { HttpArrivals::Arrive(transfer); });
    };
    worker.Http().Start(transfer);
  });
  if (_first) _first->Begin(task);
  if (_second) _second->Begin(task);
}

void HttpRequest::GoOn() {
  // All clearing up precedes Run, since the resumed task may destroy this request.
  HttpArrivals::Forget(*this);
  _first.reset();
  _second.reset();
  _task->Run();
}

// Moves the reply out, so it can be fetched once.
HttpReply HttpRequest::await_resume() { return std::move(_transfer->reply); }
