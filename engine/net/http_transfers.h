/*
 * Declares the record of one GET and the class that runs many of them on one io_context. The
 * caller fills in address, timeOut and done; Start takes the record over, and from then until done
 * the reply belongs to the transfers. Cancel, or destroying the whole, ends a transfer without
 * calling done.
 */
#pragma once

#include <boost/asio/io_context.hpp>
#include <boost/asio/posix/stream_descriptor.hpp>
#include <boost/asio/steady_timer.hpp>
#include <chrono>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/net/http_request.h"

// One request on its way. The worker fills the reply and then hands it over for good.
struct HttpTransfer {
  std::string address;
  double timeOut = 30;
  HttpReply reply;
  std::function<void()> done;

  // Null before Start and after the end, which is how Cancel tells that there is nothing left to
  // drop.
  void* handle = nullptr;
  int redirects = 0;
  std::chrono::steady_clock::time_point began;
};

// All running transfers. Lives on the network's thread.
class HttpTransfers {
 public:
  explicit HttpTransfers(boost::asio::io_context& context);
  ~HttpTransfers();

  void Start(const std::shared_ptr<HttpTransfer>& transfer);
  void Cancel(const std::shared_ptr<HttpTransfer>& transfer);

 private:
  struct Line {
    boost::asio::posix::stream_descriptor descriptor;
    // The number libcurl knows, for reporting back; the descriptor holds a duplicate.
    int socket;
    int wanted = 0;
    bool waitsToRead = false, waitsToWrite = false;
  };

  static int OnSocket(void* handle, int socket, int what, void* self, void* line);
  static int OnTimer(void* multi, long milliseconds, void* self);
  void Watch(const std::shared_ptr<Line>& line);
  void Act(int socket, int what);
  void Ask(HttpTransfer& transfer);
  void Collect();
  bool Redirect(HttpTransfer& transfer);
  void Drop(HttpTransfer& transfer);

  boost::asio::io_context& _context;
  boost::asio::steady_timer _timer;
  void* _multi;
  std::map<int, std::shared_ptr<Line>> _lines;
  std::map<void*, std::shared_ptr<HttpTransfer>> _transfers;  // by handle
};
