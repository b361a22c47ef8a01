/*
 * Plays the web services with prepared answers: Respond records a request and picks the next
 * answer for its address, while the constructor connects a real sender and its events to that
 * server. The answers and posts are shared with the server's threads, so they are touched only
 * under _mutex. Tests set their answers before they send, and LogIn clears the posts so that a
 * test sees its own requests.
 */
#include "SenderFixture.h"

#include "engine/base/Encoding.h"
#include "engine/types/EnumInfo.h"
#include "meta/api/RequestFailedEventArgs.h"
#include "net/Register.h"

namespace net {

SenderFixture::SenderFixture() {
  RegisterConfigVars(vars);
  vars.Get("network.sender.everywhere_available_url")->SetValue(_server.Url("/everywhere"));
  Answer("/everywhere", {{200}});
  events.Subscribe<core::CommonNetworkProblemEventArgs>(
      [this](const auto& args) { problems.push_back(engine::EnumText(args.Type)); }, this);
  events.Subscribe<meta::RequestFailedEventArgs>([this](const auto&) { ++failedRequests; }, this);
  MakeSender();
  // The sender ticks first, so events that it publishes are delivered in the same frame. The
  // optional is read anew at each tick, so a sender replaced by MakeSender is ticked from then on.
  _ticking = frames.Host().Attach(engine::FrameStep::Tick, "sender", [this] {
    sender->Tick();
    events.ProcessEvents(0);
  });
}

void SenderFixture::MakeSender(bool isSessionServer) {
  // emplace destroys the earlier sender before it builds the new one, so the four interface
  // pointers are set again.
  sender.emplace(httpApi, types, _server.Url("/auth-service/"), isSessionServer, events);
  auth = &*sender;
  metaService = &*sender;
  matchmaking = &*sender;
  market = &*sender;
}

void SenderFixture::Answer(std::string url, std::deque<engine::HttpResponse> answers) {
  const std::lock_guard lock(_mutex);
  // Replaces whatever was left of the address's earlier answers; nothing is appended.
  _answers[std::move(url)] = std::move(answers);
}

engine::HttpResponse SenderFixture::Respond(const engine::HttpRequest& request) {
  const std::lock_guard lock(_mutex);
  // The reference stays valid because the lock keeps other requests from growing the vector.
  Post& post = _posts.emplace_back(Post{request.url, "", "", request.body});
  for (const auto& [name, value] : request.headers) {
    if (name == "REQ-ID") post.RequestId = value;
    if (name == "Authorization") post.Token = value;
  }
  // An address without answers gets an empty queue here and then a 404.
  std::deque<engine::HttpResponse>& answers = _answers[request.url];
  if (answers.empty()) return {404};
  engine::HttpResponse answer = answers.front();
  // The last answer stays: 500 and 200 are served as 500, 200, 200 and so on.
  if (answers.size() > 1) answers.pop_front();
  return answer;
}

std::vector<SenderFixture::Post> SenderFixture::Posts() const {
  const std::lock_guard lock(_mutex);
  return _posts;
}

std::vector<std::string> SenderFixture::Urls() const {
  std::vector<std::string> urls;
  for (const Post& post : Posts()) urls.push_back(post.Url);
  return urls;
}

std::string SenderFixture::Token(const std::string& name) const {
  const std::string payload = R"({"AccountId":"00000000-0000-0000-0000-00000000000a","MetaServiceBaseUrl":")" +
                              _server.Url("/meta-service") + R"(","MatchmakingServiceBaseUrl":")" +
                              _server.Url("/matchmaking-service") + R"(","MarketServiceBaseUrl":")" +
                              _server.Url("/market-service") + R"("})";
  // The addresses travel in the middle of three parts separated by dots; the name behind the last
  // dot makes a token recognizable in the posts.
  return "head." + engine::ToBase64(engine::BytesOf(payload)) + "." + name;
}

void SenderFixture::LogIn(const std::string& name) {
  Answer("/auth-service/auth/login", {{200, R"({"LoginResult":{"Token":")" + Token(name) + "\"}}"}});
  ASSERT_TRUE(engine::Await(auth->Login(meta::LoginRequest())).IsLoggedIn());
  // Taken only after the login has finished. Held during the wait, the lock would block the
  // server's thread in Respond and the login would never end.
  const std::lock_guard lock(_mutex);
  _posts.clear();
}

}  // namespace net
