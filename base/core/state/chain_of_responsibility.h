#pragma once

#include <memory>

namespace Parlex {

// Takes a request or passes it on.
template <class T>
class ChainBase {
 public:
  virtual ~ChainBase() = default;

  const std::shared_ptr<ChainBase>& NextHandler() const { return _nextHandler; }
  void SetNext(std::shared_ptr<ChainBase> next) { _nextHandler = std::move(next); }

  // The first handler that can take the request does; without one nothing happens.
  void Handle(T& request) {
    if (ChainBase* taker = FindFor(request)) taker->ProcessRequest(request);
  }
  // A second pass, in which every handler is asked again.
  void PostProcess(T& request) {
    if (ChainBase* taker = FindFor(request)) taker->PostProcessRequest(request);
  }

 protected:
  virtual bool CanHandle(const T& request) = 0;
  virtual void ProcessRequest(T& request) = 0;
  virtual void PostProcessRequest(T& request) = 0;

 private:
  ChainBase* FindFor(const T& request) {
    ChainBase* handler = this;
    while (handler && !handler->CanHandle(request)) handler = handler->_nextHandler.get();
    return handler;
  }

  std::shared_ptr<ChainBase> _nextHandler;
};

// Handlers in the order in which they were added.
template <class T>
class ChainManager {
 public:
  void AddHandler(std::shared_ptr<ChainBase<T>> handler) {
    if (!_firstHandler) {
      _firstHandler = std::move(handler);
      return;
    }
    ChainBase<T>* last = _firstHandler.get();
    while (last->NextHandler()) last = last->NextHandler().get();
    last->SetNext(std::move(handler));
  }
  void Process(T& request) {
    if (_firstHandler) _firstHandler->Handle(request);
  }
  void PostProcess(T& request) {
    if (_firstHandler) _firstHandler->PostProcess(request);
  }

 private:
  std::shared_ptr<ChainBase<T>> _firstHandler;
};

}  // namespace Parlex
