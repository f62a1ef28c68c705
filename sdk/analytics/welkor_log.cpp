/*
 * Runs the client of the analytics service: it opens a session, sends events and applies the
 * settings that come with the session. OnCreate restores the stored identity, settings and queue
 * before the session is requested. Until there is a session id, events wait in the queue;
 * afterwards they are sent directly and return to the queue if no reply comes. All requests go
 * through Fetch, and the disable flag stops new events, the queue and the opening loop.
 */
#include "sdk/analytics/welkor_log.h"

#include <nlohmann/json.hpp>

#include "engine/core/log.h"
#include "engine/core/preferences.h"
#include "engine/core/random.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/net/http_request.h"
#include "engine/net/web_address.h"
#include "engine/scene/scene_object.h"
#include "sdk/services/app_utils.h"
#include "sdk/services/remote_config.h"
#include "sdk/services/welkor_config.h"
#include "sdk/services/welkor_sdk.h"

namespace Welkor {

REGISTER_TYPE(WelkorLog, "Welkor.WelkorLog", Component)
    .Callable("SessionStart", &WelkorLog::SessionStart);

static RunStatic<Ref<WelkorLog>> s_log;

void WelkorLog::Response::Describe(Fields& fields) {
  fields("status", status);
  fields("message", message);
}

void WelkorLog::SessionStartResponse::Describe(Fields& fields) {
  Response::Describe(fields);
  fields("sessionId", sessionId);
  fields("baseUrl", baseUrl);
  fields("dateInstall", dateInstall);
  fields("configId", configId);
  fields("data", data);
}

// ---- The session

void WelkorLog::Init() { SceneObject::Create("WelkorLog")->Add<WelkorLog>(); }

Ref<WelkorLog> WelkorLog::Instance() { return *s_log; }

void WelkorLog::OnCreate() {
  // A new client takes over the events still waiting in the old one, then removes the old object.
  if (Ref<WelkorLog> old = std::exchange(*s_log, this)) {
    _pendingRequests = std::move(old->_pendingRequests);
    Destroy(Ref<SceneObject>(&old->Owner()));
  }
  Owner().SurviveSceneChanges();
  _clientId = Preferences::GetText(CLIENT_ID);
  if (_clientId.empty()) {
    Random random(StrongRandomSeed());
    // CHARS ends with a zero that sizeof counts too, so one is taken off: 37 - 1 = 36 characters
    // to choose from.
    for (int i = 0; i < CLIENT_ID_LENGTH; ++i)
      _clientId += CHARS[random.Range(0, static_cast<int>(sizeof CHARS) - 1)];
    Preferences::SetText(CLIENT_ID, _clientId);
  }
  _dateInstall = Preferences::GetText(DATE_INSTALL);
  _configId = Preferences::GetText(CONFIG_ID);
  if (_configId.empty()) _configId = "default";
  _data = Preferences::GetText(DATA);
  // The settings of an earlier run apply at once, before the server has replied.
  DecodeServerConfig("Default");
  // Without stored data the step above sets no config, so a default one is put in place.
  if (!ServerConfig::CONFIG()) ServerConfig::Set(Shared<ServerConfig>::Make());

  _baseUrl = WelkorConfig::CONFIG()->analyticsAddress;
  _appToken = WelkorConfig::CONFIG()->appToken;
  _disableLog = _baseUrl.empty();
  // Needs _baseUrl, which it strips from stored addresses, and comes before the session so that
  // the restored events are sent once it opens.
  TakeStoredQueue();
  if (_autoStart) SessionStart();
}

void WelkorLog::SessionStart() {
  // With a session already open the task skips its loop and only works on the queue.
  if (!_opening.IsRunning()) _opening = OpenSession();
}

Task<> WelkorLog::OpenSession() {
  int redirects = 0;
  while (_sessionId.empty() && !_disableLog) {
    std::string url = SessionStartUrl();
    SessionStartResponse reply = co_await Request<SessionStartResponse>(url);
    // A success without an id would leave the loop condition true and repeat the request at once;
    // as a missing reply it waits first.
    bool hasNoId = reply.status == Response::STATUS_OK && reply.sessionId.empty();
    // A permitted redirect is followed without delay. One that is refused or exceeds the limit
    // ends in the default case below.
    if (reply.status == Response::STATUS_REDIRECT && ++redirects <= WebAddress::kMostRedirects &&
        WebAddress::MayRedirect(_baseUrl, reply.baseUrl)) {
      _baseUrl = reply.baseUrl;
      continue;
    }
    switch (hasNoId ? Response::NO_REPLY : reply.status) {
      case Response::STATUS_OK: TakeSession(reply); break;
      case Response::STATUS_DISABLE_LOG: DisableLog(); break;
      case Response::STATUS_DISABLE_LOG_WITH_DATA:
        // The settings are still wanted although logging ends. The flag also ends the loop if the
        // reply has no id.
        _disableLog = true;
        TakeSession(reply);
        break;
      default:
        co_await WaitSeconds(SESSION_START_RETRY_TIME);
        // The next attempt starts again from the configured address, in case a redirect led to a
        // server that doesn't answer.
        _baseUrl = WelkorConfig::CONFIG()->analyticsAddress;
        redirects = 0;
    }
  }
  ProcessPending();
}

// Values that the reply leaves out stay as they were stored.
void WelkorLog::TakeSession(const SessionStartResponse& reply) {
  _sessionId = reply.sessionId;
  if (!reply.configId.empty()) _configId = reply.configId;
  if (!reply.dateInstall.empty()) _dateInstall = reply.dateInstall;
  // A reply without data keeps the stored settings, while an empty text replaces them.
  if (reply.data) _data = *reply.data;
  Preferences::SetText(CONFIG_ID, _configId);
  Preferences::SetText(DATE_INSTALL, _dateInstall);
  Preferences::SetText(DATA, _data);
  Trace("sessionId: " + _sessionId);
  ::Log::Info("data received: " + _configId);
  ::Log::Info("data received: " + _data);
  DecodeServerConfig("Complete");
  // Raised after decoding, so listeners find the new config in place.
  ServerConfig::EventLoadConfigComplete().Raise();
}

void WelkorLog::DecodeServerConfig(const char* moment) {
  Shared<ServerConfig> config;
  if (!_data.empty()) {
    config = Shared<ServerConfig>::Make();
    // One unreadable setting keeps its default; only a text that is no JSON at all is a failure.
    auto problems =
        JsonFields::ReadText(_data, JsonFields::Describing(*config), JsonFields::Unknown::Skip);
    // A problem without a field name concerns the whole text. The config is then made anew, since
    // reading may have filled part of it.
    if (!problems.empty() && problems[0].field.empty()) {
      ::Log::Warning("Parse Server Config Fail " + problems[0].message);
      config = Shared<ServerConfig>::Make();
    } else {
      for (const auto& [field, message] : problems) RemoteConfig::WarnOfDefault(field, message);
    }
    if (config->remoteConfig) config->remoteConfig->CheckNumbers();
  }
  ServerConfig::Set(config);
  ::Log::Info("Load ServerConfig " + std::string(moment) + ": configId=" + _configId + ", data=" +
              (config ? JsonFields::WriteText(JsonFields::Describing(*config), -1) : "null"));
}

void WelkorLog::DisableLog() {
  _disableLog = true;
  ::Log::Info("Welkor log disabled");
}

// ---- Events and properties

void WelkorLog::Log(const std::string& eventName, const LogPairs& pairs) {
  Ref<WelkorLog> log = Instance();
  if (log && !log->_disableLog)
    log->SendOrQueue(log->BuildUrl("log", "/" + eventName, pairs), true);
}

void WelkorLog::SetProperties(const LogPairs& pairs) {
  Ref<WelkorLog> log = Instance();
  if (log && !log->_disableLog) log->SendOrQueue(log->BuildUrl("set", "", pairs), false);
}

void WelkorLog::SendOrQueue(std::string url, bool stopsWhenTold) {
  if (_sessionId.empty())
    Queue(std::move(url), 0);
  else
    Send(std::move(url), stopsWhenTold);
}

Task<> WelkorLog::Send(std::string url, bool stopsWhenTold) {
  // The request gets a copy of the url, which is needed again below if no reply comes.
  Response reply = co_await Request<Response>(url);
  if (reply.status == Response::NO_REPLY) {
    // The direct attempt counts as the first failure, so such an event gets as many attempts as
    // one that began in the queue.
    Queue(url, 1);
    ProcessPending();
  } else if (stopsWhenTold && reply.status == Response::STATUS_DISABLE_LOG) {
    DisableLog();
  }
}

std::string WelkorLog::GetConfigId() { return Instance() ? Instance()->_configId : ""; }
std::string WelkorLog::GetData() { return Instance() ? Instance()->_data : ""; }

bool WelkorLog::ReadData(const JsonFields::DescribeFunction& describe) {
  std::string data = GetData();
  // Stricter than the decoding of ServerConfig: a single problem makes the read fail, and
  // GetData<T> then returns its default as a whole.
  return !data.empty() && JsonFields::ReadText(data, describe, JsonFields::Unknown::Skip).empty();
}

// ---- The queue

void WelkorLog::Queue(std::string url, int retryCount) {
  Trace("add queue: " + _baseUrl + url);
  _pendingRequests.push_back({std::move(url), retryCount});
  Trace("queue: " + std::to_string(_pendingRequests.size()));
}

Task<> WelkorLog::ProcessPending() {
  // The flag lets only one queued request be on its way; a second call made meanwhile returns at
  // once.
  while (!_processPending && !_disableLog && !_pendingRequests.empty()) {
    _processPending = true;
    // A request on its way may arrive, so it is not stored with the queue when the game pauses.
    UrlEntry entry = std::move(_pendingRequests.front());
    _pendingRequests.pop_front();
    Response reply = co_await Request<Response>(entry.url);
    _processPending = false;
    // Any readable reply settles the entry, whatever its status.
    if (reply.status != Response::NO_REPLY) continue;
    // With a limit of 5, an entry queued at 0 is dropped at its sixth failure; one queued at 1
    // after a direct attempt also gets six in all.
    if (++entry.retryCount > MAX_LOG_RETRIES) {
      Trace("discard log: " + _baseUrl + entry.url);
      continue;
    }
    // Back to the front, so the order of the events is kept.
    _pendingRequests.push_front(std::move(entry));
    co_await WaitSeconds(LOG_RETRY_TIME);
  }
}

void WelkorLog::OnPause(bool isPaused) {
  if (isPaused)
    StoreQueue();
  else
    ForgetStoredQueue();
}

void WelkorLog::StoreQueue() const {
  // Only the newest entries are stored: of 1200 waiting, the first 200 are left out.
  size_t count = std::min(_pendingRequests.size(), MAX_STORED_REQUESTS);
  nlohmann::json urls = nlohmann::json::array();
  for (auto entry = _pendingRequests.end() - static_cast<std::ptrdiff_t>(count);
       entry != _pendingRequests.end(); ++entry)
    urls.push_back(entry->url);
  if (count > 0)
    Preferences::SetText(QUEUE, urls.dump());
  else
    Preferences::Delete(QUEUE);
}

// Preferences may come from somebody else, so whatever doesn't belong to this server is dropped.
// Older versions stored whole addresses.
void WelkorLog::TakeStoredQueue() {
  // Parsing without exceptions turns missing or broken text into a value that is no array.
  nlohmann::json urls = nlohmann::json::parse(Preferences::GetText(QUEUE), nullptr, false);
  if (!urls.is_array() || urls.size() > MAX_STORED_REQUESTS) return;
  for (const nlohmann::json& stored : urls) {
    std::string url = stored.is_string() ? stored.get<std::string>() : "";
    // Brings a whole address to the form used in the queue, a path. Whatever then doesn't begin
    // with a slash is skipped.
    if (url.starts_with(_baseUrl + "/")) url.erase(0, _baseUrl.size());
    if (url.starts_with("/")) _pendingRequests.push_back({std::move(url)});
  }
  ForgetStoredQueue();
}

// If the game is killed it may lose waiting events, but never sends an event twice.
void WelkorLog::ForgetStoredQueue() {
  Preferences::Delete(QUEUE);
  // Written out at once, so that a killed game doesn't find the old queue again at its next start.
  Preferences::Flush();
}

// ---- Requests

std::string WelkorLog::BuildUrl(const char* path, const std::string& name,
                                const LogPairs& pairs) const {
  // The name brings its own slash: for the event "win" with level 5 the path ends in
  // "/win?level=_i5". Properties pass an empty name.
  std::string query = LogValues::Query(pairs);
  return std::string("/") + path + "/" + _appToken + "/" + _clientId + name +
         (query.empty() ? "" : "?" + query);
}

std::string WelkorLog::SessionStartUrl() const {
  // The numbers carry the same "_i" prefix that LogValues::Typed gives an int.
  return "/session_start/" + _appToken + "/" + _clientId + "?version=_i" +
         std::to_string(AppUtils::GetAppVersion()) + "&platform=_i" + std::to_string(PLATFORM) +
         "&sessionCount=_i" + std::to_string(WelkorSdk::Session()) +
         (_dateInstall.empty() ? "" : "&dateInstall=" + _dateInstall) + "&configId=" + _configId;
}

Task<bool> WelkorLog::Fetch(std::string url, const JsonFields::DescribeFunction* reply) {
  // The server's address is added only on sending, so events queued before a redirect go to the
  // new server.
  url.insert(0, _baseUrl);
  Trace(url);
  HttpReply answer = co_await HttpRequest(url);
  // Request turns false into NO_REPLY, which is what makes the callers try again.
  if (!answer.Succeeded()) co_return false;
  Trace(answer.body);
  auto problems = JsonFields::ReadText(answer.body, *reply, JsonFields::Unknown::Skip);
  // A problem in a named field leaves the rest of the reply usable, so it still counts as read.
  if (problems.empty() || !problems[0].field.empty()) co_return true;
  ::Log::Warning("an analytics reply cannot be read: " + problems[0].message);
  co_return false;
}

void WelkorLog::Trace(const std::string& text) const {
  if (_appToken == DEBUG_APP_TOKEN) ::Log::Info(text);
}

}  // namespace Welkor
