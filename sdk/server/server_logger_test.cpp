/*
 * Plays whole runs of a game against a local socket server that records what it receives and sends
 * replies on command. The tests wait for a recorded line or a log line before going on, because
 * messages travel while the game keeps running. They cover the session and what is remembered of
 * it, the pairing of answers with questions, and the rule that there is one client.
 */
#include "sdk/server/server_logger.h"

#include <gtest/gtest.h>

#include "engine/core/files.h"
#include "engine/core/preferences.h"
#include "engine/testing/local_socket_server.h"
#include "engine/testing/test_game.h"
#include "sdk/server/remote_pref.h"
#include "sdk/services/welkor_sdk.h"

namespace Welkor {
namespace {

// A game whose one scene holds just the client. The address is put into the scene text, since it
// belongs to the server created for that test.
TestGame::Setup GameFor(const LocalSocketServer& server) {
  return {
      .files = {{"a.scene.json",
                 R"({"objects": [{"name": "Server", "components": [{"type": "Welkor.ServerLogger",
                        "userProperties": ["level"], "serverAddress": ")" +
                     server.Address() + "\"}]}]}"},
                {"WelkorSdk/Welkor.WelkorConfig.json",
                 R"({"type": "Welkor.WelkorConfig", "attributionAppToken": "a",
                        "preferencesKey": "Tz5nW0aQx3LkV8yR1mJc"})"}}};
}

TEST(ServerLoggerTest, KeepsASessionAndAnswersQuestions) {
  LocalSocketServer server;
  TestGame game(GameFor(server));
  ASSERT_TRUE(game.UntilReal([&] { return server.CountLines("[\"init_session\"") == 1; }, 20));
  // On a first run no token is stored, and platform has its default.
  EXPECT_EQ(server.CountLines(R"({"accessToken":null,"platform":4,)"), 1);
  EXPECT_EQ(
      server.CountLines(
          R"("launchCount":1,"packageName":"keyfield.game","appId":1,"properties":["level"])"),
      1);

  server.Tell(R"(["emit", "init_session", {"accessToken": "secret-token", "userInfo": )"
              R"({"id": "u1", "properties": {"level": "12", "name": "abc"}}}])");
  ASSERT_TRUE(game.UntilReal([] { return RemotePref::Instance().AccessToken == "secret-token"; }));
  // "12" reads as a number; "abc" doesn't, so the default 5 comes back.
  EXPECT_EQ(RemotePref::Instance().UserInfo->GetIntProperty("level", 0), 12);
  EXPECT_EQ(RemotePref::Instance().UserInfo->GetIntProperty("name", 5), 5);

  // After an error the player keeps the old identity.
  server.Tell(R"(["emit", "init_session", {"error": "busy"}])");
  // The reply changes nothing that could be waited for, so the warning in the log shows that it
  // has arrived.
  ASSERT_TRUE(game.UntilReal([&] { return game.CountLines("opened no session") == 1; }));
  EXPECT_EQ(RemotePref::Instance().AccessToken, "secret-token");
  EXPECT_EQ(RemotePref::Instance().UserInfo->id, "u1");

  // Starts at -1 so that an empty reply, which would give 0, can't be taken for no reply.
  int total = -1;
  WelkorSdk::GetNearbyMyRank(
      ServerLogger::Instance(), 3, 2, 1, {"level"},
      [&](const SCMyRank* reply) { total = static_cast<int>(reply->userInfos.size()); });
  // Checks the mapping of 3, 2, 1 to board, above and below. Once the request is recorded, the
  // reply can follow.
  ASSERT_TRUE(game.UntilReal([&] {
    return server.CountLines(R"(["my_rank",{"leaderBoardId":3,"above":2,"below":1)") == 1;
  }));
  server.Tell(
      R"(["emit", "my_rank", {"userInfos": [{"id": "a"}, {"id": "b"}], "leaderBoardId": 3}])");
  ASSERT_TRUE(game.UntilReal([&] { return total == 2; }));

  ServerLogger::Instance()->LogAdRevenue("mediation", 0.5, "USD", {{"unit", "u"}});
  // Parameters travel as texts, hence the quotes around 0.5.
  ASSERT_TRUE(game.UntilReal([&] { return server.CountLines(R"("revenue":"0.5")") == 1; }));
  // Thrown while the texts are collected, so before anything is sent.
  EXPECT_THROW(ServerLogger::Instance()->Log("x", {{"a", 1}, {"a", 2}}), std::invalid_argument);
  // Pausing sends the report and resuming doesn't, so exactly one is expected.
  Application::SetPaused(true);
  Application::SetPaused(false);
  ASSERT_TRUE(game.UntilReal([&] { return server.CountLines("[\"game_session\"") == 1; }));

  // The token comes back in the next run, but can't be read on the disk.
  game.Restart([&] {
    // Read during the restart, when the first run has written its preferences. Neither the name of
    // the entry nor the token may show up in the file as plain text.
    std::string stored = Files::ReadText(game.DataFolder() + "/preferences.json").value_or("");
    EXPECT_EQ(stored.find("remote_pref"), std::string::npos);
    EXPECT_EQ(stored.find("secret-token"), std::string::npos);
  });
  ASSERT_TRUE(game.UntilReal(
      [&] { return server.CountLines(R"("accessToken":"secret-token")") == 1; }, 20));
  // The server's record spans both runs; the stored count of 1 has gone up to 2.
  EXPECT_EQ(server.CountLines(R"("launchCount":2)"), 1);
}

TEST(ServerLoggerTest, AnAnswerGoesOnceToTheOneWhoAsked) {
  LocalSocketServer server;
  TestGame game(GameFor(server));
  ASSERT_TRUE(game.UntilReal([&] { return server.CountLines("[\"init_session\"") == 1; }, 20));
  // Each callback adds its letter, the userId of the reply or "none", and a space, so the text
  // shows who heard what and in which order.
  std::string heard;
  auto ask = [&heard](const Ref<Object>& asker, std::optional<std::string> userId, char name) {
    WelkorSdk::GetUserInfo(asker, userId, {}, [&heard, name](const SCUserInfo* reply) {
      heard += name + (reply ? reply->userId : "none") + " ";
    });
  };
  auto answer = [&](const std::string& userId) {
    // Each user_info reply is logged, also one that nobody asked for, and after its question is
    // settled. A higher count therefore means that this reply is done.
    int before = game.CountLines("ReceiveUserInfo");
    server.Tell(R"(["emit", "user_info", {"userId": ")" + userId + "\"}]");
    return game.UntilReal([&] { return game.CountLines("ReceiveUserInfo") > before; });
  };
  Ref<Object> stays = ServerLogger::Instance();
  Ref<SceneObject> leaves = SceneObject::Create("Closed screen");
  ask(stays, "u1", 'a');
  ask(stays, "u2", 'b');
  ask(stays, "u1", 'c');
  ask(leaves, "u3", 'd');
  ask(stays, std::nullopt, 'e');
  // The asker of u3 goes before its answer comes, so d must never be heard.
  DestroyNow(leaves);
  // u2 goes to b. The first u1 goes to a, who asked before c. u3 finds its asker gone, and the
  // empty id answers e. The second u2 has no question left, the next u1 goes to c, and the last
  // one to nobody.
  for (const char* userId : {"u2", "u1", "u3", "", "u2", "u1", "u1"}) ASSERT_TRUE(answer(userId));
  EXPECT_EQ(heard, "bu2 au1 e cu1 ");

  // This callback throws when the connection drops. It was asked before f, so f still hearing
  // "none" shows that one failing asker doesn't stop the others.
  WelkorSdk::GetMyUserInfo(stays, {}, [](const SCUserInfo*) { throw std::runtime_error("lost"); });
  ask(stays, "u4", 'f');
  game.ExpectError("lost");
  server.Tell(R"(["drop"])");
  ASSERT_TRUE(game.UntilReal([&] { return heard.ends_with("fnone "); }));
}

TEST(ServerLoggerTest, ASceneEnteredTwiceHasOneClient) {
  LocalSocketServer server;
  TestGame game(GameFor(server));
  ASSERT_TRUE(game.UntilReal([&] { return server.CountLines("[\"connect\"") == 1; }, 20));
  // Enters the same scene again, which creates a second client beside the surviving one.
  std::shared_ptr<SceneLoad> load = Scenes::Load(0);
  ASSERT_TRUE(game.UntilReal([&] { return load->IsDone(); }));
  // The condition is never met, so this just lets the game run on for a while, in which a second
  // client would have had time to connect.
  game.UntilReal([] { return false; }, 0.3);
  EXPECT_EQ(Scenes::FindAll<ServerLogger>().size(), 1u);
  EXPECT_EQ(server.CountLines("[\"connect\""), 1);
}

}  // namespace
}  // namespace Welkor
