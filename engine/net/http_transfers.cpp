/*
 * Runs HTTP GETs through libcurl's multi interface, driven by an asio context instead of a loop of
 * its own. Start readies a handle and Ask adds it; libcurl then names the sockets and the timeout
 * it waits for through OnSocket and OnTimer. When one is due, Act tells libcurl, and Collect takes
 * up whatever has finished: it follows a redirect by asking again, or drops the handle and calls
 * done. Nothing here locks, so only one thread at a time may use it.
 */
#include "engine/net/http_transfers.h"

#include <curl/curl.h>
#include <unistd.h>

#include <algorithm>
#include <string_view>

#include "engine/net/web_address.h"

namespace asio = boost::asio;

namespace {

constexpr size_t kLargestBody = 1 << 20;

// Only what no address may contain is escaped.
bool StaysInAddress(char letter) {
  // A percent sign stays, so an address that is already escaped is not escaped twice: %2b remains
  // %2b. Bytes of 0x80 and above fail the range test whether char is signed or not, so é becomes
  // %C3%A9.
  constexpr std::string_view illegal = " \"<>\\^`{|}";
  return letter > 0x20 && letter < 0x7F && illegal.find(letter) == std::string_view::npos;
}

size_t Receive(char* data, size_t size, size_t count, void* to) {
  HttpReply& reply = static_cast<HttpTransfer*>(to)->reply;
  // A body of exactly 1048576 bytes still passes; one byte more fails. The failure is set before
  // returning 0, which makes libcurl end the transfer with a write error, and Collect keeps this
  // failure instead of translating that code.
  if (reply.body.size() + size * count > kLargestBody) {
    reply.failure = HttpFailure::TooLarge;
    return 0;
  }
  reply.body.append(data, size * count);
  return size * count;
}

HttpFailure FailureOf(CURLcode code) {
  switch (code) {
    case CURLE_OPERATION_TIMEDOUT: return HttpFailure::TimedOut;
    case CURLE_UNSUPPORTED_PROTOCOL:
    case CURLE_URL_MALFORMAT: return HttpFailure::BadAddress;
    case CURLE_PEER_FAILED_VERIFICATION:
    case CURLE_SSL_CERTPROBLEM:
    case CURLE_SSL_CACERT_BADFILE:
    case CURLE_SSL_ISSUER_ERROR:
    case CURLE_SSL_INVALIDCERTSTATUS: return HttpFailure::NotTrusted;
    default: return HttpFailure::NoConnection;
  }
}

}  // namespace

HttpTransfers::HttpTransfers(asio::io_context& context) : _context(context), _timer(context) {
  [[maybe_unused]] static const CURLcode once = curl_global_init(CURL_GLOBAL_DEFAULT);
  _multi = curl_multi_init();
  curl_multi_setopt(_multi, CURLMOPT_SOCKETFUNCTION, &HttpTransfers::OnSocket);
  curl_multi_setopt(_multi, CURLMOPT_SOCKETDATA, this);
  curl_multi_setopt(_multi, CURLMOPT_TIMERFUNCTION, &HttpTransfers::OnTimer);
  curl_multi_setopt(_multi, CURLMOPT_TIMERDATA, this);
}

HttpTransfers::~HttpTransfers() {
  while (!_transfers.empty()) Drop(*_transfers.begin()->second);
  curl_multi_cleanup(_multi);
}

void HttpTransfers::Start(const std::shared_ptr<HttpTransfer>& transfer) {
  CURL* handle = curl_easy_init();
  transfer->handle = handle;
  transfer->began = std::chrono::steady_clock::now();
  transfer->address = WebAddress::Escaped(transfer->address, &StaysInAddress);
  // The map keeps the transfer alive while libcurl holds a raw pointer to it for Receive.
  _transfers[handle] = transfer;
  curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
  // Without this libcurl would turn /a/../log into /log.
  curl_easy_setopt(handle, CURLOPT_PATH_AS_IS, 1L);
  // A dropped transfer does not wait for a name server that keeps silent.
  curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);
  curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &Receive);
  curl_easy_setopt(handle, CURLOPT_WRITEDATA, transfer.get());
  Ask(*transfer);
}

void HttpTransfers::Ask(HttpTransfer& transfer) {
  std::chrono::duration<double> passed = std::chrono::steady_clock::now() - transfer.began;
  // The time limit spans all redirects: with 30 seconds allowed and 12 spent, 18 are left. The
  // lower bound matters because libcurl takes 0 as no limit at all.
  double left = std::clamp(transfer.timeOut - passed.count(), 0.001, 3600.0);
  curl_easy_setopt(transfer.handle, CURLOPT_URL, transfer.address.c_str());
  curl_easy_setopt(transfer.handle, CURLOPT_TIMEOUT_MS, static_cast<long>(left * 1000));
  curl_multi_add_handle(_multi, transfer.handle);
}

void HttpTransfers::Cancel(const std::shared_ptr<HttpTransfer>& transfer) {
  if (transfer->handle) Drop(*transfer);
}

void HttpTransfers::Drop(HttpTransfer& transfer) {
  CURL* handle = transfer.handle;
  transfer.handle = nullptr;
  curl_multi_remove_handle(_multi, handle);
  curl_easy_cleanup(handle);
  // This may free the transfer, so it comes last; Collect holds its own pointer to call done
  // afterwards.
  _transfers.erase(handle);
}

int HttpTransfers::OnSocket(void*, int socket, int what, void* self, void*) {
  auto& transfers = *static_cast<HttpTransfers*>(self);
  auto found = transfers._lines.find(socket);
  if (what == CURL_POLL_REMOVE) {
    if (found == transfers._lines.end()) return 0;
    // A wait still pending holds the line too, and finds nothing wanted when its handler runs.
    found->second->wanted = 0;
    boost::system::error_code ignored;
    found->second->descriptor.close(ignored);
    transfers._lines.erase(found);
    return 0;
  }
  if (found == transfers._lines.end()) {
    // A copy of the descriptor: the library closes its own whenever it likes.
    auto line = std::make_shared<Line>(
        Line{asio::posix::stream_descriptor(transfers._context, dup(socket)), socket});
    found = transfers._lines.emplace(socket, std::move(line)).first;
  }
  found->second->wanted = what;
  transfers.Watch(found->second);
  return 0;
}

void HttpTransfers::Watch(const std::shared_ptr<Line>& line) {
  using Descriptor = asio::posix::stream_descriptor;
  auto wait = [&](Descriptor::wait_type type, int wanted, int event, bool Line::*waits) {
    if (!(line->wanted & wanted) || (*line).*waits) return;
    (*line).*waits = true;
    line->descriptor.async_wait(type, [this, line, wanted, event, waits](auto error) {
      (*line).*waits = false;
      if (error || !(line->wanted & wanted)) return;
      // Act may lead back into OnSocket, which changes wanted or has already started the next
      // wait; Watch looks at both again.
      Act(line->socket, event);
      Watch(line);
    });
  };
  wait(Descriptor::wait_read, CURL_POLL_IN, CURL_CSELECT_IN, &Line::waitsToRead);
  wait(Descriptor::wait_write, CURL_POLL_OUT, CURL_CSELECT_OUT, &Line::waitsToWrite);
}

int HttpTransfers::OnTimer(void*, long milliseconds, void* self) {
  auto& transfers = *static_cast<HttpTransfers*>(self);
  if (milliseconds < 0) {
    transfers._timer.cancel();
    return 0;
  }
  // Zero milliseconds goes through the context as well, since libcurl must not be called again
  // from within its own callback. Setting a new time cancels the earlier wait, whose handler then
  // gets an error.
  transfers._timer.expires_after(std::chrono::milliseconds(milliseconds));
  transfers._timer.async_wait([&transfers](auto error) {
    if (!error) transfers.Act(CURL_SOCKET_TIMEOUT, 0);
  });
  return 0;
}

void HttpTransfers::Act(int socket, int what) {
  int running = 0;
  curl_multi_socket_action(_multi, socket, what, &running);
  Collect();
}

void HttpTransfers::Collect() {
  int left = 0;
  while (CURLMsg* message = curl_multi_info_read(_multi, &left)) {
    if (message->msg != CURLMSG_DONE) continue;
    // Read before Drop or Redirect removes the handle, which makes the message invalid.
    CURLcode code = message->data.result;
    std::shared_ptr<HttpTransfer> transfer = _transfers.at(message->easy_handle);
    HttpReply& reply = transfer->reply;
    long status = 0;
    curl_easy_getinfo(transfer->handle, CURLINFO_RESPONSE_CODE, &status);
    reply.status = static_cast<int>(status);
    if (code != CURLE_OK) {
      if (reply.failure == HttpFailure::None) reply.failure = FailureOf(code);
      reply.message = reply.failure == HttpFailure::TooLarge ? "the answer is too large"
                                                             : curl_easy_strerror(code);
    } else if (Redirect(*transfer)) {
      continue;
    } else if (reply.failure == HttpFailure::None && (status < 200 || status > 299)) {
      reply.failure = HttpFailure::Status;
      reply.message = "the server answered " + std::to_string(status);
    }
    Drop(*transfer);
    transfer->done();
  }
}

// Returns true when the transfer was restarted with another address.
bool HttpTransfers::Redirect(HttpTransfer& transfer) {
  char* next = nullptr;
  curl_easy_getinfo(transfer.handle, CURLINFO_REDIRECT_URL, &next);
  int status = transfer.reply.status;
  if (!next || status < 300 || status > 399) return false;
  std::string address = next;
  if (++transfer.redirects > WebAddress::kMostRedirects ||
      !WebAddress::MayRedirect(transfer.address, address)) {
    transfer.reply.failure = HttpFailure::Redirected;
    transfer.reply.message = "sent on to where the game does not follow";
    return false;
  }
  // A finished handle has to leave the multi handle before it can run again. The reply is cleared
  // so that nothing of the redirect's own body is left in the final one.
  curl_multi_remove_handle(_multi, transfer.handle);
  transfer.address = std::move(address);
  transfer.reply = {};
  Ask(transfer);
  return true;
}
