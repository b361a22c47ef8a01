#pragma once

#include <functional>
#include <memory>
#include <utility>

namespace core {

// Makes a service whose parameter is only known later. Scopes can register factories by their type, unlike functions.
template <class Param, class Result>
class IFactory {
 public:
  virtual ~IFactory() = default;

  virtual Result Create(Param parameter) = 0;

  static std::unique_ptr<IFactory> From(std::function<Result(Param)> function) {
    return std::make_unique<FuncFactory>(std::move(function));
  }

 private:
  class FuncFactory;
};

template <class Param, class Result>
class IFactory<Param, Result>::FuncFactory final : public IFactory {
 public:
  explicit FuncFactory(std::function<Result(Param)> function) : _function(std::move(function)) {}
  Result Create(Param parameter) override { return _function(std::forward<Param>(parameter)); }

 private:
  std::function<Result(Param)> _function;
};

}  // namespace core
