/*
 * Carries Socket.IO packets between one server and its owner's callbacks, over a plain or a TLS
 * websocket. An EventAddress is read and given its query first, then moved into a connection,
 * which Start sets going. One object serves one connection: after its end a new one must be made.
 */
#pragma once

#include <boost/asio/ssl/context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/ssl/ssl_stream.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/net/net_worker.h"

struct EventAddress {
  bool secure = false;
  // The host has no brackets, even for IPv6; the target is path and query together.
  std::string host, port, target;

  static bool Read(const std::string& address, EventAddress& to);
  void AddToQuery(std::string_view name, std::string_view value);  // escaped
};

// One connection from its first packet to its end. Lives on the network's thread, where its
// callbacks run too.
class EventConnection : public NetCloser, public std::enable_shared_from_this<EventConnection> {
 public:
  struct Reports {
    std::function<void(std::string socketId)> connected;
    std::function<void(std::string name, std::vector<std::string> arguments)> event;
    std::function<void(std::string problem)> broken;  // a packet that was dropped
    std::function<void(std::string reason)> ended;    // once, the last one
  };

  EventConnection(NetWorker& worker, EventAddress address, Reports reports);
  // A shared pointer must already own the object.
  void Start();
  void Send(std::string packet);
  void CloseSoon() override;  // after what is still to be sent

 private:
  template <class Line>
  using Socket = boost::beast::websocket::stream<Line, false>;  // uncompressed
  using Plain = Socket<boost::beast::tcp_stream>;
  using Secure = Socket<boost::beast::ssl_stream<boost::beast::tcp_stream>>;

  boost::beast::tcp_stream& Line();
  void Connect(NetWorker::Endpoints endpoints);
  void Greet();
  void Upgrade();
  void Read();
  void Write();
  void Take(std::string_view packet);
  void TakeOpening(std::string_view json);
  void TakeMessage(std::string_view message);
  void TakeEvent(std::string_view event);
  void ExpectPing();
  void End(std::string reason);

  NetWorker& _worker;
  EventAddress _address;
  Reports _reports;
  // Declared before _stream so that it is destroyed after the stream that uses it.
  boost::asio::ssl::context _trust;
  std::variant<Plain, Secure> _stream;
  boost::beast::flat_buffer _received;
  // The front packet is the one being written.
  std::deque<std::string> _toSend;
  boost::asio::steady_timer _silence;
  // Holds until the server's opening packet brings its own times.
  std::chrono::milliseconds _longestSilence{45000};
  // _closes refuses further packets while the queued ones still go out; _saysGoodbye marks that
  // the closing handshake has begun.
  bool _isOpen = false, _closes = false, _saysGoodbye = false, _ended = false;
};
