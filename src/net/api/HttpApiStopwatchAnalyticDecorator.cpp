/*
 * Times each POST of the decorated IHttpApi and publishes the average once a batch of samples is
 * full, then starts a new batch.
 */
#include "net/api/HttpApiStopwatchAnalyticDecorator.h"

#include "core/events/EventManager.h"
#include "engine/base/Clock.h"
#include "engine/types/TypeBuilder.h"

namespace net {

void AverageMetaRequestTimeEventArgs::Describe(engine::TypeBuilder<AverageMetaRequestTimeEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

engine::Task<engine::HttpResponse> HttpApiStopwatchAnalyticDecorator::PostJsonString(
    std::string jsonString, std::string url, engine::HttpHeaders headers, engine::CancelToken cancellationToken) {
  const engine::Stopwatch stopwatch;
  // When this throws, Record is skipped, so a request without a response doesn't count.
  engine::HttpResponse response = co_await _decorated->PostJsonString(std::move(jsonString), std::move(url),
                                                                      std::move(headers), std::move(cancellationToken));
  Record(stopwatch.Milliseconds());
  co_return response;
}

void HttpApiStopwatchAnalyticDecorator::Record(double milliseconds) {
  _recordedTime += milliseconds;
  // With _samplesCount 3 and times of 100, 200 and 300 ms, the first two calls return here and the
  // third publishes 200.
  if (++_recordedSamples < _samplesCount) return;
  _eventPublisher.Publish(AverageMetaRequestTimeEventArgs(static_cast<float>(_recordedTime / _recordedSamples)));
  _recordedSamples = 0;
  _recordedTime = 0;
}

}  // namespace net
