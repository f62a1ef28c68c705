/*
 * Tests HTTP requests and event sockets against servers on this machine, through the engine's own
 * network thread and frames. Get starts a task that stores its reply in an Answer, and Fetch waits
 * for it in real time. Two library functions are replaced for the whole program: getaddrinfo, so
 * that one host name stays silent, and curl_easy_init, so that a test can supply its own
 * certificate. Several tests end while a request is still running, which covers shutdown as well.
 */
#include <curl/curl.h>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/websocket.hpp>
#include <chrono>
#include <thread>

#include "engine/core/clock.h"
#include "engine/core/files.h"
#include "engine/core/task.h"
#include "engine/net/event_socket.h"
#include "engine/net/http_request.h"
#include "engine/net/net_worker.h"
#include "engine/scene/frame_loop.h"
#include "engine/testing/local_http_server.h"
#include "engine/testing/local_socket_server.h"
#include "engine/testing/test_game.h"

namespace {

using Reply = LocalHttpServer::Reply;

struct Answer {
  HttpReply reply;
  bool hasCome = false;
};

// hasCome is set only after co_await returns, so it stays false when the task ends first.
Task<> Get(std::string address, Answer* answer, double timeOut = 10, CancelToken token = {}) {
  answer->reply = co_await HttpRequest(address).TimeOut(timeOut).Until(token);
  answer->hasCome = true;
}

HttpReply Fetch(TestGame& game, const std::string& address, double timeOut = 10) {
  Answer answer;
  Get(address, &answer, timeOut);
  // Even a quick reply must not come within the call that asks for it.
  EXPECT_FALSE(answer.hasCome);
  EXPECT_TRUE(game.UntilReal([&] { return answer.hasCome; }, 20)) << address;
  return answer.reply;
}

}  // namespace

// Replaces the system's function: nothing answers for one host.
extern "C" int getaddrinfo(const char* host, const char* port, const addrinfo* wanted,
                           addrinfo** found) {
  if (std::string_view(host) == "silent.example") {
    // Three seconds is longer than the two that the test of silent name servers allows, so
    // anything that waits for this lookup fails it.
    std::this_thread::sleep_for(std::chrono::seconds(3));
    return EAI_AGAIN;
  }
  // RTLD_NEXT finds the library's definition behind this one; calling getaddrinfo by name would
  // recurse.
  static const auto usual =
      reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return usual(host, port, wanted, found);
}

// Lets requests trust the certificate that SSL_CERT_FILE names, as connections to a game server do
// by themselves.
extern "C" CURL* curl_easy_init() {
  static const auto usual =
      reinterpret_cast<decltype(&curl_easy_init)>(dlsym(RTLD_NEXT, "curl_easy_init"));
  CURL* handle = usual();
  // Read anew for each handle, so a test can turn trust on and off with setenv and unsetenv.
  if (const char* file = std::getenv("SSL_CERT_FILE"))
    curl_easy_setopt(handle, CURLOPT_CAINFO, file);
  return handle;
}

TEST(HttpRequest, OnlySuccessSucceeds) {
  TestGame game;
  LocalHttpServer server;
  server.Answer("/good", {.body = "hello"});
  server.Answer("/empty", {.status = 204});
  server.Answer("/bad", {.status = 500, .body = "sorry"});
  HttpReply good = Fetch(game, server.Address("/good"));
  EXPECT_TRUE(good.Succeeded());
  EXPECT_EQ(good.status, 200);
  EXPECT_EQ(good.body, "hello");
  EXPECT_TRUE(Fetch(game, server.Address("/empty")).Succeeded());
  HttpReply bad = Fetch(game, server.Address("/bad"));
  EXPECT_EQ(bad.failure, HttpFailure::Status);
  EXPECT_EQ(bad.status, 500);
  EXPECT_EQ(bad.body, "sorry");
  EXPECT_EQ(Fetch(game, server.Address("/unknown")).status, 404);
}

TEST(HttpRequest, TheAddressGoesOutAsGiven) {
  TestGame game;
  LocalHttpServer server;
  server.Answer([](const std::string&) { return Reply{}; });
  Fetch(game, server.Address("/a/../log/x y?k=_i1&f=%2b+\"\xC3\xA9&e="));
  // The dots in the path, %2b and the plus sign stay as they are; only the space, the quote and
  // the two bytes of the é are escaped.
  EXPECT_EQ(server.Targets().at(0), "/a/../log/x%20y?k=_i1&f=%2b+%22%C3%A9&e=");
}

TEST(HttpRequest, EveryFailureHasItsKind) {
  TestGame game;
  LocalHttpServer server, secret(LocalHttpServer::Kind::Untrusted);
  server.Answer("/large", {.body = std::string((1 << 20) + 1, 'x')});
  server.Answer("/round", {.status = 302, .headers = {{"Location", "/round"}}});
  server.Answer("/silent", {.never = true});
  // Promises 100 bytes and closes after fewer, which must not pass for a complete reply.
  server.Answer("/cut", {.body = R"({"price": 1)",
                         .headers = {{"Content-Length", "100"}, {"Connection", "close"}}});
  // A redirect to a file counts as Redirected, while the same address asked for directly is a
  // BadAddress.
  server.Answer("/file", {.status = 302, .headers = {{"Location", "file:///etc/hostname"}}});
  secret.Answer("/", {});
  std::string closed;
  {
    LocalHttpServer ended;
    closed = ended.Address();
  }
  struct {
    std::string address;
    HttpFailure failure;
    double limit = 20;  // seconds
  } cases[] = {
      {server.Address("/large"), HttpFailure::TooLarge},
      {server.Address("/round"), HttpFailure::Redirected},
      {server.Address("/silent"), HttpFailure::TimedOut, 1},
      {server.Address("/cut"), HttpFailure::NoConnection},
      {server.Address("/file"), HttpFailure::Redirected},
      {secret.Address("/"), HttpFailure::NotTrusted},
      {closed, HttpFailure::NoConnection},
      {"file:///etc/hostname", HttpFailure::BadAddress},
      {"", HttpFailure::BadAddress},
  };
  for (const auto& entry : cases)
    EXPECT_EQ(Fetch(game, entry.address, entry.limit).failure, entry.failure) << entry.address;
}

TEST(Net, ASecretNeedsATrustedCertificateOfThisServerAndStaysSecret) {
  LocalHttpServer open, secret(LocalHttpServer::Kind::Untrusted);
  open.Answer("/", {.body = "for everybody"});
  secret.Answer("/", {.body = "secret"});
  secret.Answer("/out", {.status = 302, .headers = {{"Location", open.Address()}}});
  auto byName = [&secret](std::string_view target) {
    std::string address = secret.Address(target);
    return address.replace(address.find("127.0.0.1"), 9, "localhost");
  };
  for (bool isTrusted : {false, true}) {
    TestGame game;
    const std::string file = game.DataFolder() + "/certificate";
    if (isTrusted) {
      Files::Write(file, secret.Certificate());
      ::setenv("SSL_CERT_FILE", file.c_str(), 1);
    }
    EXPECT_EQ(Fetch(game, byName("/")).body, isTrusted ? "secret" : "");
    EXPECT_EQ(Fetch(game, secret.Address("/")).failure, HttpFailure::NotTrusted);
    EXPECT_EQ(Fetch(game, byName("/out")).failure,
              isTrusted ? HttpFailure::Redirected : HttpFailure::NotTrusted);
    for (const std::string& address : {byName("/game"), secret.Address("/game")}) {
      EventSocket socket(address);
      bool hasFailed = false;
      socket.failed.Add(nullptr, [&hasFailed](std::string) { hasFailed = true; });
      socket.Open();
      EXPECT_TRUE(game.UntilReal([&] { return hasFailed; }));
    }
    ::unsetenv("SSL_CERT_FILE");
  }
  // The game server's address was asked for only where it is trusted.
  const std::vector<std::string> targets = secret.Targets();
  // A refused certificate ends the connection before a target is sent, so the three are /, /out
  // and /game, each by name in the trusted round.
  ASSERT_EQ(targets.size(), 3u);
  EXPECT_TRUE(targets[2].starts_with("/game"));
}

TEST(HttpRequest, FollowsFiveRedirects) {
  TestGame game;
  LocalHttpServer server;
  // The number in the target counts down: /5 leads to /4 and on to /0, which makes five redirects.
  // /6 would need a sixth.
  server.Answer([](const std::string& target) {
    int left = std::stoi(target.substr(1));
    if (left == 0) return Reply{.body = "there"};
    return Reply{
        .status = 301, .body = "moved", .headers = {{"Location", "/" + std::to_string(left - 1)}}};
  });
  EXPECT_EQ(Fetch(game, server.Address("/5")).body, "there");
  EXPECT_EQ(Fetch(game, server.Address("/6")).failure, HttpFailure::Redirected);
}

TEST(HttpRequest, ASilentServerHoldsUpNoFrame) {
  TestGame game;
  LocalHttpServer server;
  server.Answer("/", {.never = true});
  Answer answer;
  Get(server.Address(), &answer, 1);
  Stopwatch all;
  double longest = 0;
  // The eight seconds keep a lost reply from hanging the test. A request that blocked the game
  // would show as one frame of about a second, twice the allowed 0.5.
  while (!answer.hasCome && all.Seconds() < 8) {
    Stopwatch frame;
    game.Frame();
    longest = std::max(longest, frame.Seconds());
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  EXPECT_EQ(answer.reply.failure, HttpFailure::TimedOut);
  EXPECT_GE(all.Seconds(), 1);
  EXPECT_LT(longest, 0.5);
}

TEST(HttpRequest, ASilentNameServerDelaysNoOtherRequest) {
  // Started outside the block, so that the time to stop the engine counts too.
  const Stopwatch all;
  {
    TestGame game;
    LocalHttpServer server;
    server.Answer("/", {});
    EXPECT_EQ(Fetch(game, "http://silent.example", 0.1).failure, HttpFailure::TimedOut);
    EXPECT_TRUE(Fetch(game, server.Address()).Succeeded());
    Answer last;
    Get("http://silent.example", &last);  // still on its way when the engine stops
    // The condition never holds, so this runs the game for 0.1 seconds and the lookup gets under
    // way.
    game.UntilReal([] { return false; }, 0.1);
  }
  EXPECT_LT(all.Seconds(), 2);
}

TEST(HttpRequest, NoReplyComesAfterCancellingOrToADeadOwner) {
  class Asker : public Component {
   public:
    Task<> Ask(std::string address, bool* hasCome) {
      co_await HttpRequest(address);
      *hasCome = true;
    }
  };
  TestGame game;
  LocalHttpServer server;
  server.Answer("/", {});
  CancelToken token;
  Answer cancelled, last;
  bool hasCome = false;
  Get(server.Address(), &cancelled, 10, token.Token());
  Ref<SceneObject> object = SceneObject::Create("Asker");
  object->Add<Asker>()->Ask(server.Address(), &hasCome);
  // No frame is run between asking and these two calls, so neither reply has reached its task yet.
  // The third request is sent last; by the time its reply is there, the first two have had their
  // chance.
  token.Cancel();
  DestroyNow(object);
  Get(server.Address(), &last);
  EXPECT_TRUE(game.UntilReal([&] { return last.hasCome; }));
  EXPECT_FALSE(cancelled.hasCome);
  EXPECT_FALSE(hasCome);
  Get(server.Address(), &last);  // still on its way when the engine stops
}

// While open connections say goodbye, the network's thread still does what is due.
TEST(HttpRequest, ATimeOutMayBeDueWhileTheEngineStops) {
  // Never leaves the worker, so the stop takes the full goodbye time of 300 milliseconds.
  struct SlowToClose : NetCloser {
    void CloseSoon() override {}
  };
  LocalHttpServer server;
  server.Answer("/", {.never = true});
  TestGame game;
  Answer last;
  Get(server.Address(), &last, 0.05);
  NetWorker& worker = NetWorker::Get();
  // The request falls due after 50 milliseconds while this work holds up the worker's thread for
  // 200, so its timeout is still waiting when the engine stops. There is nothing to compare: the
  // test passes when the engine ends without a crash or a hang.
  worker.Post([&worker] {
    worker.Join(std::make_shared<SlowToClose>());
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
  });
}

TEST(HttpRequest, GoesOnWhileTheGameIsSuspended) {
  TestGame game;
  LocalHttpServer server;
  server.Answer("/", {});
  FrameLoop::Suspend(SceneObject::Create("Overlay"));
  EXPECT_TRUE(Fetch(game, server.Address()).Succeeded());
}

TEST(EventSocket, DisconnectsFromAServerThatNeverReads) {
  using boost::asio::ip::tcp;
  TestGame game;
  boost::asio::io_context context;
  tcp::acceptor acceptor(context, {boost::asio::ip::address_v4::loopback(), 0});
  // Set on the acceptor, so that the accepted connection inherits it. With nobody reading, what
  // the client sends in answer to the pings soon fills the buffers.
  acceptor.set_option(tcp::acceptor::receive_buffer_size(4096));  // soon full
  std::thread server([&acceptor] {
    boost::beast::websocket::stream<tcp::socket> line(acceptor.accept());
    line.accept();
    const std::string ping = "2" + std::string(100, '.');
    boost::system::error_code error;
    while (!error) line.write(boost::asio::buffer(ping), error);
  });
  EventSocket socket("http://127.0.0.1:" + std::to_string(acceptor.local_endpoint().port()));
  std::string reason;
  socket.failed.Add(nullptr, [&reason](std::string why) { reason = why; });
  socket.Open();
  EXPECT_TRUE(game.UntilReal([&] { return !reason.empty(); }, 20));
  EXPECT_EQ(reason, "the server reads nothing");
  // The server's loop ends only at a write error, so the connection has to be gone before join.
  socket.Close();
  server.join();
}

TEST(EventSocket, WorksWithAnIndependentServer) {
  TestGame game;
  LocalSocketServer server;
  int connects = 0, disconnects = 0;
  // Asked at each connect: the first sends session a b&0, which is escaped to a%20b%260, the
  // second a b&1.
  EventSocket socket(server.Address(), [&] {
    return EventSocket::Query{{"session", "a b&" + std::to_string(connects)}};
  });
  EXPECT_FALSE(socket.Emit("early", "{}"));
  std::vector<std::string> received;
  socket.connected.Add(nullptr, [&] { ++connects; });
  socket.disconnected.Add(nullptr, [&](std::string) { ++disconnects; });
  socket.On("rank").Add(nullptr, [&](const EventSocket::Arguments& arguments) {
    received.push_back(arguments.at(0));
  });
  socket.Open();
  ASSERT_TRUE(game.UntilReal([&] { return connects == 1; }, 20));
  EXPECT_FALSE(socket.SocketId().empty());
  EXPECT_TRUE(game.UntilReal([&] { return server.CountLines("session=a%20b%260") == 1; }));

  EXPECT_TRUE(socket.Emit("log", R"({"event":"Zürich","n":1.5})"));
  EXPECT_TRUE(game.UntilReal([&] { return server.CountLines(R"(["log",{"event":"Z)") == 1; }));

  // Broken packets are dropped and logged, and the connection stays.
  server.Tell(R"(["raw", "2[\"rank\", {"])");
  server.Tell(R"(["raw", "9"])");
  // Nested 80000 deep, which would exhaust the stack of a parser that recurses without a limit.
  std::string deep(80000, '['), end(80000, ']');
  server.Tell(R"(["raw", "2[\"rank\",)" + deep + end + R"(]"])");
  server.Tell(R"(["emit", "unheard", 1])");
  server.Tell(R"(["emit", "rank", {"score": 12345678901234}])");
  // Packets arrive in order, so once rank is here the ones before it have been dealt with. The
  // three raw ones count as dropped; the event that nobody listens to does not.
  ASSERT_TRUE(game.UntilReal([&] { return !received.empty(); }));
  EXPECT_EQ(received.at(0), R"({"score":12345678901234})");
  EXPECT_EQ(game.CountLines("dropped"), 3);

  // The server drops silent clients after two seconds; the game hangs for three.
  std::this_thread::sleep_for(std::chrono::seconds(3));
  // No frame has run meanwhile, so the connection must have been kept alive without the game's
  // main thread.
  game.Frame();
  EXPECT_TRUE(socket.IsConnected());
  EXPECT_EQ(server.CountLines("disconnect"), 0);

  int port = server.Port();
  server.Stop();
  ASSERT_TRUE(game.UntilReal([&] { return disconnects == 1; }));
  EXPECT_FALSE(socket.Emit("log", "{}"));
  // On the same port, so that the socket finds it again by itself.
  LocalSocketServer again(port);
  ASSERT_TRUE(game.UntilReal([&] { return connects == 2; }, 20));
  // Time for a mistaken second reconnect to show.
  game.UntilReal([] { return false; }, 1.5);
  EXPECT_EQ(connects, 2);
  EXPECT_EQ(again.CountLines("[\"connect\""), 1);
  EXPECT_EQ(again.CountLines("session=a%20b%261"), 1);
  socket.Close();
  EXPECT_TRUE(game.UntilReal([&] { return again.CountLines("disconnect") == 1; }));
}
