#pragma once

#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"
#include "engine/types/AnyValue.h"

namespace engine {

// Small values that this device keeps between runs, such as its id and the chosen language. Any thread.
class KeyValues {
 public:
  // The program's own, "key_values.json" in the persistent folder. The end of the process saves it.
  static KeyValues& Shared();

  // Reads the file of that name in the persistent folder, if there is one.
  explicit KeyValues(std::string fileName);

  bool Has(std::string_view key) const;
  // The default stands for a missing value and for one of another kind; numbers convert into each other.
  std::string GetText(std::string_view key, std::string_view defaultValue = {}) const;
  int32_t GetInt(std::string_view key, int32_t defaultValue = 0) const;
  float GetFloat(std::string_view key, float defaultValue = 0) const;

  // A text, an int32_t or a float.
  void Set(std::string_view key, AnyValue value);
  void Delete(std::string_view key);

  // Writes the file when something changed. False when that fails.
  bool Save();

 private:
  AnyValue Get(std::string_view key) const;

  const std::string _fileName;
  mutable std::mutex _mutex;
  OrderedMap<std::string, AnyValue> _values;
  bool _changed = false;
};

}  // namespace engine
