/*
 * Gives the error codes of latency measurements their text names and picks the measuring service
 * that fits a platform.
 */
#include "net/matchmaking/IQosService.h"

#include "engine/base/Error.h"
#include "engine/types/EnumInfo.h"
#include "engine/types/TypeBuilder.h"

namespace net {

void Describe(engine::TypeBuilder<QosError>& t) {
  t.Value("Success", QosError::Success)
      .Value("NotLoggedIn", QosError::NotLoggedIn)
      .Value("FailedToRetrieveServerList", QosError::FailedToRetrieveServerList)
      .Value("FailedToUploadQosResult", QosError::FailedToUploadQosResult)
      .Value("Timeout", QosError::Timeout)
      .Value("NoResult", QosError::NoResult);
}

IQosService& ClientQosServiceFactory::Create(meta::SessionServerPlatform sessionServerPlatform) const {
  // The first match wins, so a second service for the same platform is never reached. The list
  // must not contain null, since entries are used unchecked.
  for (IQosService* service : _services)
    if (service->Platform() == sessionServerPlatform) return *service;
  throw engine::Error("No IQosService registered (platform='" + engine::EnumText(sessionServerPlatform) + "')");
}

}  // namespace net
