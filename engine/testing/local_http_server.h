#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// An HTTP server on this machine, on a port of the system's choice. It answers from threads of
// its own and ends with the object.
class LocalHttpServer {
 public:
  // Untrusted: https with a certificate of its own making, for the name "localhost"
  enum class Kind { Plain, Untrusted };

  struct Reply {
    int status = 200;
    std::string body = {};
    std::vector<std::pair<std::string, std::string>> headers = {};
    bool never = false;  // takes the request and keeps silent
  };

  explicit LocalHttpServer(Kind kind = Kind::Plain);
  ~LocalHttpServer();

  std::string Address(std::string_view target = "/") const;
  const std::string& Certificate() const;  // as a text, for a client that is to trust it

  void Answer(std::string path, Reply reply);  // whatever the query is; other paths get a 404
  void Answer(std::function<Reply(const std::string& target)> answer);  // called by its threads

  std::vector<std::string> Targets() const;  // path and query of each request so far, in order

 private:
  struct State;
  std::shared_ptr<State> _state;
};
