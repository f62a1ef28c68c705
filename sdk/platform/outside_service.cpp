/*
 * Puts an event and its escaped pairs into one request address and sends it without waiting; a
 * failure ends as a warning in the log and is not retried.
 */
#include "sdk/platform/outside_service.h"

#include "engine/core/log.h"
#include "engine/core/task.h"
#include "engine/net/http_request.h"

namespace Welkor {

// Takes the address by value, since the coroutine outlives the caller's temporary string.
static Task<> Send(std::string url) {
  HttpReply reply = co_await HttpRequest(url);
  if (!reply.Succeeded()) Log::Warning("a service did not take an event: " + reply.message);
}

void OutsideService::Tell(const std::string& address, const std::string& event,
                          const LogPairs& pairs) {
  if (address.empty()) return;
  std::string query;
  for (const auto& [key, value] : pairs)
    query += (query.empty() ? "?" : "&") + LogValues::Escaped(key) + "=" +
             LogValues::Escaped(LogValues::Text(value));
  Send(address + "/" + event + query);
}

}  // namespace Welkor
