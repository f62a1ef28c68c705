/*
 * Offers the game one shared client for sessions, events, player data and leaderboards on top of
 * SocketConnection. Requests return at once. Answers come back later in two ways: to a waiting
 * question of the matching kind, and to the public event of that reply type. The session fields
 * are private and sent by the client itself, so callers just add actions.
 */
#pragma once

#include "sdk/analytics/loggers.h"
#include "sdk/server/messages.h"
#include "sdk/server/questions.h"
#include "sdk/server/socket_connection.h"

namespace Welkor {

using namespace com::welkor::sdk::message;

// The client of the maker's game server: sessions, what is known about the player, leaderboards
// and events. A scene has to contain one.
class ServerLogger : public SocketConnection, public ILogger {
 public:
  static Ref<ServerLogger> Instance();

  // These are raised for each reply of their type, also when no question was waiting for it.
  Event<const SCLeaderBoard&> OnLeaderBoard;
  Event<const SCMyRank&> OnMyRank;
  Event<const SCRangeBoard&> OnRangeBoard;
  Event<const SCRankNotify&> OnRankNotify;
  Event<const SCUpdateRank&> OnUpdateRank;
  Event<const SCUserInfo&> OnUserInfo;

  // Add the question along with sending its request. A callback gets a null pointer when the
  // connection is lost first.
  Questions<SCLeaderBoard> LeaderBoardQuestions;
  Questions<SCMyRank> MyRankQuestions;
  Questions<SCUserInfo> UserInfoQuestions;

  void Log(const std::string& eventName, const LogPairs& parameters) override;
  void LogAdRevenue(const std::string& source, double revenue, const std::string& currencyCode,
                    const LogPairs& otherParameters) override;

  // Nothing is sent for empty keyValues, even if properties names some.
  void UpdateProperty(const LogPairs& keyValues, const Properties& properties = {});
  void GetLeaderBoard(int leaderBoardId, int from, int to, const Properties& properties);
  void GetMyRank(int leaderBoardId, int above, int below, const Properties& properties);
  void FetchRank(int leaderBoardId, const std::string& userId);
  void GetRangeBoard(const CSRangeBoard& range) { Send(range); }
  void GetUserInfo(const std::optional<std::string>& userId, const Properties& properties);

  void AddGameSession(const std::vector<int>& actions);

  void Describe(Fields& fields) override;
  void OnCreate() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnPause(bool isPaused) override;
  void OnFocus(bool isFocused) override;

 protected:
  // Opens a session on each connection, the first and the later ones.
  void OnServerConnect() override;

 private:
  // Its parameter type makes Register bind it to connection changes instead of a message.
  void OnConnection(ConnectionEvents event);
  void OnInitSession(const SCInitSession& reply);
  void OnGameSession(const SCGameSession& reply);
  template <class Message>
  void Pass(const char* name, Event<const Message&>& event, const Message& message);
  void ReceiveLeaderBoard(const SCLeaderBoard& reply);
  void ReceiveMyRank(const SCMyRank& reply);
  void ReceiveRangeBoard(const SCRangeBoard& reply);
  void ReceiveRankNotify(const SCRankNotify& reply);
  void ReceiveUpdateRank(const SCUpdateRank& reply);
  void ReceiveUserInfo(const SCUserInfo& reply);
  void SendGameSession();

  // Grows for as long as the client lives; each report sends all of it.
  std::vector<int> _sessionActions;
  float _sessionTime = 0;  // seconds
  // None until the server's first reply, and sent as such.
  std::optional<std::string> _sessionId;
  int _appVersion = 1, _appId = 1;
  // Names, not values: the properties to ask for when a session opens.
  std::vector<std::string> _userProperties;
};

}  // namespace Welkor
