#pragma once

#include <memory>

#include "core/events/GameEventArgs.h"
#include "engine/tasks/TaskOwner.h"
#include "net/api/IHttpApi.h"

namespace core {
class IEventPublisher;
}

namespace net {

// How long the last requests to the meta services have taken on average.
class AverageMetaRequestTimeEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(AverageMetaRequestTimeEventArgs)
  explicit AverageMetaRequestTimeEventArgs(float averageRequestTime) : AverageRequestTime(averageRequestTime) {}
  float AverageRequestTime;  // milliseconds
};

// Measures the requests that get a response, and publishes their average time after each `samplesCount` of them.
class HttpApiStopwatchAnalyticDecorator final : public IHttpApi, public engine::TaskOwner {
 public:
  // The publisher has to outlive the object.
  HttpApiStopwatchAnalyticDecorator(std::unique_ptr<IHttpApi> decorated, core::IEventPublisher& eventPublisher,
                                    int32_t samplesCount)
      : _decorated(std::move(decorated)), _eventPublisher(eventPublisher), _samplesCount(samplesCount) {}
  ~HttpApiStopwatchAnalyticDecorator() override { EndTasks(); }

  engine::Task<engine::HttpResponse> PostJsonString(std::string jsonString, std::string url,
                                                    engine::HttpHeaders headers,
                                                    engine::CancelToken cancellationToken) override;

 private:
  void Record(double milliseconds);

  const std::unique_ptr<IHttpApi> _decorated;
  core::IEventPublisher& _eventPublisher;
  const int32_t _samplesCount;
  int32_t _recordedSamples = 0;
  double _recordedTime = 0;
};

}  // namespace net
