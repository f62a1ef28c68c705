/*
 * Runs the game's side of the server connection. OnStart binds a handler to each reply type and
 * counts the launch. Once the connection is up, OnServerConnect sends what RemotePref remembers,
 * and the reply puts a new token and player data back there for the next connection. Play time and
 * actions add up in memory and go out when the game pauses or loses focus. Replies to questions
 * settle the waiting question first and reach the public event after that.
 */
#include "sdk/server/server_logger.h"

#include <nlohmann/json.hpp>

#include "engine/core/clock.h"
#include "engine/core/run_static.h"
#include "engine/core/type_registry.h"
#include "engine/scene/device_info.h"
#include "engine/scene/scene_object.h"
#include "sdk/analytics/attribution_manager.h"
#include "sdk/server/remote_pref.h"

namespace Welkor {

// Scene files name the component by this text, so changing it breaks the scenes that contain one.
REGISTER_TYPE(ServerLogger, "Welkor.ServerLogger", SocketConnection);

static RunStatic<Ref<ServerLogger>> s_serverLogger;

// Gives an empty reference until the first client has run OnCreate.
Ref<ServerLogger> ServerLogger::Instance() { return *s_serverLogger; }

void ServerLogger::Describe(Fields& fields) {
  // Without the base's fields the scene could not set the server address.
  SocketConnection::Describe(fields);
  fields("appVersion", _appVersion);
  fields("appId", _appId);
  fields("userProperties", _userProperties);
}

void ServerLogger::OnCreate() {
  // A scene entered again brings a second client. It removes its whole scene object, with whatever
  // else is on it, and the first client keeps its connection.
  if (*s_serverLogger) return Destroy(Ref<SceneObject>(&Owner()));
  *s_serverLogger = this;
  // The socket, the play time and the open questions have to outlast the scene that contained
  // them.
  Owner().SurviveSceneChanges();
}

void ServerLogger::OnStart() {
  // Has to come first: it creates the socket, and Register does nothing without one.
  SocketConnection::OnStart();
  Register(this, &ServerLogger::OnConnection, &ServerLogger::OnInitSession,
           &ServerLogger::OnGameSession, &ServerLogger::ReceiveLeaderBoard,
           &ServerLogger::ReceiveMyRank, &ServerLogger::ReceiveRangeBoard,
           &ServerLogger::ReceiveRankNotify, &ServerLogger::ReceiveUpdateRank,
           &ServerLogger::ReceiveUserInfo);
  // Goes up once per run and not per connection, so a reconnect reports the same number. A first
  // run goes from 0 to 1, and the next one sends 2.
  ++RemotePref::Instance().LaunchCount;
  RemotePref::Instance().Save();
}

void ServerLogger::OnConnection(ConnectionEvents event) {
  // A failed attempt reports Error and ends up here too, but questions are given up just for a
  // connection that was lost.
  if (event != ConnectionEvents::Disconnected) return;
  LeaderBoardQuestions.GiveUp();
  MyRankQuestions.GiveUp();
  UserInfoQuestions.GiveUp();
}

// ---- Sessions

void ServerLogger::OnServerConnect() {
  // Runs for each new connection. Since the values are read from RemotePref at this moment, a
  // reconnect already presents the token that the previous session received.
  const RemotePref& known = RemotePref::Instance();
  Send(CSInitSession{.accessToken = known.AccessToken,
                     .version = _appVersion,
                     .timeZone = DeviceInfo::Facts().timeZone,
                     .advertId = AttributionManager::AdvertisingId(),
                     .remoteConfigId = known.RemoteConfigId,
                     .launchCount = known.LaunchCount,
                     .packageName = DeviceInfo::Facts().identifier,
                     .appId = _appId,
                     .properties = _userProperties});
}

void ServerLogger::OnInitSession(const SCInitSession& reply) {
  if (reply.accessToken.empty())  // an error: the player keeps the old identity
    return ::Log::Warning("the game server opened no session");
  // Token and player data are replaced together and then saved, so the stored identity is not a
  // mix of two sessions.
  RemotePref& known = RemotePref::Instance();
  known.AccessToken = reply.accessToken;
  known.UserInfo = reply.userInfo;
  known.Save();
  ::Log::Info("OnInitSession: " + reply.userInfo.id);  // the token must not be logged
}

// Nothing here sets the sum back, so it counts from the start of this client.
void ServerLogger::OnUpdate() { _sessionTime += Clock::Delta(); }

void ServerLogger::OnPause(bool isPaused) {
  if (isPaused) SendGameSession();
}
// Pause and loss of focus each send a report, so a device that signals both sends two.
void ServerLogger::OnFocus(bool isFocused) {
  if (!isFocused) SendGameSession();
}

// Reports running totals, not what is new since the last report. A pause after 40 seconds sends
// 40, and another one 20 seconds of play later sends 60, each with the whole list of actions.
void ServerLogger::SendGameSession() {
  Send(CSGameSession{.sessionTime = _sessionTime,
                     .launchCount = RemotePref::Instance().LaunchCount,
                     .sessionId = _sessionId,
                     .actions = _sessionActions});
}

void ServerLogger::OnGameSession(const SCGameSession& reply) {
  ::Log::Info("ServerLogger: OnGameSession, sessionId=" + reply.id);
  // A reply without an id keeps the earlier one, so later reports still name that session.
  if (!reply.id.empty()) _sessionId = reply.id;
}

void ServerLogger::AddGameSession(const std::vector<int>& actions) {
  _sessionActions.insert(_sessionActions.end(), actions.begin(), actions.end());
}

// ---- Events and properties

static std::map<std::string, std::string> Texts(const LogPairs& pairs) {
  // A repeated key throws instead of dropping one of its values: {"a", 1} and {"a", 2} together
  // are refused. The exception reaches whoever called Log or UpdateProperty.
  std::map<std::string, std::string> texts;
  for (const auto& [key, value] : pairs)
    if (!texts.try_emplace(key, LogValues::Text(value)).second)
      throw std::invalid_argument("the key " + key + " is given twice");
  return texts;
}

void ServerLogger::Log(const std::string& eventName, const LogPairs& parameters) {
  // An event without parameters is not sent at all.
  if (parameters.empty()) return;
  auto texts = Texts(parameters);
  // Set after the parameters, so it replaces a parameter that is itself called "event".
  texts["event"] = eventName;
  // With replace, bytes that aren't valid UTF-8 become the replacement character; by default dump
  // would throw on them.
  Send("log", Json(texts).dump(-1, ' ', false, Json::error_handler_t::replace));
}

void ServerLogger::LogAdRevenue(const std::string& source, double revenue,
                                const std::string& currencyCode, const LogPairs& otherParameters) {
  // The three fixed keys share one list with the caller's, so passing another "source", "revenue"
  // or "currency" throws in Texts.
  LogPairs pairs = {{"source", source}, {"revenue", revenue}, {"currency", currencyCode}};
  pairs.insert(pairs.end(), otherParameters.begin(), otherParameters.end());
  Log("ad_revenue", pairs);
}

void ServerLogger::UpdateProperty(const LogPairs& keyValues, const Properties& properties) {
  if (!keyValues.empty())
    Send(CSUpdateProperty{.keyValues = Texts(keyValues), .properties = properties});
}

// ---- Questions

void ServerLogger::GetLeaderBoard(int leaderBoardId, int from, int to,
                                  const Properties& properties) {
  // Sends the request and nothing more. Whoever wants the answer for itself adds a question to
  // LeaderBoardQuestions; others listen to OnLeaderBoard.
  Send(CSLeaderBoard{leaderBoardId, from, to, properties});
}
void ServerLogger::GetMyRank(int leaderBoardId, int above, int below,
                             const Properties& properties) {
  Send(CSMyRank{leaderBoardId, above, below, properties});
}
void ServerLogger::FetchRank(int leaderBoardId, const std::string& userId) {
  Send(CSFetchRank{leaderBoardId, userId});
}
void ServerLogger::GetUserInfo(const std::optional<std::string>& userId,
                               const Properties& properties) {
  Send(CSUserInfo{userId, properties});
}

// ---- Answers

template <class Message>
void ServerLogger::Pass(const char* name, Event<const Message&>& event, const Message& message) {
  // Listeners run before the log line, so once the line appears the message has been dealt with.
  // The test waits for it.
  event.Raise(message);
  // Describe is not const, since it also serves for reading, so writing needs a copy that may be
  // changed.
  Message copy = message;
  ::Log::Info(std::string(name) + ": " + JsonFields::WriteText(JsonFields::Describing(copy), -1));
}

void ServerLogger::ReceiveLeaderBoard(const SCLeaderBoard& reply) {
  // The asker hears before the general listeners. Its callback is guarded, so an exception in it
  // doesn't keep the event from being raised.
  LeaderBoardQuestions.Settle(reply);
  Pass("ReceiveLeaderBoard", OnLeaderBoard, reply);
}
void ServerLogger::ReceiveMyRank(const SCMyRank& reply) {
  MyRankQuestions.Settle(reply);
  Pass("ReceiveMyRank", OnMyRank, reply);
}
void ServerLogger::ReceiveRangeBoard(const SCRangeBoard& reply) {
  // There is no list of questions for this reply, so listeners have to check leaderBoardId, offset
  // and count themselves.
  Pass("ReceiveRangeBoard", OnRangeBoard, reply);
}
void ServerLogger::ReceiveRankNotify(const SCRankNotify& reply) {
  Pass("ReceiveRankNotify", OnRankNotify, reply);
}
void ServerLogger::ReceiveUpdateRank(const SCUpdateRank& reply) {
  Pass("ReceiveUpdateRank", OnUpdateRank, reply);
}
void ServerLogger::ReceiveUserInfo(const SCUserInfo& reply) {
  UserInfoQuestions.Settle(reply);
  Pass("ReceiveUserInfo", OnUserInfo, reply);
}

}  // namespace Welkor
