#pragma once

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <functional>
#include <memory>
#include <string>
#include <thread>
#include <vector>

class HttpTransfers;

// The one thread that talks to the network. It starts at the first use and ends with the engine.
class NetWorker {
 public:
  using Endpoints = std::vector<boost::asio::ip::tcp::endpoint>;

  static NetWorker& Get();
  static NetWorker* IfRunning();
  static void End();

  NetWorker();
  ~NetWorker();

  void Post(std::function<void()> work);  // from any thread, runs on the worker

  // Only for the worker's own thread.
  boost::asio::io_context& Context() { return _context; }
  HttpTransfers& Http() { return *_http; }
  // Looks up a host without holding up the others; none when it is unknown.
  void Resolve(const std::string& host, const std::string& port,
               std::function<void(Endpoints)> done);
  // Connections that stay open belong to the worker. It asks them to close when it ends, and gives
  // them a moment to say goodbye.
  void Join(std::shared_ptr<class NetCloser> closer) { _open.push_back(std::move(closer)); }
  void Leave(const NetCloser& closer);

 private:
  struct Door;  // lets other threads post results while the worker lives

  void EndWhenClosed();

  boost::asio::io_context _context{1};
  boost::asio::executor_work_guard<boost::asio::io_context::executor_type> _work;
  boost::asio::steady_timer _goodbye, _pause;
  std::unique_ptr<HttpTransfers> _http;
  std::vector<std::shared_ptr<NetCloser>> _open;
  std::shared_ptr<Door> _door;
  std::thread _thread;
};

class NetCloser {
 public:
  virtual ~NetCloser() = default;
  virtual void CloseSoon() = 0;
};
