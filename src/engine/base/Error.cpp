/*
 * Builds the Error objects for broken rules: each function composes a message, pairs it with a
 * Kind and returns the result by value, so nothing is thrown until the caller does it. WithName
 * adds the parameter's name for the kinds that concern an argument.
 */
#include "engine/base/Error.h"

namespace engine {

namespace {

std::string WithName(std::string_view text, std::string_view name) {
  std::string result(text);
  // "Value cannot be null." with the name "id" becomes "Value cannot be null. (Parameter 'id')".
  if (!name.empty()) result.append(" (Parameter '").append(name).append("')");
  return result;
}

}  // namespace

Error ArgumentNull(std::string_view name) {
  return Error(WithName("Value cannot be null.", name), Error::Kind::ArgumentNull);
}

Error Argument(std::string_view text, std::string_view name) {
  return Error(WithName(text, name), Error::Kind::Argument);
}

Error OutOfRange(std::string_view name, std::string_view text) {
  return Error(WithName(text.empty() ? "Value is out of range." : text, name), Error::Kind::OutOfRange);
}

Error InvalidOperation(std::string_view text) {
  return Error(std::string(text), Error::Kind::InvalidOperation);
}

Error KeyNotFound(std::string_view key) {
  return Error("The given key '" + std::string(key) + "' was not present.", Error::Kind::KeyNotFound);
}

Error NotSupported(std::string_view text) {
  // The explicit std::string gives both branches a common type that Error's constructor accepts.
  return Error(text.empty() ? "Specified method is not supported." : std::string(text), Error::Kind::NotSupported);
}

Error NotImplemented(std::string_view text) {
  return Error(text.empty() ? "The method or operation is not implemented." : std::string(text),
               Error::Kind::NotImplemented);
}

}  // namespace engine
