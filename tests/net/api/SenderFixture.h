#pragma once

#include <deque>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include <gtest/gtest.h>

#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "core/events/NetworkProblems.h"
#include "engine/testing/Await.h"
#include "engine/testing/LocalHttpServer.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "net/api/SequentialHttpRequestSender.h"

namespace net {

// A sender that ticks with the frames, and a web server on this machine that plays all services.
class SenderFixture : public testing::Test {
 protected:
  struct Post {
    std::string Url;
    std::string RequestId;
    std::string Token;
    std::string Body;
  };

  SenderFixture();

  // Sets the server's answers to the next requests of this address; the last answer is repeated. Status 0 means no
  // answer.
  void Answer(std::string url, std::deque<engine::HttpResponse> answers);
  std::vector<Post> Posts() const;
  std::vector<std::string> Urls() const;

  // A login token that sends the requests for all services to the test's server. Tokens differ by their name.
  std::string Token(const std::string& name) const;
  void LogIn(const std::string& name = "first");
  // Replaces the sender of an earlier call.
  void MakeSender(bool isSessionServer = false);

  engine::TestFrames frames;
  core::ConfigVarManager vars;
  core::TypeResolver types;
  core::EventManager events;
  std::vector<std::string> problems;  // the types of the published CommonNetworkProblemEventArgs
  int failedRequests = 0;             // published RequestFailedEventArgs
  HttpApi httpApi;
  std::optional<SequentialHttpRequestSender> sender;
  meta::IAuthServiceSender* auth = nullptr;
  meta::IMetaServiceSender* metaService = nullptr;
  meta::IMatchmakingServiceSender* matchmaking = nullptr;
  meta::IMarketServiceSender* market = nullptr;

 private:
  engine::HttpResponse Respond(const engine::HttpRequest& request);

  mutable std::mutex _mutex;  // the server answers on its own threads
  std::map<std::string, std::deque<engine::HttpResponse>> _answers;
  std::vector<Post> _posts;
  engine::LocalHttpServer _server{[this](const engine::HttpRequest& request) { return Respond(request); }};
  engine::Subscription _ticking;
};

}  // namespace net
