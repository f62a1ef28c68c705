/*
 * Owns the network thread: it runs the io_context, takes work from other threads through Post, and
 * ends in an orderly way. Host lookups block, so Resolve gives each a detached thread of its own,
 * which posts its result through the Door. The destructor shuts the Door, asks open connections to
 * close, lets the context run until they have left or 300 milliseconds are over, and then joins
 * the thread.
 */
#include "engine/net/net_worker.h"

#include <netdb.h>
#include <pthread.h>

#include <algorithm>
#include <boost/asio/post.hpp>
#include <csignal>
#include <cstring>
#include <mutex>

#include "engine/core/run_static.h"
#include "engine/core/task.h"
#include "engine/net/http_transfers.h"

namespace asio = boost::asio;

namespace {

constexpr auto kLongestGoodbye = std::chrono::milliseconds(300);

RunStatic<std::unique_ptr<NetWorker>> s_worker;

NetWorker::Endpoints LookUp(const std::string& host, const std::string& port) {
  addrinfo wanted = {};
  // Without this, an address could come once for every socket type.
  wanted.ai_socktype = SOCK_STREAM;
  addrinfo* found = nullptr;
  NetWorker::Endpoints endpoints;
  if (getaddrinfo(host.c_str(), port.c_str(), &wanted, &found) != 0) return endpoints;
  for (addrinfo* entry = found; entry; entry = entry->ai_next) {
    asio::ip::tcp::endpoint endpoint;
    if (entry->ai_addrlen > endpoint.capacity()) continue;
    std::memcpy(endpoint.data(), entry->ai_addr, entry->ai_addrlen);
    endpoint.resize(entry->ai_addrlen);
    endpoints.push_back(endpoint);
  }
  freeaddrinfo(found);
  return endpoints;
}

}  // namespace

// Shared by the worker and its lookup threads, so it outlives the worker when a lookup is slow.
// Posting under the lock keeps the worker from being destroyed halfway.
struct NetWorker::Door {
  std::mutex lock;
  NetWorker* worker = nullptr;
};

NetWorker& NetWorker::Get() {
  if (!*s_worker) *s_worker = std::make_unique<NetWorker>();
  return **s_worker;
}

NetWorker* NetWorker::IfRunning() { return s_worker.IsTouched() ? s_worker->get() : nullptr; }

void NetWorker::End() {
  if (!IfRunning()) return;
  s_worker->reset();
  MainThread::DropPosted();  // what it handed over at the very end
}

NetWorker::NetWorker()
    : _work(asio::make_work_guard(_context)),
      _goodbye(_context),
      _pause(_context),
      _http(std::make_unique<HttpTransfers>(_context)),
      _door(std::make_shared<Door>()) {
  _door->worker = this;
  // Signals are for the main thread, and a broken connection must not kill the game.
  sigset_t all, before;
  sigfillset(&all);
  // A new thread inherits the mask of its maker, so everything is blocked just while the thread is
  // created.
  pthread_sigmask(SIG_SETMASK, &all, &before);
  _thread = std::thread([this] { _context.run(); });
  pthread_sigmask(SIG_SETMASK, &before, nullptr);
}

NetWorker::~NetWorker() {
  {
    std::lock_guard guard(_door->lock);
    _door->worker = nullptr;
  }
  Post([this] {
    _work.reset();
    // A copy, because a closer that leaves within CloseSoon changes _open.
    std::vector<std::shared_ptr<NetCloser>> open = _open;
    for (auto& closer : open) closer->CloseSoon();
    _goodbye.expires_after(kLongestGoodbye);
    EndWhenClosed();
  });
  _thread.join();
}

// Looks again every 2 milliseconds. The context is stopped even when HTTP transfers are still
// running; those are dropped later with _http.
void NetWorker::EndWhenClosed() {
  if (_open.empty() || _goodbye.expiry() < std::chrono::steady_clock::now()) return _context.stop();
  _pause.expires_after(std::chrono::milliseconds(2));
  _pause.async_wait([this](auto) { EndWhenClosed(); });
}

void NetWorker::Leave(const NetCloser& closer) {
  std::erase_if(_open, [&](auto& open) { return open.get() == &closer; });
}

void NetWorker::Post(std::function<void()> work) { asio::post(_context, std::move(work)); }

void NetWorker::Resolve(const std::string& host, const std::string& port,
                        std::function<void(Endpoints)> done) {
  std::thread([door = _door, host, port, done = std::move(done)]() mutable {
    Endpoints endpoints = LookUp(host, port);
    std::lock_guard guard(door->lock);
    if (door->worker)
      door->worker->Post([done = std::move(done), endpoints = std::move(endpoints)]() mutable {
        done(std::move(endpoints));
      });
  }).detach();
}
