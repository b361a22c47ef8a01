/*
 * Keeps small values in memory and stores them as one JSON file in the persistent folder. The
 * constructor loads the file; later changes only set _changed, until Save writes the whole map.
 * One mutex guards the map and the flag.
 */
#include "engine/files/KeyValues.h"

#include <utility>

#include "engine/files/Files.h"
#include "engine/log/Log.h"
#include "engine/serial/Json.h"

namespace engine {

namespace {

const Logger kLog = Logger::Get("KeyValues");

}  // namespace

KeyValues& KeyValues::Shared() {
  static KeyValues& values = *new KeyValues("key_values.json");  // never destroyed
  return values;
}

KeyValues::KeyValues(std::string fileName) : _fileName(std::move(fileName)) {
  const std::optional<std::string> text = ReadText(PersistentFolder(), _fileName);
  if (!text) return;
  try {
    _values = FromJson<OrderedMap<std::string, AnyValue>>(*text, JsonOptions::Plain());
  } catch (const JsonError& e) {
    // The map stays empty here, and the next Save after a change replaces the unreadable file.
    kLog.Error(e, "Can't read {File}, begin anew", _fileName);
  }
}

bool KeyValues::Has(std::string_view key) const {
  std::lock_guard lock(_mutex);
  return _values.Has(key);
}

std::string KeyValues::GetText(std::string_view key, std::string_view defaultValue) const {
  const AnyValue value = Get(key);
  return value.AsText() ? *value.AsText() : std::string(defaultValue);
}

int32_t KeyValues::GetInt(std::string_view key, int32_t defaultValue) const {
  const std::optional<int64_t> value = Get(key).AsInt64();
  // A stored 3000000000 doesn't fit, so the default is returned instead of a wrapped number.
  return value && std::in_range<int32_t>(*value) ? static_cast<int32_t>(*value) : defaultValue;
}

float KeyValues::GetFloat(std::string_view key, float defaultValue) const {
  return static_cast<float>(Get(key).AsDouble().value_or(defaultValue));
}

void KeyValues::Set(std::string_view key, AnyValue value) {
  std::lock_guard lock(_mutex);
  _values.Set(std::string(key), std::move(value));
  _changed = true;
}

void KeyValues::Delete(std::string_view key) {
  std::lock_guard lock(_mutex);
  // Erase must stand first: after an earlier change, || would otherwise skip it and keep the key.
  _changed = _values.Erase(key) || _changed;
}

bool KeyValues::Save() {
  std::lock_guard lock(_mutex);
  // The lock is held during the write, so that no Set falls between it and clearing the flag.
  // After a failure the flag stays set, and the next Save tries again.
  if (_changed) _changed = !ReplaceFile(_fileName, ToJson(_values, JsonOptions::Plain().Indented()));
  return !_changed;
}

// Takes the mutex itself, so callers must not hold it. Returns a copy, since another thread may
// change the map after the unlock.
AnyValue KeyValues::Get(std::string_view key) const {
  std::lock_guard lock(_mutex);
  const AnyValue* value = _values.Find(key);
  return value ? *value : AnyValue();
}

}  // namespace engine
