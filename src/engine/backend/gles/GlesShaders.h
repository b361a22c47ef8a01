#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/backend/gles/GlObject.h"
#include "engine/math/Types.h"

namespace engine {

// A shader, compiled with the keywords of a material.
struct GlesProgram {
  struct Property {
    int32_t id;  // see Material.h
    int32_t location;
    int32_t unit;        // of the texture; -1 for other properties
    int32_t scale;       // for textures: the location of scale and offset; otherwise -1
    int32_t components;  // of other properties than textures
    Vec4 byDefault;
  };

  // The location of a uniform that the renderer sets; -1 when the shader doesn't use it. The name has to be a literal.
  int32_t Location(const char* name) const;

  GlObject program;
  std::vector<Property> properties;
  uint64_t picture = 0;  // the picture whose values are set
  mutable std::unordered_map<std::string_view, int32_t> locations;
};

// Compiles the files in content/Shaders. Each file has a vertex and a fragment shader, separated by the macro VERTEX,
// and lists the properties of its materials with their defaults:
//
//   //! _Color 1 1 1 1
class GlesShaders {
 public:
  explicit GlesShaders(std::shared_ptr<GlTrash> trash) : _trash(std::move(trash)) {}

  // Null for a missing or invalid shader, which is logged once.
  GlesProgram* Find(std::string_view shader, const std::vector<std::string_view>& keywords);

 private:
  std::unique_ptr<GlesProgram> Compile(std::string_view shader, const std::vector<std::string_view>& keywords) const;

  std::shared_ptr<GlTrash> _trash;
  std::string _key;  // a member in order to reuse its memory
  std::unordered_map<std::string, std::unique_ptr<GlesProgram>> _programs;
};

}  // namespace engine
