/*
 * Gives each message its JSON form and reads typed values out of a player's properties. A Describe
 * function names the fields once and serves both directions: SocketConnection::Send writes a
 * message through it, and the handlers bound there read one through it. The property getters share
 * Read, which starts from the caller's default and lets the JSON parser overwrite it. The list for
 * UserInfo also serves the copy that RemotePref keeps between runs.
 */
#include "sdk/server/messages.h"

#include <nlohmann/json.hpp>

#include "engine/core/utf8.h"

namespace com::welkor::sdk::message {

// ---- Properties are texts; the JSON parser reads the numbers in them

template <class T>
static T Read(const UserInfo& user, const std::string& key, T value) {
  // A missing key gives back the default without any parsing.
  auto found = user.properties.find(key);
  if (found == user.properties.end()) return value;
  // value already holds the default and the parser writes into that same variable, so a text that
  // is no T leaves the default standing. For an int, "12" gives 12, while "abc" with the default 5
  // gives 5.
  auto describe = [&value](Fields& fields) { fields("value", value); };
  JsonFields::Read({{"value", found->second}}, describe, JsonFields::Unknown::Skip);
  return value;
}

std::string UserInfo::GetProperty(const std::string& key, const std::string& def) const {
  return Read(*this, key, def);
}
int UserInfo::GetIntProperty(const std::string& key, int def) const {
  return Read(*this, key, def);
}
float UserInfo::GetFloatProperty(const std::string& key, float def) const {
  return Read(*this, key, def);
}
double UserInfo::GetDoubleProperty(const std::string& key, double def) const {
  return Read(*this, key, def);
}
bool UserInfo::GetBooleanProperty(const std::string& key, bool def) const {
  // Lower case lets "True" and "TRUE" count as well.
  std::string text = Utf8::ToLower(GetProperty(key, ""));
  // Just these two words decide. "false" wins over a default of true, while a text like "1"
  // matches neither and gives the default, as a missing property does.
  return text == "true" || (text != "false" && def);
}

// ---- Their fields

void UserInfo::Describe(Fields& fields) {
  // These quoted names are the keys both on the wire and in the stored preferences, so a renamed
  // key no longer matches what was saved under the old one.
  fields("id", id);
  fields("rank", rank);
  fields("country", country);
  fields("properties", properties);
}

void CSInitSession::Describe(Fields& fields) {
  // Without a token this is written as null, as on the first run. The order of these calls is the
  // order in the JSON text, which the test compares.
  fields("accessToken", accessToken);
  fields("platform", platform);
  fields("version", version);
  fields("timeZone", timeZone);
  fields("advertId", advertId);
  fields("remoteConfigId", remoteConfigId);
  fields("launchCount", launchCount);
  fields("packageName", packageName);
  fields("appId", appId);
  fields("properties", properties);
}

void CSGameSession::Describe(Fields& fields) {
  fields("sessionTime", sessionTime);
  fields("launchCount", launchCount);
  fields("sessionId", sessionId);
  fields("actions", actions);
}

void CSUpdateProperty::Describe(Fields& fields) {
  fields("keyValues", keyValues);
  fields("properties", properties);
}

void CSLeaderBoard::Describe(Fields& fields) {
  fields("leaderBoardId", leaderBoardId);
  fields("from", from);
  fields("to", to);
  fields("properties", properties);
}

void CSMyRank::Describe(Fields& fields) {
  fields("leaderBoardId", leaderBoardId);
  fields("above", above);
  fields("below", below);
  fields("properties", properties);
}

void CSFetchRank::Describe(Fields& fields) {
  fields("leaderBoardId", leaderBoardId);
  fields("userId", userId);
}

void CSRangeBoard::Describe(Fields& fields) {
  fields("leaderBoardId", leaderBoardId);
  fields("startScore", startScore);
  fields("startScoreInclusive", startScoreInclusive);
  fields("endScore", endScore);
  fields("endScoreInclusive", endScoreInclusive);
  fields("offset", offset);
  fields("count", count);
  fields("properties", properties);
}

void CSUserInfo::Describe(Fields& fields) {
  fields("userId", userId);
  fields("properties", properties);
}

void SCInitSession::Describe(Fields& fields) {
  fields("accessToken", accessToken);
  fields("userInfo", userInfo);
}

void SCGameSession::Describe(Fields& fields) { fields("id", id); }

void SCLeaderBoard::Describe(Fields& fields) {
  fields("userInfos", userInfos);
  fields("leaderBoardId", leaderBoardId);
}

void SCMyRank::Describe(Fields& fields) {
  fields("userInfos", userInfos);
  fields("leaderBoardId", leaderBoardId);
}

void SCRangeBoard::Describe(Fields& fields) {
  fields("userInfos", userInfos);
  fields("leaderBoardId", leaderBoardId);
  fields("offset", offset);
  fields("count", count);
}

void SCRankNotify::Describe(Fields& fields) {
  fields("rankBelowFrom", rankBelowFrom);
  fields("rankBelowTo", rankBelowTo);
  fields("below", below);
  fields("above", above);
  fields("rankAboveFrom", rankAboveFrom);
  fields("rankAboveTo", rankAboveTo);
  fields("leaderBoardId", leaderBoardId);
}

void SCUpdateRank::Describe(Fields& fields) {
  fields("id", id);
  fields("rank", rank);
  fields("total", total);
  fields("leaderBoardId", leaderBoardId);
}

void SCUserInfo::Describe(Fields& fields) {
  fields("userInfo", userInfo);
  fields("userId", userId);
}

}  // namespace com::welkor::sdk::message
