#pragma once

#include "engine/types/TypeInfo.h"

namespace core {

// The base of every operation, request and answer that travels between a client and a battle server.
class AbstractOperation {
 public:
  ENGINE_TYPE(AbstractOperation)
  virtual ~AbstractOperation() = 0;
};

}  // namespace core
