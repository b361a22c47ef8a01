#pragma once

#include <functional>
#include <memory>
#include <utility>

#include "engine/base/Event.h"

namespace ui {

// The value of properties that are commands: OnNext() gives the command.
struct Unit {};

// A value of view data. Controllers write it; views and others who subscribed hear of every write, also when the value
// stays the same: writing it again refreshes whatever shows it. Main thread.
//
//   struct ShopViewData {
//     Property<int32_t> Price;
//     Property<bool> IsForFree{Price, [](int32_t price) { return price == 0; }};
//     Property<Unit> Buy;
//   };
template <class T>
class Property {
 public:
  // Decides on a written value: calls `accept` at once, later, or never.
  using Validation = std::function<void(const T& value, std::function<void()> accept)>;

  Property() = default;
  // Follows another one, which lives longer, from its next value on.
  template <class TSource, class F>
  Property(Property<TSource>& source, F convert)
      : _source(source.Subscribe([this, convert](const TSource& value) { OnNext(convert(value)); })) {}

  const T& Value() const { return _value; }
  void OnNext(T value = {}) {
    if (!_validation) return Set(std::move(value));
    // Who accepts it late may do so after the end of the view data.
    std::function<void()> accept = [this, validation = std::weak_ptr(_validation), value] {
      if (validation.lock()) Set(value);
    };
    (*_validation)(value, std::move(accept));
  }
  // The value as it is now comes only with the next write.
  [[nodiscard]] engine::Subscription Subscribe(std::function<void(const T&)> handler) {
    return _changed.Subscribe(std::move(handler));
  }
  // From now on it takes no value unasked.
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
