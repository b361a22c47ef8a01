#pragma once

#include <utility>

#include "core/values/LocalizedReference.h"
#include "items/operations/processing/ErrorCodes.h"

namespace items {

// A refusal as the player is told of it. The message, where there is one, is more exact than the text of the code.
struct ErrorInfo {
  ErrorInfo(ErrorCodes errorCode = ErrorCodes::None) : ErrorCode(errorCode) {}
  static ErrorInfo Create(ErrorCodes errorCode, core::LocalizedReference errorMessage) {
    ErrorInfo info(errorCode);
    info.ErrorMessage = std::move(errorMessage);
    return info;
  }

  ErrorCodes ErrorCode;
  core::LocalizedReference ErrorMessage;

  friend bool operator==(const ErrorInfo&, const ErrorInfo&) = default;
};

}  // namespace items
