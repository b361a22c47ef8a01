#pragma once

#include <utility>

#include "core/values/LocalizedReference.h"
#include "items/operations/processing/ErrorCodes.h"

namespace items {

// A refusal, as the player sees it. The message, if there is one, is more precise than the text for the code.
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
