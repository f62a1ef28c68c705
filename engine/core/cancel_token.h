#pragma once

#include <memory>
#include <vector>

class TaskCore;

// Ends tasks. Its holder keeps it as a field, hands copies to the waits of its tasks and calls
// Cancel before it starts the same work again, or when it ends. A copy shares the source of
// that moment; after Cancel the holder has a fresh one.
class CancelToken {
 public:
  CancelToken() = default;
  CancelToken(const CancelToken& other) : _source(other.SharedSource()) {}
  CancelToken(CancelToken&&) = default;
  CancelToken& operator=(const CancelToken& other) {
    _source = other.SharedSource();
    return *this;
  }
  CancelToken& operator=(CancelToken&&) = default;

  CancelToken Token() const { return *this; }

  // Unwinds every task that waits on this source before it returns.
  void Cancel();

 private:
  friend class TokenWatch;
  struct Source {
    bool cancelled = false;
    std::vector<class TokenWatch*> watches;
  };
  const std::shared_ptr<Source>& SharedSource() const {
    if (!_source) _source = std::make_shared<Source>();
    return _source;
  }
  mutable std::shared_ptr<Source> _source;
};

// One waiting task on one token.
class TokenWatch {
 public:
  TokenWatch() = default;
  explicit TokenWatch(CancelToken token) : _token(std::move(token)) {}
  TokenWatch(TokenWatch&& other) noexcept : _token(std::move(other._token)) {}
  ~TokenWatch() { End(); }

  void Begin(TaskCore& task);  // stops the task at once when the token is cancelled already
  void End();

 private:
  friend class CancelToken;
  CancelToken _token;
  TaskCore* _task = nullptr;
};
