#pragma once

#include <algorithm>
#include <deque>
#include <functional>

#include "engine/core/ref.h"
#include "sdk/server/socket_connection.h"

namespace Welkor {

// Questions of one kind that wait for their answers. Each answer goes to the first matching
// question only, and nowhere if the asker has gone by then.
template <class Answer>
class Questions {
 public:
  struct Question {
    Ref<Object> asker;
    std::function<bool(const Answer&)> isAnsweredBy;
    std::function<void(const Answer*)> callback;
  };

  void Add(Question question) {
    question.callback = Guarded(std::move(question.callback));
    _open.push_back(std::move(question));
  }

  void Settle(const Answer& answer) {
    auto found = std::ranges::find_if(
        _open, [&](const Question& question) { return question.isAnsweredBy(answer); });
    if (found == _open.end()) return;
    Question question = std::move(*found);
    _open.erase(found);
    if (question.asker) question.callback(&answer);
  }

  // The connection is lost, so all callbacks get none.
  void GiveUp() {
    for (const Question& question : std::exchange(_open, {}))
      if (question.asker) question.callback(nullptr);
  }

 private:
  std::deque<Question> _open;
};

}  // namespace Welkor
