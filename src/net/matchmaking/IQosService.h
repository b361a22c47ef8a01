#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/tasks/Task.h"
#include "meta/api/MatchmakingApi.h"

namespace net {

enum class QosError : int32_t {
  Success,
  NotLoggedIn,
  FailedToRetrieveServerList,
  FailedToUploadQosResult,
  Timeout,
  NoResult
};
void Describe(engine::TypeBuilder<QosError>& t);

// Measures the latency to the regions in which battles can run.
class IQosService {
 public:
  struct GetQosResult {
    struct RegionResult {
      std::string Region;
      int32_t LatencyMs = -1;  // -1 without a measurement
      std::vector<int32_t> RawMeasurements;
      int32_t NumTimeouts = 0;
      QosError ErrorCode = QosError::Success;
    };

    std::vector<RegionResult> RegionResults;
    QosError ErrorCode = QosError::Success;
    std::string ErrorMessage;
  };

  virtual ~IQosService() = default;

  // The platform whose regions the service can measure.
  virtual meta::SessionServerPlatform Platform() const = 0;
  // Returns failures in the result, never as exceptions.
  virtual engine::Task<GetQosResult> GetQos(std::optional<std::vector<meta::QosBeacon>> qosServers) = 0;
};

class IQosServiceFactory {
 public:
  virtual ~IQosServiceFactory() = default;

  // Throws when there is no service for that platform.
  virtual IQosService& Create(meta::SessionServerPlatform sessionServerPlatform) const = 0;
};

class ClientQosServiceFactory final : public IQosServiceFactory {
 public:
  // The services have to outlive the factory.
  explicit ClientQosServiceFactory(std::vector<IQosService*> services) : _services(std::move(services)) {}

  IQosService& Create(meta::SessionServerPlatform sessionServerPlatform) const override;

 private:
  const std::vector<IQosService*> _services;
};

}  // namespace net
