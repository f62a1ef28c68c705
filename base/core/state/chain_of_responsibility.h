#pragma once

#include <memory>

namespace Parlex {

template <class T>
class IChainHandler {
 public:
  virtual ~IChainHandler() = default;
  virtual void Handle(T& request) = 0;
  virtual void PostProcess(T& request) = 0;
  virtual void SetNext(std::shared_ptr<IChainHandler> next) = 0;
  virtual bool CanHandle(const T& request) = 0;
};

// Takes a request or passes it on. At the end of the chain it is dropped.
template <class T>
class ChainBase : public IChainHandler<T> {
 public:
  using Handler = std::shared_ptr<IChainHandler<T>>;

  const Handler& NextHandler() const { return _nextHandler; }
  void SetNext(Handler next) override { _nextHandler = std::move(next); }

  void Handle(T& request) override {
    if (this->CanHandle(request))
      ProcessRequest(request);
    else if (_nextHandler)
      _nextHandler->Handle(request);
  }
  // A second pass, which also ends at the first handler that takes the request.
  void PostProcess(T& request) override {
    if (this->CanHandle(request))
      PostProcessRequest(request);
    else if (_nextHandler)
      _nextHandler->PostProcess(request);
  }

 protected:
  virtual void ProcessRequest(T& request) = 0;
  virtual void PostProcessRequest(T& request) = 0;

 private:
  Handler _nextHandler;
};

// Handlers in the order in which they were added.
template <class T>
class ChainManager {
 public:
  using Handler = std::shared_ptr<IChainHandler<T>>;

  void AddHandler(Handler handler) {
    if (!_firstHandler) {
      _firstHandler = std::move(handler);
      return;
    }
    IChainHandler<T>* last = _firstHandler.get();
    while (auto* link = dynamic_cast<ChainBase<T>*>(last)) {
      if (!link->NextHandler()) break;
      last = link->NextHandler().get();
    }
    last->SetNext(std::move(handler));
  }
  void Process(T& request) {
    if (_firstHandler) _firstHandler->Handle(request);
  }
  void PostProcess(T& request) {
    if (_firstHandler) _firstHandler->PostProcess(request);
  }

 private:
  Handler _firstHandler;
};

}  // namespace Parlex
