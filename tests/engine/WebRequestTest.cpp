/*
 * Sends requests through Web::Send to small servers started by the tests and checks the response
 * that comes back. Send returns at once with a response that is not done yet; WaitFor runs frames
 * until it is, and only then are status, body, headers and error compared. The cases cover
 * redirects, forms, credentials, timeouts, size limits, files and requests nobody waits for.
 */
#include "engine/platform/WebRequest.h"

#include <atomic>
#include <chrono>

#include "engine/platform/Files.h"
#include "engine/platform/TrustedRoots.h"
#include "support/EngineTest.h"
#include "support/HttpPeer.h"

namespace {

class WebRequestTest : public EngineTest {
 protected:
  // Runs frames while it waits and gives up after 60 seconds, so a request that hangs fails the
  // test instead of blocking it. The assertion leaves only this method; the calling test goes on
  // after a failure.
  void WaitFor(const Ref<const WebResponse>& response) {
    auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!response->done && std::chrono::steady_clock::now() < limit) {
      Frames(1);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(response->done);
  }
};

TEST_F(WebRequestTest, SendsWhatIsAskedAndGivesTheWholeAnswer) {
  HttpPeer peer([](const HttpPeer::Request& request) -> HttpPeer::Answer {
    if (request.target == "/moved") return {302, "", {{"Location", "/here"}}};
    if (request.target == "/refused") return {401, "who are you"};
    return {200,
            request.method + " " + request.target + " " + request.body,
            {{"X-Agent", request.headers.contains("X-Key") ? request.headers.at("X-Key") : ""}}};
  });
  auto get = Web::Send({.address = peer.Address() + "/moved"});
  auto post =
      Web::Send({.address = peer.Address() + "/post", .headers = {{"X-Key", "k"}}, .body = "a=1"});
  auto refused = Web::Send({.address = peer.Address() + "/refused"});
  auto form = Web::Send({.address = peer.Address() + "/form",
                         .form = {{.name = "log", .content = "text", .fileName = "f.log"}}});
  for (const auto& response : {get, post, refused, form}) WaitFor(response);
  EXPECT_EQ(get->body, "GET /here ");
  EXPECT_EQ(post->body, "POST /post a=1");
  // The peer sent X-Agent, but the response keeps header names in lower case.
  EXPECT_EQ(post->headers.at("x-agent"), "k");
  EXPECT_EQ(refused->status, 401);
  // An HTTP error status is an answer like others: error stays empty, and only Succeeded tells
  // that it was refused.
  EXPECT_EQ(refused->error, "");
  EXPECT_FALSE(refused->Succeeded());
  EXPECT_NE(form->body.find("filename=\"f.log\""), std::string::npos);
}

// A password is for one server, and a request that began in secret stays so.
TEST_F(WebRequestTest, NobodyIsLedAwayWithHisCredentials) {
  std::atomic<int> strangers = 0;
  HttpPeer plain([&](const HttpPeer::Request&) {
    ++strangers;
    return HttpPeer::Answer{200, "gone astray"};
  });
  const auto moved = [&](const HttpPeer::Request&) {
    // 307 asks the client to repeat the same method and body at the new address, so following it
    // would hand the password to the plain server.
    return HttpPeer::Answer{307, "", {{"Location", plain.Address() + "/else"}}};
  };
  const Certificate certificate = Certificate::Make();
  Files::Write(folder / "trusted.pem", certificate.certificate);
  // Has to be set before the request goes out, or the handshake with the self-made certificate
  // could fail before the redirect is put to the test.
  TrustedRoots::additional = folder / "trusted.pem";
  WebSocketServer secure({.answer = moved, .certificate = certificate});
  HttpPeer open(moved);
  const std::string form = "password=heather";
  auto signIn =
      Web::Send({.address = open.Address(), .headers = {{"Authorization", "game"}}, .body = form});
  auto downgraded = Web::Send({.address = secure.HttpUrl(), .body = form});
  for (const auto& response : {signIn, downgraded}) WaitFor(response);
  EXPECT_EQ(signIn->status, 307);
  // How the request ends is left open, as long as it does not succeed with the answer of the plain
  // server.
  EXPECT_FALSE(downgraded->Succeeded() && downgraded->body == "gone astray");
  EXPECT_EQ(strangers, 0);
}

TEST_F(WebRequestTest, TellsATimeoutFromOtherFailures) {
  HttpPeer peer([](const HttpPeer::Request&) { return HttpPeer::Answer{.silent = true}; });
  // Two limits run out against a silent peer, one for the request as a whole and one for the time
  // without progress. The other two requests fail for want of a listener and for an unsupported
  // scheme, and must not count as timeouts.
  auto slow = Web::Send({.address = peer.Address(), .timeout = 0.1});
  auto stalled = Web::Send({.address = peer.Address(), .longestStall = 1});
  auto nobody = Web::Send({.address = "http://127.0.0.1:1/"});
  auto forbidden = Web::Send({.address = "gopher://127.0.0.1/"});
  for (const auto& response : {slow, stalled, nobody, forbidden}) {
    WaitFor(response);
    EXPECT_FALSE(response->error.empty());
    EXPECT_EQ(response->timedOut, response == slow || response == stalled);
  }
}

TEST_F(WebRequestTest, AnAnswerWithoutEndDoesNotFillTheMemory) {
  HttpPeer peer([](const HttpPeer::Request&) {
    return HttpPeer::Answer{200, std::string(100, 'a')};
  });
  // The limit itself is still allowed: 100 bytes fit into 100, but not into 99.
  auto fits = Web::Send({.address = peer.Address(), .largestAnswer = 100});
  auto tooLarge = Web::Send({.address = peer.Address(), .largestAnswer = 99});
  WaitFor(fits);
  WaitFor(tooLarge);
  EXPECT_TRUE(fits->Succeeded());
  EXPECT_EQ(tooLarge->error, "The answer is too large");
}

TEST_F(WebRequestTest, ReadsFilesAndForgetsCancelledRequests) {
  WriteContent("a file", "text");
  HttpPeer peer([](const HttpPeer::Request&) { return HttpPeer::Answer{.silent = true}; });
  // The returned response is dropped at once and the peer never answers, so this request must not
  // hold up the file read after it.
  Web::Send({.address = peer.Address()});
  auto file = Web::Send({.address = "file://" + folder.string() + "/" + Web::Escape("a file")});
  WaitFor(file);
  EXPECT_EQ(file->body, "text");
}

}  // namespace
