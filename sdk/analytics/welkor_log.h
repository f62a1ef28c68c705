#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/json_fields.h"
#include "engine/core/task.h"
#include "engine/scene/component.h"
#include "sdk/analytics/log_values.h"

namespace Welkor {

// Talks to the maker's analytics service. It opens one session a run; events that cannot be sent
// yet wait in a queue, which a restart keeps. The reply to the session brings settings.
class WelkorLog : public Component {
 public:
  struct Response {
    static constexpr int NO_REPLY = -1, STATUS_OK = 0, STATUS_REDIRECT = 1, STATUS_DISABLE_LOG = 2,
                         STATUS_DISABLE_LOG_WITH_DATA = 3;
    int status = 0;
    std::string message;

    void Describe(Fields& fields);
  };
  template <class T>
  struct GetPropertiesResponse : Response {
    T clientData;

    void Describe(Fields& fields) {
      Response::Describe(fields);
      fields("clientData", clientData);
    }
  };

  static void Init();  // a new client; it takes the place of the old one
  static Ref<WelkorLog> Instance();

  static void Log(const std::string& eventName, const LogPairs& pairs);
  static void SetProperties(const LogPairs& pairs);
  // Sends no request if there are no keys.
  template <class T>
  static void GetProperties(std::function<void(const GetPropertiesResponse<T>&)> completion,
                            const std::vector<std::string>& keys) {
    if (Ref<WelkorLog> log = Instance()) log->AskProperties<T>(std::move(completion), keys);
  }

  // What the server has sent for this game, decoded.
  template <class T>
  static T GetData(T defaultValue) {
    T data{};
    bool isRead = ReadData(JsonFields::Describing(data));
    return isRead ? data : defaultValue;
  }
  static std::string GetConfigId();
  static std::string GetData();

  void SessionStart();  // does nothing if a session is open or being opened

  void Describe(Fields& fields) override { fields("autoStart", _autoStart); }
  void OnCreate() override;
  void OnPause(bool isPaused) override;
  void OnQuit() override { StoreQueue(); }

 private:
  static constexpr char CLIENT_ID[] = "WelkorSdk.Log.clientId";
  static constexpr char DATE_INSTALL[] = "WelkorSdk.Log.dateInstall";
  static constexpr char DATA[] = "WelkorSdk.Log.data";
  static constexpr char CONFIG_ID[] = "WelkorSdk.Log.configId";
  static constexpr char QUEUE[] = "WelkorSdk.Log.queue";
  static constexpr double SESSION_START_RETRY_TIME = 30;  // seconds
  static constexpr int MAX_LOG_RETRIES = 5;
  static constexpr double LOG_RETRY_TIME = 5;  // seconds
  static constexpr size_t MAX_STORED_REQUESTS = 1000;
  static constexpr char CHARS[] = "abcdefghijklmnopqrstuvwxyz0123456789";
  static constexpr int CLIENT_ID_LENGTH = 24;
  static constexpr char DEBUG_APP_TOKEN[] = "test";  // traces everything
  static constexpr int PLATFORM = 4;

  struct SessionStartResponse : Response {
    std::string sessionId, baseUrl, dateInstall, configId;
    std::optional<std::string> data;  // an empty one clears the settings

    void Describe(Fields& fields);
  };
  struct UrlEntry {
    std::string url;  // without the server's address, as in all functions below
    int retryCount = 0;
  };

  Task<> OpenSession();
  Task<> Send(std::string url, bool stopsWhenTold);
  Task<> ProcessPending();
  template <class Reply>
  Task<Reply> Request(std::string url) {
    Reply reply;
    JsonFields::DescribeFunction describe = JsonFields::Describing(reply);
    bool isRead = co_await Fetch(std::move(url), &describe);
    if (!isRead) reply.status = Response::NO_REPLY;
    co_return reply;
  }
  Task<bool> Fetch(std::string url, const JsonFields::DescribeFunction* reply);
  template <class T>
  Task<> AskProperties(std::function<void(const GetPropertiesResponse<T>&)> completion,
                       std::vector<std::string> keys) {
    GetPropertiesResponse<T> reply;
    if (_sessionId.empty()) {
      reply.status = 1;
      reply.message = "Session null. Call Start first";
    } else if (keys.empty()) {
      co_return Trace("Empty keys. Ignore request!");
    } else {
      std::string url = BuildUrl("get", "", {{"keys", keys}});
      reply = co_await Request<GetPropertiesResponse<T>>(url);
    }
    completion(reply);
  }

  static bool ReadData(const JsonFields::DescribeFunction& describe);
  std::string BuildUrl(const char* path, const std::string& name, const LogPairs& pairs) const;
  std::string SessionStartUrl() const;
  void SendOrQueue(std::string url, bool stopsWhenTold);
  void Queue(std::string url, int retryCount);
  void TakeSession(const SessionStartResponse& reply);
  void DecodeServerConfig(const char* moment);
  void DisableLog();
  void StoreQueue() const;
  void TakeStoredQueue();
  static void ForgetStoredQueue();
  void Trace(const std::string& text) const;

  std::string _baseUrl;
  std::string _sessionId;  // empty until the server has opened a session
  std::string _clientId, _dateInstall, _configId;
  std::string _data;  // JSON
  std::string _appToken;
  bool _autoStart = true;  // opens its session as soon as it is created
  Task<> _opening;
  bool _processPending = false;  // a queued request is on its way
  bool _disableLog = false;
  std::deque<UrlEntry> _pendingRequests;
};

}  // namespace Welkor
