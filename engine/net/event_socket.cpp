/*
 * Keeps a game server connection going across losses and brings its events to the main thread.
 * Link::Connect builds an EventConnection that runs on the network's thread, and its callbacks
 * return through Report. When one ends, OnEnded has ConnectLater arrange the next try, until Drop
 * stops the cycle. Each connect and each drop raises the attempt number, which silences whatever
 * was still under way from before.
 */
#include "engine/net/event_socket.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>

#include "engine/core/clock.h"
#include "engine/core/log.h"
#include "engine/core/task.h"
#include "engine/net/event_connection.h"
#include "engine/net/net_worker.h"

namespace {

constexpr int kRetrySeconds[] = {1, 2, 4, 5};
constexpr double kLastingSeconds = 10;  // after a connection this long the waits begin anew

}  // namespace

// The main thread's side. The connection reaches it only by posting functions to this thread.
struct EventSocket::Link : std::enable_shared_from_this<EventSocket::Link> {
  EventSocket* socket = nullptr;  // none after its end
  std::string address;
  std::function<Query()> query;
  std::map<std::string, std::unique_ptr<Event<const Arguments&>>> handlers;

  bool isOpen = false;
  bool isConnected = false;
  std::string socketId;
  int attempt = 0;   // tells late reports of an older connection apart
  int failures = 0;  // in a row; short connections count, too
  double connectedAt = 0;
  std::weak_ptr<EventConnection> connection;

  void Connect();
  void ConnectLater();
  void Drop();
  void OnConnected(std::string id);
  void OnEvent(const std::string& name, const Arguments& arguments);
  void OnEnded(const std::string& reason);

  // Calls on the main thread while this attempt is the current one.
  template <class Call>
  static void Report(const std::weak_ptr<Link>& weak, int attempt, Call call) {
    // The tests run when the function is called, not when it is posted, so a report already in the
    // queue is discarded after a Close.
    MainThread::Post([weak, attempt, call = std::move(call)] {
      std::shared_ptr<Link> link = weak.lock();
      if (link && link->socket && link->isOpen && link->attempt == attempt) call(*link);
    });
  }
};

void EventSocket::Link::Connect() {
  int current = ++attempt;
  EventAddress target;
  if (!EventAddress::Read(address, target)) {
    Log::Error("'" + address + "' is no address of a game server");
    // A bad address would fail each time, so there is no retry; Open may be called again.
    isOpen = false;
    return;
  }
  target.AddToQuery("EIO", "4");
  target.AddToQuery("transport", "websocket");
  if (query)
    for (const auto& [name, value] : query()) target.AddToQuery(name, value);

  // The callbacks hold the link weakly, so a connection that is still ending does not keep it
  // alive.
  std::weak_ptr<Link> weak = weak_from_this();
  EventConnection::Reports reports;
  reports.connected = [weak, current](std::string id) {
    Report(weak, current, [id](Link& link) { link.OnConnected(id); });
  };
  reports.event = [weak, current](std::string name, Arguments arguments) {
    Report(weak, current, [name, arguments](Link& link) { link.OnEvent(name, arguments); });
  };
  reports.broken = [weak, current](std::string problem) {
    Report(weak, current,
           [problem](Link&) { Log::Warning("dropped " + problem + " from the game server"); });
  };
  reports.ended = [weak, current](std::string reason) {
    Report(weak, current, [reason](Link& link) { link.OnEnded(reason); });
  };
  NetWorker& worker = NetWorker::Get();
  auto made = std::make_shared<EventConnection>(worker, std::move(target), std::move(reports));
  connection = made;
  // The strong pointer moves into the posted function; this side keeps only the weak one.
  worker.Post([made = std::move(made)] { made->Start(); });
}

void EventSocket::Link::ConnectLater() {
  // Failures of 0, 1 and 2 wait 1, 2 and 4 seconds, and from 3 on it stays at 5.
  int seconds = kRetrySeconds[std::min<size_t>(static_cast<size_t>(failures), 3)];
  ++failures;
  NetWorker& worker = NetWorker::Get();
  worker.Post([&worker, seconds, weak = weak_from_this(), current = attempt] {
    auto timer = std::make_shared<boost::asio::steady_timer>(worker.Context(),
                                                             std::chrono::seconds(seconds));
    // The callback holds the timer, which would otherwise be destroyed, and its wait cancelled, at
    // the end of this function.
    timer->async_wait([timer, weak, current](auto error) {
      if (!error) Report(weak, current, [](Link& link) { link.Connect(); });
    });
  });
}

void EventSocket::Link::Drop() {
  // Makes reports and a waiting retry of the old attempt stale.
  ++attempt;
  isOpen = isConnected = false;
  // Asks only for a running worker, so that closing does not start one.
  if (NetWorker* worker = NetWorker::IfRunning())
    worker->Post([weak = connection] {
      if (auto ending = weak.lock()) ending->CloseSoon();
    });
  connection.reset();
}

void EventSocket::Link::OnConnected(std::string id) {
  isConnected = true;
  // Failures are not cleared here but in OnEnded, once the connection has proved lasting; a server
  // that accepts and drops at once still meets growing waits.
  connectedAt = Clock::RealTime();
  socketId = std::move(id);
  socket->connected.Raise();
}

void EventSocket::Link::OnEvent(const std::string& name, const Arguments& arguments) {
  auto found = handlers.find(name);
  // Events without a handler are dropped silently.
  if (found != handlers.end()) found->second->Raise(arguments);
}

void EventSocket::Link::OnEnded(const std::string& reason) {
  bool wasConnected = std::exchange(isConnected, false);
  connection.reset();
  // After 2 failures, a connection of 12 seconds leads to a wait of 1 second, one of 3 seconds to
  // a wait of 4.
  if (wasConnected && Clock::RealTime() - connectedAt > kLastingSeconds) failures = 0;
  // Only the first failure in a row is logged, not each retry.
  if (!wasConnected && failures == 0) Log::Warning("no connection to the game server: " + reason);
  // The retry is arranged before the handlers run, so a handler that calls Close makes it stale.
  ConnectLater();
  (wasConnected ? socket->disconnected : socket->failed).Raise(reason);
}

EventSocket::EventSocket(std::string address, std::function<Query()> query)
    : _link(std::make_shared<Link>()) {
  _link->socket = this;
  _link->address = std::move(address);
  _link->query = std::move(query);
}

EventSocket::~EventSocket() {
  _link->Drop();
  // A report that is just running may still hold the link after the socket is gone.
  _link->socket = nullptr;
}

void EventSocket::Open() {
  if (_link->isOpen) return;
  _link->isOpen = true;
  _link->failures = 0;
  _link->Connect();
}

void EventSocket::Close() {
  bool wasConnected = _link->isConnected;
  _link->Drop();
  // Raised here because Drop has silenced the connection's own report.
  if (wasConnected) disconnected.Raise("closed");
}

bool EventSocket::IsConnected() const { return _link->isConnected; }
const std::string& EventSocket::SocketId() const { return _link->socketId; }

bool EventSocket::Emit(const std::string& name, const std::string& json) {
  NetWorker* worker = _link->isConnected ? NetWorker::IfRunning() : nullptr;
  if (!worker) return false;
  // The name is quoted and escaped, while the JSON goes in as it is: move with [1,2] becomes
  // 42["move",[1,2]].
  std::string packet = "42[" + nlohmann::json(name).dump() + "," + json + "]";
  worker->Post([weak = _link->connection, packet = std::move(packet)]() mutable {
    if (auto connection = weak.lock()) connection->Send(std::move(packet));
  });
  // True means handed to the network's thread, not delivered.
  return true;
}

Event<const EventSocket::Arguments&>& EventSocket::On(const std::string& name) {
  // Handlers belong to the link, not to a connection, so they outlast reconnects, and the returned
  // reference stays valid as the map grows.
  auto& event = _link->handlers[name];
  if (!event) event = std::make_unique<Event<const Arguments&>>();
  return *event;
}
