#pragma once

#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>

#include "engine/base/OrderedMap.h"
#include "engine/types/AnyValue.h"

namespace engine {

// Small values that are stored on this device, such as its id and the chosen language. Usable on any thread.
class KeyValues {
 public:
  // The values of the program: "key_values.json" in the persistent folder. Saved at the end of the process.
  static KeyValues& Shared();

  // Reads that file in the persistent folder, if it exists.
  explicit KeyValues(std::string fileName);

  bool Has(std::string_view key) const;
  // The default is returned for a missing value and for one of another type; numbers are converted.
  std::string GetText(std::string_view key, std::string_view defaultValue = {}) const;
  int32_t GetInt(std::string_view key, int32_t defaultValue = 0) const;
  float GetFloat(std::string_view key, float defaultValue = 0) const;

  // `value` is a text, an int32_t or a float.
  void Set(std::string_view key, AnyValue value);
  void Delete(std::string_view key);

  // Writes the file if any value has changed. False when that fails.
  bool Save();

 private:
  AnyValue Get(std::string_view key) const;

  const std::string _fileName;
  mutable std::mutex _mutex;
  OrderedMap<std::string, AnyValue> _values;
  bool _changed = false;
};

}  // namespace engine
