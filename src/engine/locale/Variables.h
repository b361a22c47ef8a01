#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "engine/base/Event.h"
#include "engine/base/OrderedMap.h"
#include "engine/locale/SmartFormat.h"

// Named values in localized texts. They are shared: setting a value changes every text that uses it. Main thread only.
namespace engine {

class LocalizedVariable {
 public:
  virtual ~LocalizedVariable() = default;

  virtual SmartValue Value() const = 0;
  virtual uint32_t Hash() const;
  // Makes a new variable with the same value.
  virtual std::shared_ptr<LocalizedVariable> Clone() const = 0;
  [[nodiscard]] virtual Subscription OnChanged(std::function<void()> handler) {
    return _changed.Subscribe(std::move(handler));
  }

 protected:
  Event<> _changed;
};

template <class T>
class ValueVariable final : public LocalizedVariable {
 public:
  explicit ValueVariable(T value = {}) : _value(std::move(value)) {}

  const T& Get() const { return _value; }
  void Set(T value) {
    if (value == _value) return;
    _value = std::move(value);
    _changed.Raise();
  }
  SmartValue Value() const override { return _value; }
  std::shared_ptr<LocalizedVariable> Clone() const override { return std::make_shared<ValueVariable>(_value); }

 private:
  T _value;
};

using StringVariable = ValueVariable<std::string>;
using BoolVariable = ValueVariable<bool>;
using IntVariable = ValueVariable<int32_t>;
using LongVariable = ValueVariable<int64_t>;
using FloatVariable = ValueVariable<float>;

// Variables by name, in the order of their addition.
class VariableList {
 public:
  // `onChanged` is called when a variable is added, removed or changed.
  explicit VariableList(std::function<void()> onChanged) : _onChanged(std::move(onChanged)) {}
  VariableList(const VariableList&) = delete;
  VariableList& operator=(const VariableList&) = delete;

  void Set(std::string name, std::shared_ptr<LocalizedVariable> variable);
  void Remove(std::string_view name);
  // Replaces the variables by those of the other list, which are then shared.
  void ShareFrom(const VariableList& other);
  // Replaces the variables by copies of those in the other list.
  void CopyFrom(const VariableList& other);

  // Null for an unknown name, and for a variable of another class.
  template <class T = LocalizedVariable>
  std::shared_ptr<T> Find(std::string_view name) const {
    const Entry* entry = _entries.Find(name);
    return entry ? std::dynamic_pointer_cast<T>(entry->variable) : nullptr;
  }
  std::vector<std::shared_ptr<LocalizedVariable>> All() const;

 private:
  struct Entry {
    std::shared_ptr<LocalizedVariable> variable;
    Subscription changes;
  };

  Entry Watch(std::shared_ptr<LocalizedVariable> variable);

  std::function<void()> _onChanged;
  OrderedMap<std::string, Entry> _entries;
};

}  // namespace engine
