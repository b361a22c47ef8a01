#pragma once

#include <memory>

#include "core/events/GameEventArgs.h"
#include "meta/api/HttpContracts.h"

namespace meta {

// The service couldn't be asked, after all retries.
class RequestFailedEventArgs : public core::GameEventArgs {
 public:
  ENGINE_TYPE(RequestFailedEventArgs)
  std::shared_ptr<const IAbstractHttpRequest> Request;
};

}  // namespace meta
