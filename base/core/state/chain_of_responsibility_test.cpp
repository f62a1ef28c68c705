/*
 * Checks that a chain gives a request to its first fitting handler in both passes. Each Letter
 * takes requests whose text contains its letter and writes to the log, which shows who acted.
 */
#include "base/core/state/chain_of_responsibility.h"

#include <string>

#include <gtest/gtest.h>

namespace Parlex {
namespace {

struct Request {
  std::string wanted;
  std::string log = {};
};

class Letter : public ChainBase<Request> {
 public:
  explicit Letter(char letter) : _letter(letter) {}

  bool CanHandle(const Request& request) override {
    return request.wanted.find(_letter) != std::string::npos;
  }

 protected:
  void ProcessRequest(Request& request) override { request.log += _letter; }
  void PostProcessRequest(Request& request) override { request.log += {'+', _letter}; }

 private:
  char _letter;
};

TEST(ChainManagerTest, TheFirstThatCanTakesTheRequest) {
  ChainManager<Request> chain;
  Request early{"A"};
  // With no handlers the request comes back unchanged.
  chain.Process(early);
  EXPECT_EQ(early.log, "");
  for (char letter : {'A', 'B', 'C', 'D'}) chain.AddHandler(std::make_shared<Letter>(letter));
  // "DC" gives "C+C" because C was added before D; the order within the text does not matter. No
  // handler takes "x", so its log stays empty.
  for (auto [wanted, log] : {std::pair{"B", "B+B"}, {"DC", "C+C"}, {"D", "D+D"}, {"x", ""}}) {
    Request request{wanted};
    chain.Process(request);
    chain.PostProcess(request);
    EXPECT_EQ(request.log, log);
  }
}

}  // namespace
}  // namespace Parlex
