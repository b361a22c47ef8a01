#pragma once

#include <memory>

#include "core/events/GameEventArgs.h"
#include "meta/api/HttpContracts.h"

namespace meta {

// A request to a meta service has failed, also after all retries.
class RequestFailedEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(RequestFailedEventArgs)
  std::shared_ptr<const IAbstractHttpRequest> Request;
};

}  // namespace meta
