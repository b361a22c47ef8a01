#pragma once

#include <string>
#include <string_view>

#include "engine/base/Error.h"

// Checks for programming errors: each throws an engine::Error.
namespace core::CheckUtils {

// Throws for an empty pointer, optional or function.
template <class T>
void ParameterIsNotNullOrThrow(const T& parameter, std::string_view parameterName) {
  if (!parameter) throw engine::ArgumentNull(parameterName);
}

// Throws for a missing reference of a scene object. `context` is the object's name.
template <class T>
void ReferenceExistOrThrow(const T& reference, std::string_view referenceName, std::string_view context) {
  if (!reference)
    throw engine::Error("Missing reference " + std::string(referenceName) + " on " + std::string(context));
}

inline void IsTrue(bool value, std::string_view message) {
  if (!value) throw engine::Argument(message);
}

}  // namespace core::CheckUtils
