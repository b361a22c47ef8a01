/*
 * Runs the HTTP client against servers inside the test process and checks answers, failures,
 * cancelling and downloads. A handler turns a request into a response, Send or Download gives a
 * task, and Await waits for its result or throws its error. An answer with an error status is a
 * normal result for Send but a failure for Download.
 */
#include <chrono>
#include <filesystem>

#include "engine/files/Files.h"
#include "engine/io/HttpClient.h"
#include "engine/testing/Await.h"
#include "engine/testing/LocalHttpServer.h"
#include "engine/testing/TemporaryFolder.h"

namespace engine {
namespace {

using namespace std::string_literals;

// A 401 comes back as a response with its body, not as an exception. Header names are found in any
// case, and the blanks around " token " are cut off.
TEST(HttpClient, GivesEveryAnswerAsItIs) {
  // Overwritten by each request, so the checks of the login request must come before the next
  // Send.
  HttpRequest seen;
  LocalHttpServer server([&](const HttpRequest& request) -> HttpResponse {
    seen = request;
    // The body contains zero bytes, so it needs the s suffix; a plain literal would end at the
    // first of them. The client has to unpack it because of the Content-Encoding header.
    if (request.url == "/packed")
      return {200,
              "\x1f\x8b\x08\0\0\0\0\0\x02\x03\x2b\x48\x4c\xce\x4e\x4d\x51\x28\x40\xa6\0\xe6\x91\x8b\x05\x14\0\0\0"s,
              {},
              {{"Content-Encoding", "gzip"}}};
    return {401, "who are you?", {}, {{"X-Reason", " token "}}};
  });
  const HttpResponse refused = Await(HttpClient().Send(
      HttpRequest::PostJson(server.Url("/login"), "{}", {{"Authorization", "a.b=="}, {"REQ-ID", ""}})));
  EXPECT_EQ(refused.StatusName(), "Unauthorized");
  EXPECT_FALSE(refused.IsSuccess());
  EXPECT_EQ(refused.body, "who are you?");
  EXPECT_EQ(refused.requestUrl, server.Url("/login"));
  EXPECT_EQ(*refused.Header("x-reason"), "token");
  // Wraps the received headers in a response just to use its Header lookup.
  const HttpResponse received{0, "", "", seen.headers};
  EXPECT_EQ(seen.method + seen.url + seen.body, "POST/login{}");
  EXPECT_EQ(*received.Header("authorization"), "a.b==");
  EXPECT_EQ(*received.Header("REQ-ID"), "");
  EXPECT_EQ(*received.Header("Content-Type"), "application/json; charset=utf-8");
  EXPECT_EQ(*received.Header("Accept-Encoding"), "gzip");

  EXPECT_EQ(Await(HttpClient().Send({"GET", server.Url("/packed")})).body, "packed packed packed");
  // The two requests came from two HttpClient objects and still shared one connection.
  EXPECT_EQ(server.Connections(), 1);
}

// Failures of different kinds all end in HttpError: a self-signed certificate, a body one byte
// above 64 MiB, a scheme other than HTTP, a port where nobody should listen, and header values
// with a line break or a zero byte.
TEST(HttpClient, FailsWithoutAnAnswer) {
  const auto accept = [](const HttpRequest&) { return HttpResponse{200}; };
  LocalHttpServer untrusted(accept, LocalHttpServer::Security::SelfSigned);
  LocalHttpServer trusted(accept);
  LocalHttpServer huge([](const HttpRequest&) { return HttpResponse{200, std::string((64 << 20) + 1, 'x')}; });
  const HttpRequest cases[] = {{"GET", untrusted.Url()},
                               {"GET", huge.Url()},
                               {"GET", "file:///etc/passwd"},
                               {"GET", "http://127.0.0.1:1/"},
                               {"GET", trusted.Url(), {{"A", "b\nInjected: c"}}},
                               {"GET", trusted.Url(), {{"A", "b\0c"s}}}};
  for (const HttpRequest& request : cases) EXPECT_THROW(Await(HttpClient().Send(request)), HttpError) << request.url;
  // The header values were refused before a connection was opened.
  EXPECT_EQ(trusted.Connections(), 0);
}

// The token ends the request after 50 ms, and the limit of 150 ms leaves some room for slow
// machines. The second Send gets a token that is cancelled already and must fail as well.
TEST(HttpClient, EndsWithItsToken) {
  LocalHttpServer silent([](const HttpRequest&) { return HttpResponse{}; });
  CancelSource cancel;
  cancel.CancelAfter(50);
  const auto start = std::chrono::steady_clock::now();
  EXPECT_THROW(Await(HttpClient().Send({"GET", silent.Url()}, cancel.Token())), TaskCancelled);
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(150));
  EXPECT_THROW(Await(HttpClient().Send({"GET", silent.Url()}, cancel.Token())), TaskCancelled);

  const Task<HttpResponse> waiting = HttpClient().Send({"GET", silent.Url()});
  // Reaches the request although the HttpClient that started it is already destroyed. The state is
  // read without waiting, so it must be set by the time this returns.
  HttpClient::CancelAll();
  EXPECT_EQ(waiting.State(), TaskState::Cancelled);
}

TEST(HttpClient, DownloadsOnlyTheExpectedFile) {
  TemporaryFolder folder;
  const std::string content(300'000, 'x');
  LocalHttpServer server([&](const HttpRequest& request) {
    return HttpResponse{request.url == "/missing" ? 404 : 200, content};
  });
  uint64_t done = 0;
  HttpDownload download;
  download.url = server.Url("/pack");
  download.file = "content/pack";
  download.size = content.size();
  download.sha256 = Sha256::Of(BytesOf(content));
  download.progress = [&](uint64_t d, uint64_t) { done = d; };
  // Each copy differs from the good download in one point: the address, a size of 299,999 or
  // 300,001, or a single bit of the hash.
  HttpDownload missing = download, longer = download, shorter = download, other = download;
  missing.url = server.Url("/missing");
  longer.size -= 1;
  shorter.size += 1;
  other.sha256[0] ^= 1;
  for (const HttpDownload& wrong : {missing, longer, shorter, other})
    EXPECT_THROW(Await(HttpClient().Download(wrong)), HttpError);
  // Failed downloads may create the folder but must leave no partial file. This has to be checked
  // before the good download puts its file there.
  EXPECT_TRUE(std::filesystem::is_empty(folder.Path() + "/content"));

  Await(HttpClient().Download(download));
  EXPECT_EQ(done, content.size());
  EXPECT_EQ(ReadText(folder.Path(), "content/pack"), content);
}

}  // namespace
}  // namespace engine
