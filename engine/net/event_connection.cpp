/*
 * Speaks the Socket.IO packet format over a websocket in a chain of asynchronous steps: Start
 * looks up the host, then Connect, Greet and Upgrade build the line, and Read repeats itself,
 * passing each packet to Take. Outgoing packets wait in _toSend and are written one after another.
 * Failures and closings meet in End, which acts once; callbacks that arrive later find _ended set
 * or call End without effect.
 */
#include "engine/net/event_connection.h"

#include <openssl/ssl.h>

#include <boost/asio/connect.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <nlohmann/json.hpp>

#include "engine/core/json_fields.h"
#include "engine/net/web_address.h"

namespace asio = boost::asio;
namespace beast = boost::beast;
using Error = boost::system::error_code;

namespace {

// Spent once on connecting and the TLS handshake together, and anew on the websocket handshake and
// on closing.
constexpr auto kConnectTime = std::chrono::seconds(20);
constexpr size_t kLargestPacket = 1 << 20;
constexpr size_t kMostWaiting = 1000;  // packets that the server has not read
constexpr size_t kLongestPing = 100;   // characters of it that the reply repeats

// The error text is dropped; callers check what kind of value they got instead.
Json Parsed(std::string_view text) {
  std::string error;
  return JsonFields::ParseSorted(text, error);
}

}  // namespace

bool EventAddress::Read(const std::string& address, EventAddress& to) {
  std::optional<WebAddress> read = WebAddress::Read(address);
  if (!read) return false;
  to.secure = read->scheme == "https" || read->scheme == "wss";
  if (!to.secure && read->scheme != "http" && read->scheme != "ws") return false;
  to.host = read->host;
  // The resolver and the certificate check want an IPv6 host without brackets; Upgrade puts them
  // back for the Host header.
  if (to.host.starts_with('[')) to.host = to.host.substr(1, to.host.size() - 2);
  // A port in the address wins; otherwise the scheme decides.
  to.port = !read->port.empty() ? read->port : to.secure ? "443" : "80";
  to.target = read->path == "/" ? "/socket.io/" : read->path;
  if (!read->query.empty()) to.target += "?" + read->query;
  return true;
}

void EventAddress::AddToQuery(std::string_view name, std::string_view value) {
  // Everything but these letters is escaped, so an & or = inside a value cannot begin another
  // parameter.
  auto stays = [](char letter) {
    return std::isalnum(static_cast<unsigned char>(letter)) ||
           std::string_view("-_.~").find(letter) != std::string_view::npos;
  };
  // On "/socket.io/" the pair EIO and 4 gives "/socket.io/?EIO=4", and the next pair is joined
  // with &.
  target += target.find('?') == std::string::npos ? '?' : '&';
  target += WebAddress::Escaped(name, stays) + "=" + WebAddress::Escaped(value, stays);
}

EventConnection::EventConnection(NetWorker& worker, EventAddress address, Reports reports)
    : _worker(worker),
      _address(std::move(address)),
      _reports(std::move(reports)),
      _trust(asio::ssl::context::tls_client),
      _stream(std::in_place_type<Plain>, worker.Context()),
      _silence(worker.Context()) {}

beast::tcp_stream& EventConnection::Line() {
  return std::visit(
      [](auto& stream) -> beast::tcp_stream& { return beast::get_lowest_layer(stream); }, _stream);
}

void EventConnection::Start() {
  // shared_from_this needs an object that a shared pointer already owns, so Start cannot be called
  // from the constructor.
  _worker.Join(shared_from_this());
  if (_address.secure) {
    Error ignored;
    // An error may be ignored here because verify_peer is on: without known roots the handshake
    // fails and reports it.
    _trust.set_default_verify_paths(ignored);
    _trust.set_verify_mode(asio::ssl::verify_peer);
    // The stream takes over the verify mode when it is made, so the context must be set up before.
    _stream.emplace<Secure>(_worker.Context(), _trust);
  }
  _worker.Resolve(_address.host, _address.port,
                  [weak = weak_from_this()](NetWorker::Endpoints endpoints) {
                    if (auto self = weak.lock()) self->Connect(std::move(endpoints));
                  });
}

void EventConnection::Connect(NetWorker::Endpoints endpoints) {
  // CloseSoon may have ended the connection during the lookup.
  if (_ended) return;
  if (endpoints.empty()) return End("unknown host");
  Line().expires_after(kConnectTime);
  // From here on the callbacks hold a shared pointer, so the object outlives each step in
  // progress.
  Line().async_connect(endpoints, [self = shared_from_this()](Error error, auto) {
    if (error) return self->End(error.message());
    self->Greet();
  });
}

void EventConnection::Greet() {
  auto* secure = std::get_if<Secure>(&_stream);
  if (!secure) return Upgrade();
  auto& layer = secure->next_layer();
  // The name goes out in the first handshake message, so that a server with several hosts can
  // choose its certificate.
  SSL_set_tlsext_host_name(layer.native_handle(), _address.host.c_str());
  // A valid chain alone would accept a certificate issued for another host; this also compares the
  // name.
  layer.set_verify_callback(asio::ssl::host_name_verification(_address.host));
  layer.async_handshake(asio::ssl::stream_base::client, [self = shared_from_this()](Error error) {
    if (error) return self->End(error.message());
    self->Upgrade();
  });
}

void EventConnection::Upgrade() {
  std::visit(
      [this](auto& stream) {
        // The websocket layer has its own timeouts, and the lower layer's timer would cut an open
        // line after the connect time.
        beast::get_lowest_layer(stream).expires_never();
        // No idle limit and no websocket pings, since ExpectPing watches for the server's own ping
        // packets.
        stream.set_option(beast::websocket::stream_base::timeout{
            kConnectTime, beast::websocket::stream_base::none(), false});
        stream.read_message_max(kLargestPacket);
        stream.text(true);
        // The Host header leaves out the scheme's usual port: host "game" with port 8080 gives
        // "game:8080", but with TLS and 443 just "game".
        bool isUsual = _address.port == (_address.secure ? "443" : "80");
        std::string host = _address.host.find(':') == std::string::npos ? _address.host
                                                                        : "[" + _address.host + "]";
        stream.async_handshake(isUsual ? host : host + ":" + _address.port, _address.target,
                               [self = shared_from_this()](Error error) {
                                 if (error) return self->End(error.message());
                                 self->_isOpen = true;
                                 self->ExpectPing();
                                 self->Read();
                               });
      },
      _stream);
}

void EventConnection::Read() {
  std::visit(
      [this](auto& stream) {
        stream.async_read(_received, [self = shared_from_this()](Error error, size_t) {
          if (self->_ended) return;
          if (error) return self->End(error.message());
          std::string packet = beast::buffers_to_string(self->_received.data());
          // The buffer is emptied before the next read, which would otherwise append to the old
          // packet.
          self->_received.consume(self->_received.size());
          self->Take(packet);
          // The packet may have ended the connection.
          if (!self->_ended) self->Read();
        });
      },
      _stream);
}

void EventConnection::Send(std::string packet) {
  if (_ended || _closes) return;
  if (_toSend.size() >= kMostWaiting) return End("the server reads nothing");
  _toSend.push_back(std::move(packet));
  // A websocket stream allows one write at a time. A size of 1 means that none is running;
  // otherwise the running write goes on to this packet.
  if (_toSend.size() == 1) Write();
}

void EventConnection::Write() {
  std::visit(
      [this](auto& stream) {
        // The buffer only points into the front string, so that packet stays in the queue until
        // its write is done.
        stream.async_write(asio::buffer(_toSend.front()),
                           [self = shared_from_this()](Error error, size_t) {
                             if (self->_ended) return;
                             if (error) return self->End(error.message());
                             self->_toSend.pop_front();
                             if (!self->_toSend.empty()) return self->Write();
                             if (self->_closes) self->CloseSoon();
                           });
      },
      _stream);
}

void EventConnection::CloseSoon() {
  _closes = true;
  if (_ended) return;
  if (!_isOpen) return End("closed");
  // With packets still queued this returns, and Write calls again after the last one. The exchange
  // lets the closing handshake start only once.
  if (!_toSend.empty() || std::exchange(_saysGoodbye, true)) return;
  _silence.cancel();
  std::visit(
      [this](auto& stream) {
        stream.async_close(beast::websocket::close_code::normal,
                           [self = shared_from_this()](Error) { self->End("closed"); });
      },
      _stream);
}

// The server pings; when it has been silent for too long the line is dead.
void EventConnection::ExpectPing() {
  // Setting a new time cancels the earlier wait, whose callback then gets an error and does
  // nothing.
  _silence.expires_after(_longestSilence);
  _silence.async_wait([weak = weak_from_this()](Error error) {
    auto self = weak.lock();
    if (!error && self) self->End("the server has fallen silent");
  });
}

void EventConnection::Take(std::string_view packet) {
  if (packet.empty()) return _reports.broken("an empty packet");
  std::string_view content = packet.substr(1);
  switch (packet[0]) {
    case '0': return TakeOpening(content);
    case '1': return End("the server closed the connection");
    // The reply is the digit 3 followed by the start of the ping's own content.
    case '2': ExpectPing(); return Send("3" + std::string(content.substr(0, kLongestPing)));
    case '4': return TakeMessage(content);
    case '6': return;  // has no meaning
    default: return _reports.broken("an unknown packet");
  }
}

void EventConnection::TakeOpening(std::string_view json) {
  Json opening = Parsed(json);
  auto number = [&](const char* name, int usual) {
    if (!opening.is_object() || !opening.contains(name) || !opening[name].is_number()) return usual;
    // The clamp comes before the cast, so huge numbers cannot overflow an int; a value of 5
    // becomes 100 ms.
    return static_cast<int>(std::clamp(opening[name].get<double>(), 100.0, 3600000.0));
  };
  // With the usual values the limit is 25000 + 20000 = 45000 ms.
  _longestSilence =
      std::chrono::milliseconds(number("pingInterval", 25000) + number("pingTimeout", 20000));
  // Begins the wait again, so that the new limit applies at once.
  ExpectPing();
  // Asks to join the main namespace; the answer arrives in TakeMessage as kind 0.
  Send("40");
}

void EventConnection::TakeMessage(std::string_view message) {
  if (message.empty()) return _reports.broken("an empty message");
  // Take has removed the first digit, so of 42["hit",3] there remains 2["hit",3], and the 2 marks
  // an event.
  char kind = message[0];
  message.remove_prefix(1);
  if (message.starts_with('/'))  // a namespace; the game only joins the main one
    return _reports.broken("a message for somebody else");
  if (kind == '1') return End("the server ended the connection");
  if (kind == '2') return TakeEvent(message);
  Json content = Parsed(message);
  if (kind == '0') {
    bool hasId = content.is_object() && content.contains("sid") && content["sid"].is_string();
    return _reports.connected(hasId ? content["sid"].get<std::string>() : "");
  }
  if (kind == '4') {
    bool says =
        content.is_object() && content.contains("message") && content["message"].is_string();
    return End("refused by the server" +
               (says ? ": " + content["message"].get<std::string>() : std::string()));
  }
  _reports.broken("a message of an unknown kind");
}

void EventConnection::TakeEvent(std::string_view event) {
  while (!event.empty() && event[0] >= '0' && event[0] <= '9') event.remove_prefix(1);
  // Digits before the list are an acknowledgement number and were skipped: 12["hit",3,"a"] gives
  // the name hit and the arguments 3 and "a", the latter still in its quotes.
  Json parts = Parsed(event);
  if (!parts.is_array() || parts.empty() || !parts[0].is_string())
    return _reports.broken("an event that is no JSON list with a name");
  std::vector<std::string> arguments;
  for (size_t i = 1; i < parts.size(); ++i) arguments.push_back(parts[i].dump());
  _reports.event(parts[0].get<std::string>(), std::move(arguments));
}

void EventConnection::End(std::string reason) {
  if (_ended) return;
  // Set before the line is closed, so that the operations this aborts report nothing more.
  _ended = true;
  _silence.cancel();
  Line().close();
  _reports.ended(std::move(reason));
  // Comes last, as nothing of this object is used afterwards.
  _worker.Leave(*this);
}
