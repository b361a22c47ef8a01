#pragma once

#include <string>
#include <string_view>

#include "core/serial/TypeResolver.h"
#include "engine/serial/Json.h"

namespace core {

// Reads and writes JSON in one of the program's two forms. Reading throws an engine::JsonError for what doesn't fit.
class JsonAbstractionSerializer {
 public:
  enum class Form {
    Meta,       // requests, answers and the client's files: compact, "$t"
    DesignData  // the files below "Repositories/": indented, "$type" in front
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

  // Asks the reader about each value before it reads the value itself. It has to outlive the serializer.
  void SetValueReader(engine::IJsonValueReader* values) { _options.values = values; }

  // For everything else that can be done with a text in this form.
  const engine::JsonOptions& Options() const { return _options; }

 private:
  engine::JsonOptions _options;
};

}  // namespace core
