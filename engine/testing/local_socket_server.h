#pragma once

#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

// A Socket.IO server from an independent library, in a process of its own (socket_server.py says
// what it writes and reads). It pings each second and drops clients that stay silent for one more.
class LocalSocketServer {
 public:
  explicit LocalSocketServer(int port = 0);  // 0: the system chooses
  ~LocalSocketServer() { Stop(); }

  int Port() const { return _port; }  // 0 when it did not start
  std::string Address() const;

  void Tell(const std::string& command);
  std::vector<std::string> Lines() const;  // what happened so far
  int CountLines(std::string_view part) const;
  void Stop();

 private:
  void Listen();

  int _port = 0;
  int _process = 0;
  int _in = -1, _out = -1;
  mutable std::mutex _lock;
  std::vector<std::string> _lines;
  std::thread _reader;
};
