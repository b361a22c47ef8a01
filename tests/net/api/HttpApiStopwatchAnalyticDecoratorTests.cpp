/*
 * Checks that the decorator averages the duration of answered requests over groups of a given size
 * and publishes each average as an event. One fake answers at once and moves a manual clock, the
 * other holds its answer back so that the decorator can be destroyed meanwhile. The tests call
 * events.Update() before they look at the results.
 */
#include <gtest/gtest.h>

#include "core/events/EventManager.h"
#include "engine/testing/ManualClock.h"
#include "engine/testing/TestFrames.h"
#include "net/api/HttpApiStopwatchAnalyticDecorator.h"

namespace net {

namespace {

// Null until a test sets it, and it points to a local clock of that test, so it must be set before
// the first request.
engine::ManualClock* runningClock;

// Each request takes as many milliseconds as its text says; an empty one fails.
class SlowHttpApi final : public IHttpApi {
 public:
  engine::Task<engine::HttpResponse> PostJsonString(std::string jsonString, std::string, engine::HttpHeaders,
                                                    engine::CancelToken) override {
    // The co_return below makes this a coroutine, so the error ends up in the task, where the test
    // sees a state other than Done.
    if (jsonString.empty()) throw engine::HttpError("no answer");
    runningClock->Advance(engine::Duration::FromMilliseconds(std::stod(jsonString)));
    co_return engine::HttpResponse();
  }
};

// Answers when the test lets it.
class WaitingHttpApi final : public IHttpApi {
 public:
  explicit WaitingHttpApi(engine::TaskSource<engine::HttpResponse> answer) : _answer(std::move(answer)) {}
  engine::Task<engine::HttpResponse> PostJsonString(std::string, std::string, engine::HttpHeaders,
                                                    engine::CancelToken) override {
    return _answer.GetTask();
  }

 private:
  const engine::TaskSource<engine::HttpResponse> _answer;
};

}  // namespace

TEST(HttpApiStopwatchAnalyticDecorator, TellsTheAverageOfEachGroupOfAnsweredRequests) {
  engine::TestFrames frames;
  engine::ManualClock clock;
  runningClock = &clock;
  core::EventManager events;
  std::vector<float> averages;
  events.Subscribe<AverageMetaRequestTimeEventArgs>(
      [&](const auto& measured) { averages.push_back(measured.AverageRequestTime); }, &averages);
  HttpApiStopwatchAnalyticDecorator api(std::make_unique<SlowHttpApi>(), events, 2);
  // The failed request doesn't count: 100 and 300 give 200, then 50 and 70 give 60. The last
  // request opens a third group that never fills, so it reports nothing.
  for (const char* request : {"100", "", "300", "50", "70", "10"}) {
    const auto answer = api.PostJsonString(request, "url", {}, {});
    frames.Step();
    EXPECT_EQ(answer.State() == engine::TaskState::Done, *request != '\0');
    events.Update();
  }
  EXPECT_EQ(averages, (std::vector<float>{200, 60}));
}

TEST(HttpApiStopwatchAnalyticDecorator, EndsWithItsRequests) {
  engine::TestFrames frames;
  core::EventManager events;
  int measured = 0;
  events.Subscribe<AverageMetaRequestTimeEventArgs>([&](const auto&) { ++measured; }, &measured);
  engine::TaskSource<engine::HttpResponse> answer;
  std::optional<HttpApiStopwatchAnalyticDecorator> api;
  // With a group size of 1 a single measured answer would already publish an average, so a count
  // of 0 is meaningful.
  api.emplace(std::make_unique<WaitingHttpApi>(answer), events, 1);
  const auto request = api->PostJsonString("", "url", {}, {});
  // The decorator has to go while the request is still open; the answer set afterwards resumes
  // whatever is left waiting for it.
  api.reset();
  answer.Set({});
  frames.Step();
  events.Update();
  EXPECT_EQ(measured, 0) << "a late answer must not reach a measurement that is gone";
}

}  // namespace net
