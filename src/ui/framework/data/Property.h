#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "engine/base/Event.h"

namespace ui {

// The value of properties that are commands: OnNext() sends the command.
struct Unit {};

// A value of view data. Controllers write it; views and other subscribers are told of every write, even if the value
// stays the same: writing it again refreshes the views. Main thread only.
//
//   struct ShopViewData {
//     Property<int32_t> Price;
//     Property<bool> IsForFree{Price, [](int32_t price) { return price == 0; }};
//     Property<Unit> Buy;
//   };
template <class T>
class Property {
 public:
  // Decides about a written value: calls `accept` at once, later, or never.
  using Validation = std::function<void(const T& value, std::function<void()> accept)>;

  Property() = default;
  // Follows another property, beginning with its next value. The other property has to outlive this one.
  template <class TSource, class F>
  Property(Property<TSource>& source, F convert)
      : _source(source.Subscribe([this, convert](const TSource& value) { OnNext(convert(value)); })) {}

  const T& Value() const { return _value; }
  void OnNext(T value = {}) {
    if (!_validation) return Set(std::move(value));
    // `accept` may be called after the end of the view data.
    std::function<void()> accept = [this, validation = std::weak_ptr(_validation), value] {
      if (validation.lock()) Set(value);
    };
    (*_validation)(value, std::move(accept));
  }
  // The handler isn't called with the current value, only with later writes.
  [[nodiscard]] engine::Subscription Subscribe(std::function<void(const T&)> handler) {
    return _changed.Subscribe(std::move(handler));
  }
  // From now on, the validation decides about every written value.
  void AddValidation(Validation validation) { _validation = std::make_shared<Validation>(std::move(validation)); }

 private:
  void Set(T value) {
    _value = std::move(value);
    _changed.Raise(_value);
  }

  T _value{};
  engine::Event<const T&> _changed;
  std::shared_ptr<Validation> _validation;
  engine::Subscription _source;
};

}  // namespace ui
