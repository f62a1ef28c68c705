/*
 * Runs the analytics client in a test game against a local HTTP server and checks which requests
 * arrive and which settings the game then has. A Maker owns both sides: its server gives the
 * test's own reply to session requests and one fixed success reply to the rest, or 503 to
 * everything while isAway is set. Tests change those answers, often in the callback of Restart,
 * and then read the request targets. UntilReal waits for network traffic, while Seconds moves the
 * game's clock past retry delays.
 */
#include "sdk/analytics/welkor_log.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>

#include "engine/core/files.h"
#include "engine/testing/local_http_server.h"
#include "engine/testing/test_game.h"
#include "sdk/services/remote_config.h"
#include "sdk/services/welkor_sdk.h"

namespace Welkor {
namespace {

using testing::HasSubstr;
using testing::StartsWith;

// A single value gets a small letter and a list a capital one, while a plain string gets no mark.
// List items are joined by semicolons, so a semicolon inside an item has to be escaped: "a b" and
// "c;d" become a+b;c%3bd.
TEST(LogValuesTest, EveryKindHasItsMark) {
  struct {
    LogValue value;
    const char* written;
  } cases[] = {
      {5, "_i5"},
      {1.5f, "_f1.5"},
      {true, "_bTrue"},
      {int64_t{-7}, "_l-7"},
      {0.25, "_d0.25"},
      {std::vector<int>{1, 2, 3}, "_I1;2;3"},
      {std::vector<bool>{true, false}, "_BTrue;False"},
      {std::vector<double>{}, "_D"},
      {std::vector<std::string>{"a b", "c;d"}, "_Sa+b;c%3bd"},
      {"Zürich-(1)*~_.", "Z%c3%bcrich-(1)*~_."},
  };
  for (const auto& entry : cases) EXPECT_EQ(LogValues::Typed(entry.value), entry.written);
  // A repeated key keeps its first position but takes its last value, so a is "x" and still stands
  // before b.
  EXPECT_EQ(LogValues::Query({{"a", 1}, {"b", 2}, {"a", "x"}}), "a=x&b=_i2");
}

// A game and the maker's server.
struct Maker {
  // Pass away here when the very first session request has to fail, because game is already built
  // in the initializer list.
  explicit Maker(LocalHttpServer::Reply sessionReply, bool away = false)
      : isAway(away), session(std::move(sessionReply)), game(Setup()) {}

  // The requests that begin with this text.
  std::vector<std::string> Told(const char* start) const {
    // The server keeps its targets across game restarts, so counts taken from here are totals for
    // the whole test, and refused requests are among them.
    std::vector<std::string> told = server.Targets();
    std::erase_if(told, [start](const std::string& target) { return !target.starts_with(start); });
    return told;
  }

  // The order of the members matters. Setup runs while game is initialized and needs a finished
  // server, and the reply handler reads isAway and session. Destruction goes the other way, so the
  // game ends before the server it calls.
  std::atomic<bool> isAway;
  LocalHttpServer::Reply session;
  LocalHttpServer server;
  TestGame game;

 private:
  TestGame::Setup Setup() {
    server.Answer([this](const std::string& target) {
      if (isAway) return LocalHttpServer::Reply{.status = 503};
      bool isSession = target.starts_with("/session_start");
      return isSession
                 ? session
                 : LocalHttpServer::Reply{.body = R"({"status": 0, "clientData": {"level": 3}})"};
    });
    // The local setting of 70 differs from the 45 that sessions send, which shows where a value
    // came from. The spaces around the app token must not reach the requests, which are expected
    // under /abcd. Scene b holds a client that does not start by itself.
    return {.files = {
                {"a.scene.json", R"({"objects": []})"},
                {"b.scene.json", R"({"objects": [{"name": "Client", "components": [
                    {"type": "Welkor.WelkorLog", "autoStart": false}]}]})"},
                {"WelkorSdk/Welkor.WelkorConfig.json",
                 R"({"type": "Welkor.WelkorConfig", "appToken": " abcd ",
                     "attributionAppToken": "a", "analyticsAddress": ")" +
                     server.Address("") + "\"}"},
                {"WelkorSdk/Welkor.RemoteConfig.json",
                 R"({"type": "Welkor.LocalRemoteConfig", "config": {"breakAdsInterval": 70}})"},
            }};
  }
};

// The shape into which the clientData of a property reply is read.
struct Properties {
  int level = 0;
  void Describe(Fields& fields) { fields("level", level); }
};

// The first run gets only refusals, the second a session, and the third refusals again, so both
// the queue of events and the settings have to outlive a run.
TEST(WelkorLogTest, EventsWaitForTheSessionAlsoAcrossARestart) {
  Maker maker(
      {.body = R"({"status": 0, "sessionId": "s1", "configId": "c7", "dateInstall": "2026-01-01",
      "data": "{\"remoteConfig\": {\"breakAdsInterval\": 45}}"})"},
      true);
  // No session has been answered yet, so the local file decides.
  EXPECT_EQ(RemoteConfig::CONFIG()->breakAdsInterval, 70);
  WelkorSdk::LogEvent("first", {{"k", 1}});
  WelkorSdk::LogEvent("second");
  ASSERT_TRUE(maker.game.UntilReal([&] { return maker.Told("/session_start").size() >= 1; }));

  maker.isAway = false;
  maker.game.Restart();
  ASSERT_TRUE(maker.game.UntilReal([&] { return maker.Told("/log").size() == 2; }));
  std::vector<std::string> told = maker.Told("/log");
  EXPECT_THAT(told[0], StartsWith("/log/abcd/"));
  // The event's own pairs come before its name, and the integer 1 is written as _i1.
  EXPECT_THAT(told[0], HasSubstr("/log_evt?k=_i1&eventName=first"));
  EXPECT_THAT(told[1], HasSubstr("eventName=second"));
  // A kill would leave nothing on the disk to send again.
  EXPECT_TRUE(maker.game.UntilReal([&] {
    return Files::ReadText(maker.game.DataFolder() + "/preferences.json")->find("log_evt") ==
           std::string::npos;
  }));
  EXPECT_EQ(RemoteConfig::CONFIG()->breakAdsInterval, 45);
  // This request left before the reply that brought c7, so it still carries the default id.
  EXPECT_THAT(maker.Told("/session_start").back(), HasSubstr("&configId=default"));
  EXPECT_EQ(WelkorSdk::GetData(ServerConfig()).remoteConfig->breakAdsInterval, 45);
  WelkorLog::SetProperties({{"level", 3}});
  ASSERT_TRUE(maker.game.UntilReal([&] { return !maker.Told("/set/abcd").empty(); }));
  // The 3 comes from the fixed reply in Maker, not from the property set above; the server stores
  // nothing.
  int known = 0;
  WelkorLog::GetProperties<Properties>([&](const auto& reply) { known = reply.clientData.level; },
                                       {"level"});
  ASSERT_TRUE(maker.game.UntilReal([&] { return known == 3; }));
  EXPECT_THAT(maker.Told("/set/abcd").at(0), HasSubstr("?level=_i3"));
  EXPECT_THAT(maker.Told("/get/abcd").at(0), HasSubstr("?keys=_Slevel"));

  maker.isAway = true;
  maker.game.Restart();
  EXPECT_EQ(RemoteConfig::CONFIG()->breakAdsInterval, 45);  // known from before
  // The new run's request may already be in this count. The wait below then runs out without a
  // result, which is why it is not asserted; the last target is the right one either way.
  size_t asked = maker.Told("/session_start").size();
  maker.game.UntilReal([&] { return maker.Told("/session_start").size() > asked; });
  // The count is 3 because each start counts, also the first one, whose session was refused. The
  // date and the id were learned in the second run.
  EXPECT_THAT(maker.Told("/session_start").back(),
              HasSubstr("sessionCount=_i3&dateInstall=2026-01-01&configId=c7"));
  // Still the two from the second run: events that arrived are not sent again after a restart.
  EXPECT_EQ(maker.Told("/log").size(), 2u);
}

// Loading scene b replaces automatic session requests with explicit ones, and the event logged
// before the load must still be delivered.
TEST(WelkorLogTest, AClientOfASceneCanWaitWithItsSession) {
  Maker maker({.body = R"({"status": 0, "sessionId": "s1"})"}, true);
  WelkorSdk::LogEvent("early");
  ASSERT_TRUE(maker.game.UntilReal([&] { return maker.Told("/session_start").size() == 1; }));
  maker.isAway = false;
  auto load = Scenes::Load("b");
  ASSERT_TRUE(maker.game.UntilReal([&] { return load->IsDone(); }));
  // Longer than the half minute after which a refused session is otherwise asked for again.
  maker.game.Seconds(40);
  // The condition never holds, so this always waits its full time and gives an unwanted request
  // the chance to arrive.
  maker.game.UntilReal([] { return false; }, 0.05);
  EXPECT_EQ(maker.Told("/session_start").size(), 1u);
  // The second call comes while the first is under way and must not add a request: one from before
  // plus one from here makes 2.
  for (int i = 0; i < 2; ++i) WelkorLog::Instance()->SessionStart();
  EXPECT_TRUE(maker.game.UntilReal([&] { return maker.Told("/log").size() == 1; }));
  EXPECT_EQ(maker.Told("/session_start").size(), 2u);
}

TEST(WelkorLogTest, AnEventIsSentAgainUntilItHasArrived) {
  Maker maker({.body = R"({"status": 0, "sessionId": "s1"})"});
  // An answered start writes this line twice, so the session is settled before the server goes
  // away.
  ASSERT_TRUE(maker.game.UntilReal([&] { return maker.game.CountLines("data received") == 2; }));
  maker.isAway = true;
  WelkorSdk::LogEvent("late");
  // One event, two requests: the failed send is tried once more before the longer pause.
  ASSERT_TRUE(maker.game.UntilReal([&] { return maker.Told("/log").size() == 2; }));
  maker.game.UntilReal([] { return false; }, 0.05);
  maker.isAway = false;
  // The total may only grow from 2 to 3. One round delivers the event, and the other shows that it
  // is not repeated afterwards.
  for (int i = 0; i < 2; ++i) {
    maker.game.Seconds(5.1);
    maker.game.UntilReal([] { return false; }, 0.05);
  }
  EXPECT_EQ(maker.Told("/log").size(), 3u);
}

TEST(WelkorLogTest, CallsNoStoredAddressOfAnotherServer) {
  Maker maker({.body = R"({"status": 0, "sessionId": "s1"})"});
  LocalHttpServer other;
  other.Answer([](const std::string&) { return LocalHttpServer::Reply{.body = "{}"}; });
  const std::string own = maker.server.Address("");
  maker.game.Restart([&] {
    // The stored queue is a JSON list inside a JSON string. Its second entry begins with the
    // maker's address, but what follows the "@" is the real host, so comparing only the beginning
    // would accept it; substr(7) cuts off the scheme. The third entry is a full address of the
    // maker's server and the fourth a bare path, and just these two may be sent.
    Files::Write(maker.game.DataFolder() + "/preferences.json",
                 R"({"WelkorSdk.Log.queue": "[\")" + other.Address("/log/a") + R"(\", \")" + own +
                     "@" + other.Address("/log/b").substr(7) + R"(\", \")" + own +
                     R"(/log/c\", \"/log/d\"]"})");
  });
  ASSERT_TRUE(maker.game.UntilReal([&] { return maker.Told("/log").size() == 2; }));
  EXPECT_EQ(maker.Told("/log"), (std::vector<std::string>{"/log/c", "/log/d"}));
  EXPECT_TRUE(other.Targets().empty());
}

TEST(WelkorLogTest, AReplyChangesOnlyWhatItNames) {
  Maker maker({.body = R"({"status": 0, "sessionId": "s1", "configId": "c7", "dateInstall":
      "2026-01-01", "data": "{\"remoteConfig\": {\"breakAdsInterval\": 45}}"})"});
  ASSERT_TRUE(maker.game.UntilReal([&] { return maker.game.CountLines("data received") == 2; }));
  // This reply has no configId, dateInstall or data, so the values from the first one must stay.
  maker.game.Restart([&maker] { maker.session.body = R"({"status": 0, "sessionId": "s2"})"; });
  ASSERT_TRUE(maker.game.UntilReal([&] { return maker.game.CountLines("data received") == 4; }));
  // With no answer in the third run, what it knows can only come from the disk.
  maker.isAway = true;
  maker.game.Restart();
  EXPECT_EQ(RemoteConfig::CONFIG()->breakAdsInterval, 45);
  ASSERT_TRUE(maker.game.UntilReal([&] { return maker.Told("/session_start").size() == 3; }));
  EXPECT_THAT(maker.Told("/session_start").back(),
              HasSubstr("&dateInstall=2026-01-01&configId=c7"));

  // An empty list is how many servers write that they have no settings.
  maker.game.Restart([&maker] {
    maker.isAway = false;
    maker.session.body = R"({"status": 0, "sessionId": "s3", "data": "{\"remoteConfig\": []}"})";
  });
  // The refused run wrote no such line, so the sum is 2 + 2 + 0 + 2.
  ASSERT_TRUE(maker.game.UntilReal([&] { return maker.game.CountLines("data received") == 6; }));
  // Unlike a reply without data, an empty list does replace the stored 45, and the local 70 counts
  // again.
  EXPECT_EQ(RemoteConfig::CONFIG()->breakAdsInterval, 70);
}

// A session reply with status 1 names another base address. Sent back to itself, the client makes
// the first request and five more, then gives up until the next try; a file address or an empty
// one is not followed at all.
TEST(WelkorLogTest, FollowsOnlyAFewRedirects) {
  Maker maker({.status = 500});
  auto asked = [&maker] { return maker.Told("/session_start").size(); };
  ASSERT_TRUE(maker.game.UntilReal([&] { return asked() == 1; }));
  struct {
    std::string sentTo;
    size_t requests;
  } cases[] = {{maker.server.Address(""), 6}, {"file:///etc", 1}, {"", 1}};
  for (const auto& given : cases) {
    const std::string& sentTo = given.sentTo;
    const size_t requests = given.requests;
    // The totals run on through the cases: the first goes from 1 to 7 and, after the retry, to 13;
    // the second to 14 and 15; the third to 16 and 17.
    size_t expected = asked() + requests;
    maker.game.Restart(
        [&] { maker.session = {.body = R"({"status": 1, "baseUrl": ")" + sentTo + "\"}"}; });
    EXPECT_TRUE(maker.game.UntilReal([&] { return asked() == expected; })) << sentTo;
    maker.game.UntilReal([] { return false; }, 0.1);
    maker.game.Seconds(29);
    EXPECT_EQ(asked(), expected) << sentTo;
    // Together with the 29 seconds this passes the half minute, and the whole chain of requests is
    // made anew.
    maker.game.Seconds(1.1);
    EXPECT_TRUE(maker.game.UntilReal([&] { return asked() == expected + requests; })) << sentTo;
  }
}

TEST(WelkorLogTest, ARefusedSessionIsAskedForAgainAfterHalfAMinute) {
  Maker maker({.status = 500});
  ASSERT_TRUE(maker.game.UntilReal([&] { return maker.Told("/session_start").size() == 1; }));
  // Lets the refusal reach the client before the clock moves, since the half minute can only begin
  // then.
  maker.game.UntilReal([] { return false; }, 0.05);
  maker.game.Seconds(29);
  EXPECT_EQ(maker.Told("/session_start").size(), 1u);
  maker.game.Seconds(1.1);
  EXPECT_TRUE(maker.game.UntilReal([&] { return maker.Told("/session_start").size() == 2; }));
}

TEST(WelkorLogTest, TheServerCanSendItElsewhereAndSilenceIt) {
  // Declared before maker, so that its address is known for the reply and it outlives the game
  // that calls it.
  LocalHttpServer other;
  other.Answer([](const std::string& target) {
    bool isSession = target.starts_with("/new/session_start");
    return LocalHttpServer::Reply{.body = isSession ? R"({"status": 0, "sessionId": "s"})"
                                                    : R"({"status": 2})"};
  });
  Maker maker({.body = R"({"status": 1, "baseUrl": ")" + other.Address("/new") + "\"}"});
  ASSERT_TRUE(maker.game.UntilReal([&] { return other.Targets().size() == 1; }));
  ASSERT_TRUE(maker.game.UntilReal([&] { return maker.game.CountLines("data received") == 2; }));
  WelkorSdk::LogEvent("a");
  // Status 2 in the reply to event "a" turns logging off for what follows.
  ASSERT_TRUE(maker.game.UntilReal([&] { return maker.game.CountLines("log disabled") == 1; }));
  WelkorSdk::LogEvent("b");
  maker.game.UntilReal([] { return false; }, 0.05);
  // The session request and event "a"; event "b" was never sent.
  EXPECT_EQ(other.Targets().size(), 2u);
  EXPECT_TRUE(maker.Told("/log").empty());
}

}  // namespace
}  // namespace Welkor
