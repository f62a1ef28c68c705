/*
 * Runs an HTTP server on the loopback interface within the test's own process, plain or over TLS.
 * One thread accepts connections and gives each a thread of its own, which reads requests in a
 * loop, has ReplyTo choose the answer and writes it back. The test and these threads share the
 * replies, the targets, the open sockets and the thread list, all guarded by one lock. The
 * destructor wakes whatever blocks, then joins the threads before the state goes.
 */
#include "engine/testing/local_http_server.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http.hpp>
#include <condition_variable>
#include <cstdlib>
#include <map>
#include <mutex>
#include <thread>

namespace asio = boost::asio;
namespace http = boost::beast::http;
using Tcp = asio::ip::tcp;
using NetError = boost::system::error_code;

struct LocalHttpServer::State {
  bool secure = false;
  asio::io_context context;
  asio::ssl::context trust{asio::ssl::context::tls_server};
  std::string certificateText;
  Tcp::acceptor acceptor{context};
  unsigned short port = 0;

  mutable std::mutex lock;
  std::condition_variable ending;
  bool ends = false;
  std::map<std::string, Reply> replies;
  std::function<Reply(const std::string&)> answer;
  std::vector<std::string> targets;
  // Sockets owned by the connection threads. Each leaves the list before it is closed, so the
  // destructor meets only live ones.
  std::vector<Tcp::socket*> open;
  std::vector<std::thread> threads;

  void UseOwnCertificate();
  void Accept();
  void Serve(Tcp::socket& socket);
  template <class Stream>
  void Talk(Stream& stream);
  Reply ReplyTo(const std::string& target);
};

// Makes a key and a certificate that is signed with that same key, gives both to the TLS context
// and keeps the certificate as PEM text. A client accepts it only when told to trust that text or
// to skip the check.
void LocalHttpServer::State::UseOwnCertificate() {
  EVP_PKEY* key = EVP_EC_gen("P-256");
  X509* certificate = X509_new();
  ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
  // Valid from an hour before now to an hour after.
  X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
  X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
  X509_set_pubkey(certificate, key);
  X509_NAME* name = X509_get_subject_name(certificate);
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC,
                             reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0);
  // The signature covers both names, the dates and the key, so everything is set before X509_sign.
  X509_set_issuer_name(certificate, name);
  X509_sign(certificate, key, EVP_sha256());
  // The context takes references of its own, so the frees below give up only the local ones.
  SSL_CTX_use_certificate(trust.native_handle(), certificate);
  SSL_CTX_use_PrivateKey(trust.native_handle(), key);
  BIO* text = BIO_new(BIO_s_mem());
  PEM_write_bio_X509(text, certificate);
  char* letters = nullptr;
  // This points into the memory of the BIO, so the text is copied before BIO_free.
  const long count = BIO_get_mem_data(text, &letters);
  certificateText.assign(letters, static_cast<size_t>(count));
  BIO_free(text);
  X509_free(certificate);
  EVP_PKEY_free(key);
}

void LocalHttpServer::State::Accept() {
  while (true) {
    // On the heap, so that the pointer in the open list stays good when the thread takes over the
    // ownership.
    auto socket = std::make_unique<Tcp::socket>(context);
    NetError error;
    acceptor.accept(*socket, error);
    // Held from the check of the flag until the thread is listed. Otherwise a connection could
    // slip in after the destructor has taken the list, and its thread would never be joined.
    std::lock_guard guard(lock);
    if (ends || error) return;
    open.push_back(socket.get());
    threads.emplace_back([this, own = std::move(socket)] {
      Serve(*own);
      // Covers the close as well, so that the destructor cannot shut down a descriptor number that
      // the system has already given to something else.
      std::lock_guard closing(lock);
      std::erase(open, own.get());
      NetError ignored;
      own->close(ignored);
    });
  }
}

// A failed handshake ends the connection before any request is read, so it leaves no entry in the
// targets.
void LocalHttpServer::State::Serve(Tcp::socket& socket) {
  if (!secure) return Talk(socket);
  asio::ssl::stream<Tcp::socket&> stream(socket, trust);
  NetError error;
  stream.handshake(asio::ssl::stream_base::server, error);
  if (!error) Talk(stream);
}

template <class Stream>
void LocalHttpServer::State::Talk(Stream& stream) {
  // Outlives the single request, because a read may already take in the start of the next one.
  boost::beast::flat_buffer buffer;
  NetError error;
  while (true) {
    http::request<http::string_body> request;
    http::read(stream, buffer, request, error);
    // Also the normal end: the client has closed, or the destructor has shut the socket down.
    if (error) return;
    Reply reply = ReplyTo(std::string(request.target()));
    if (reply.never) {
      std::unique_lock guard(lock);
      // Keeps the connection open without a byte until the server ends. The wait gives the lock
      // back meanwhile, so other requests go on.
      ending.wait(guard, [this] { return ends; });
      return;
    }
    http::response<http::string_body> response;
    response.result(static_cast<unsigned>(reply.status));
    response.body() = std::move(reply.body);
    response.prepare_payload();
    // Comes after prepare_payload, so a header of the reply can replace the computed
    // Content-Length. Of two headers with the same name the last one stays.
    for (const auto& [name, value] : reply.headers) response.set(name, value);
    http::write(stream, response, error);
    if (error || !request.keep_alive() || !response.keep_alive()) return;
  }
}

// Lists the request last: a test that sees it there may change the answer to the next one.
LocalHttpServer::Reply LocalHttpServer::State::ReplyTo(const std::string& target) {
  std::unique_lock guard(lock);
  Reply reply{.status = 404};
  // Fixed replies go before the function and ignore the query: "/a?x=1" finds the reply for "/a".
  auto known = replies.find(target.substr(0, target.find('?')));
  if (known != replies.end()) {
    reply = known->second;
  } else if (auto call = answer) {
    // The function runs on a copy and without the lock, so it may itself call Answer or Targets.
    // Several connections can be in it at once.
    guard.unlock();
    reply = call(target);
    guard.lock();
  }
  targets.push_back(target);
  return reply;
}

LocalHttpServer::LocalHttpServer(Kind kind) : _state(std::make_shared<State>()) {
  // A proxy of the machine has no way back to this server.
  setenv("no_proxy", "127.0.0.1,localhost", 1);
  _state->secure = kind == Kind::Untrusted;
  if (_state->secure) _state->UseOwnCertificate();
  Tcp::endpoint endpoint(asio::ip::address_v4::loopback(), 0);
  _state->acceptor.open(endpoint.protocol());
  _state->acceptor.bind(endpoint);
  _state->acceptor.listen();
  // The endpoint asked for port 0, so the real number is known only after the bind. Clients can
  // connect from here on, since the system queues them until Accept runs.
  _state->port = _state->acceptor.local_endpoint().port();
  // Accept adds to the same vector as soon as its thread runs.
  std::lock_guard guard(_state->lock);
  _state->threads.emplace_back([state = _state.get()] { state->Accept(); });
}

LocalHttpServer::~LocalHttpServer() {
  std::vector<std::thread> threads;
  {
    std::lock_guard guard(_state->lock);
    _state->ends = true;
    for (Tcp::socket* socket : _state->open) shutdown(socket->native_handle(), SHUT_RDWR);
    shutdown(_state->acceptor.native_handle(), SHUT_RDWR);
    // Taken out under the lock but joined without it, as each connection thread needs the lock
    // once more to remove its socket.
    threads.swap(_state->threads);
  }
  _state->ending.notify_all();
  for (std::thread& thread : threads) thread.join();
}

std::string LocalHttpServer::Address(std::string_view target) const {
  return (_state->secure ? "https://127.0.0.1:" : "http://127.0.0.1:") +
         std::to_string(_state->port) + std::string(target);
}

const std::string& LocalHttpServer::Certificate() const { return _state->certificateText; }

// A later reply for the same path replaces the earlier one. The path must have no query, since the
// lookup cuts it off.
void LocalHttpServer::Answer(std::string path, Reply reply) {
  std::lock_guard guard(_state->lock);
  _state->replies[std::move(path)] = std::move(reply);
}

void LocalHttpServer::Answer(std::function<Reply(const std::string&)> answer) {
  std::lock_guard guard(_state->lock);
  _state->answer = std::move(answer);
}

std::vector<std::string> LocalHttpServer::Targets() const {
  std::lock_guard guard(_state->lock);
  return _state->targets;
}
