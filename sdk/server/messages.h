/*
 * Declares the data exchanged with the game server as plain structs. In the CS and SC structs,
 * EventIO picks the socket event and Describe lists the JSON keys, so SocketConnection can send or
 * receive them without a case for each. A request and its reply are tied by an equal EventIO, such
 * as my_rank for CSMyRank and SCMyRank, and not by a number in the message. Field defaults matter,
 * because a key that a reply leaves out keeps them.
 */
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/json_fields.h"

// The messages between the game and the maker's game server. CS goes to the server, SC comes from
// it; EventIO is the name of the event that carries it, the fields are its JSON.
namespace com::welkor::sdk::message {

using Properties = std::optional<std::vector<std::string>>;  // names of the wanted properties

// A player as the server describes one. Property values stay texts here whatever they mean; the
// getters convert them on each call and change nothing.
struct UserInfo {
  std::string id;
  int rank = 0;
  std::string country;
  std::map<std::string, std::string> properties;

  // The default when there is no such property, or its text is of another kind.
  std::string GetProperty(const std::string& key, const std::string& def) const;
  int GetIntProperty(const std::string& key, int def) const;
  float GetFloatProperty(const std::string& key, float def) const;
  double GetDoubleProperty(const std::string& key, double def) const;
  bool GetBooleanProperty(const std::string& key, bool def) const;
  template <class T>
  T GetObjectProperty(const std::string& key, T def) const {
    // Parsing goes into a fresh object, so a text that fails halfway can't return a mix of read
    // values and defaults. One reported problem is enough to return def; keys that T doesn't
    // describe are skipped.
    T read{};
    auto found = properties.find(key);
    bool isRead =
        found != properties.end() &&
        JsonFields::ReadText(found->second, JsonFields::Describing(read), JsonFields::Unknown::Skip)
            .empty();
    return isRead ? read : def;
  }

  void Describe(Fields& fields);
};

// ServerLogger fills this with designated initializers, which C++ wants in the order of
// declaration, so moving a field here can break that call.
struct CSInitSession {
  static constexpr char EventIO[] = "init_session";
  std::optional<std::string> accessToken;  // from the last session
  // OnServerConnect doesn't set this, so the default is what gets sent.
  int platform = 4;
  int version = 0;
  std::string timeZone;
  std::string advertId;
  int remoteConfigId = 0;
  int launchCount = 0;
  std::string packageName;
  int appId = 0;
  Properties properties;

  void Describe(Fields& fields);
};

struct CSGameSession {
  static constexpr char EventIO[] = "game_session";
  float sessionTime = 0;  // seconds
  int launchCount = 0;
  std::optional<std::string> sessionId;  // the last one the server gave
  std::vector<int> actions;

  void Describe(Fields& fields);
};

struct CSUpdateProperty {
  static constexpr char EventIO[] = "update_property";
  // Texts, even where the caller's LogPairs held numbers.
  std::map<std::string, std::string> keyValues;
  Properties properties;

  void Describe(Fields& fields);
};

// GetLeaderBoard fills this by position. from and to are both int, so swapping them here would
// still compile and exchange their values.
struct CSLeaderBoard {
  static constexpr char EventIO[] = "leader_board";
  int leaderBoardId = 0;
  int from = 0;
  int to = 0;
  Properties properties;

  void Describe(Fields& fields);
};

// Also filled by position: GetMyRank with 3, 2 and 1 goes out as leaderBoardId 3, above 2, below
// 1.
struct CSMyRank {
  static constexpr char EventIO[] = "my_rank";
  int leaderBoardId = 0;
  int above = 0;
  int below = 0;
  Properties properties;

  void Describe(Fields& fields);
};

struct CSFetchRank {
  static constexpr char EventIO[] = "fetch_rank";
  int leaderBoardId = 0;
  std::string userId;

  void Describe(Fields& fields);
};

struct CSRangeBoard {
  static constexpr char EventIO[] = "range_board";
  int leaderBoardId = 0;
  // The caller fills this struct itself, and both inclusive flags stay false unless it sets them.
  double startScore = 0;
  bool startScoreInclusive = false;
  double endScore = 0;
  bool endScoreInclusive = false;
  int offset = 0;
  int count = 0;
  Properties properties;

  void Describe(Fields& fields);
};

struct CSUserInfo {
  static constexpr char EventIO[] = "user_info";
  std::optional<std::string> userId;  // none: the player
  Properties properties;

  void Describe(Fields& fields);
};

struct SCInitSession {
  static constexpr char EventIO[] = "init_session";
  // Stays empty when the reply is an error such as {"error": "busy"}, which ServerLogger takes as
  // no session.
  std::string accessToken;
  UserInfo userInfo;

  void Describe(Fields& fields);
};

struct SCGameSession {
  static constexpr char EventIO[] = "game_session";
  std::string id;

  void Describe(Fields& fields);
};

struct SCLeaderBoard {
  static constexpr char EventIO[] = "leader_board";
  std::vector<UserInfo> userInfos;
  int leaderBoardId = 0;

  void Describe(Fields& fields);
};

struct SCMyRank {
  static constexpr char EventIO[] = "my_rank";
  std::vector<UserInfo> userInfos;
  int leaderBoardId = 0;

  void Describe(Fields& fields);
};

struct SCRangeBoard {
  static constexpr char EventIO[] = "range_board";
  std::vector<UserInfo> userInfos;
  int leaderBoardId = 0;
  int offset = 0;
  int count = 0;

  void Describe(Fields& fields);
};

// The neighbours of a player whose rank has changed.
struct SCRankNotify {
  static constexpr char EventIO[] = "rank_notify";
  // 64 bits wide, while UserInfo::rank is an int, so copying one of these into it could lose the
  // upper part.
  int64_t rankBelowFrom = 0, rankBelowTo = 0;
  // Either can be absent; test it before reading.
  std::optional<UserInfo> below, above;
  int64_t rankAboveFrom = 0, rankAboveTo = 0;
  int leaderBoardId = 0;

  void Describe(Fields& fields);
};

struct SCUpdateRank {
  static constexpr char EventIO[] = "update_rank";
  std::string id;
  int64_t rank = 0;
  int64_t total = 0;
  int leaderBoardId = 0;

  void Describe(Fields& fields);
};

struct SCUserInfo {
  static constexpr char EventIO[] = "user_info";
  UserInfo userInfo;
  // Tells whose data was asked for. In the test, a reply with an empty userId settles the question
  // that was asked without one.
  std::string userId;

  void Describe(Fields& fields);
};

}  // namespace com::welkor::sdk::message
