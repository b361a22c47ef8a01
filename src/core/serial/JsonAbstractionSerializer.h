#pragma once

#include <string>
#include <string_view>

#include "core/serial/TypeResolver.h"
#include "engine/serial/Json.h"

namespace core {

// Reads and writes JSON in one of two forms. Reading throws an engine::JsonError for a text that doesn't fit the class.
class JsonAbstractionSerializer {
 public:
  enum class Form {
    Meta,       // requests, responses and files of the client: compact, with "$t"
    DesignData  // files in "Repositories/": indented, with "$type" first
  };

  explicit JsonAbstractionSerializer(const TypeResolver& typeResolver, Form form = Form::Meta)
      : _options(form == Form::Meta ? engine::JsonOptions::Meta() : engine::JsonOptions::Design().Indented()) {
    _options.types = &typeResolver.Types();
  }

  template <class T>
  std::string SerializeObject(const T& object) const {
    return engine::ToJson(object, _options);
  }
  template <class T>
  T DeserializeObject(std::string_view json) const {
    return engine::FromJson<T>(json, _options);
  }
  engine::AnyValue DeserializeObject(std::string_view json, const engine::TypeInfo& type) const {
    return engine::FromJson(json, type, _options);
  }

  // Asks the reader about each value before the serializer reads it. The reader has to outlive the serializer.
  void SetValueReader(engine::IJsonValueReader* values) { _options.values = values; }

  // The options of this form, for functions that read or write JSON themselves.
  const engine::JsonOptions& Options() const { return _options; }

 private:
  engine::JsonOptions _options;
};

}  // namespace core
