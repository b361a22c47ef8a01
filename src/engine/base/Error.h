#pragma once

#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

namespace engine {

// Thrown for programming errors only: a caller has broken a rule of the function. Errors by players, peers, files or
// game rules are reported as return values instead.
class Error : public std::runtime_error {
 public:
  enum class Kind {
    General,
    ArgumentNull,
    Argument,
    OutOfRange,
    InvalidOperation,
    KeyNotFound,
    NotSupported,
    NotImplemented
  };

  explicit Error(const std::string& text, Kind kind = Kind::General) : std::runtime_error(text), _kind(kind) {}

  Kind GetKind() const { return _kind; }

 private:
  Kind _kind;
};

Error ArgumentNull(std::string_view name);
Error Argument(std::string_view text, std::string_view name = {});
Error OutOfRange(std::string_view name, std::string_view text = {});
Error InvalidOperation(std::string_view text);
Error KeyNotFound(std::string_view key);
Error NotSupported(std::string_view text = {});
Error NotImplemented(std::string_view text = {});

// Runs a function at the end of a block, unless it is dismissed.
template <class F>
class ScopeGuard {
 public:
  explicit ScopeGuard(F f) : _f(std::move(f)) {}
  ScopeGuard(const ScopeGuard&) = delete;
  ScopeGuard& operator=(const ScopeGuard&) = delete;
  ~ScopeGuard() {
    if (_armed) _f();
  }

  void Dismiss() { _armed = false; }

 private:
  F _f;
  bool _armed = true;
};

}  // namespace engine
