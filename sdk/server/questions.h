#pragma once

#include <algorithm>
#include <deque>
#include <functional>

#include "engine/core/log.h"
#include "engine/core/ref.h"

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

  void Add(Question question) { _open.push_back(std::move(question)); }

  void Settle(const Answer& answer) {
    auto found = std::ranges::find_if(
        _open, [&](const Question& question) { return question.isAnsweredBy(answer); });
    if (found == _open.end()) return;
    Question question = std::move(*found);
    _open.erase(found);
    Call(question, &answer);
  }

  // The connection is lost, so all callbacks get none.
  void GiveUp() {
    for (const Question& question : std::exchange(_open, {})) Call(question, nullptr);
  }

 private:
  // An exception from a callback is logged, so that others still get their answer.
  static void Call(const Question& question, const Answer* answer) {
    if (!question.asker) return;
    try {
      question.callback(answer);
    } catch (const std::exception& error) {
      ::Log::Error(std::string("a callback for the game server's answer failed: ") + error.what());
    }
  }

  std::deque<Question> _open;
};

}  // namespace Welkor
