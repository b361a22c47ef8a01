#pragma once

#include <string>
#include <string_view>

#include "engine/base/Error.h"

// Checks for programming errors: each throws an engine::Error.
namespace core::CheckUtils {

// For pointers, optionals and functions.
template <class T>
void ParameterIsNotNullOrThrow(const T& parameter, std::string_view parameterName) {
  if (!parameter) throw engine::ArgumentNull(parameterName);
}

// For what a scene object should have been given. `context` is that object's name.
template <class T>
void ReferenceExistOrThrow(const T& reference, std::string_view referenceName, std::string_view context) {
  if (!reference)
    throw engine::Error("Missing reference " + std::string(referenceName) + " on " + std::string(context));
}

inline void IsTrue(bool value, std::string_view message) {
  if (!value) throw engine::Argument(message);
}

}  // namespace core::CheckUtils
