#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/render/IRenderer.h"

namespace engine {

// Whether a shader draws what is seen or what throws shadows.
enum class ShaderPass : uint8_t { Normal = 0, ShadowCaster = 8 };

// One way in which a shader is used, which the graphics card has to compile.
struct ShaderVariant {
  std::string shader;
  ShaderPass pass = ShaderPass::Normal;
  std::vector<std::string> keywords;  // of materials, as they give them; "FOG_LINEAR" while there is fog

  friend bool operator==(const ShaderVariant&, const ShaderVariant&) = default;
};

// Gathers shader variants, to make them ready before they are first seen: compiling one stalls the picture.
class VariantSet {
 public:
  // False when it is there already.
  bool Add(ShaderVariant variant) {
    if (std::ranges::count(_variants, variant)) return false;
    _variants.push_back(std::move(variant));
    return true;
  }
  size_t Count() const { return _variants.size(); }
  void WarmUp() const { IRenderer::Current().WarmUp(_variants); }

 private:
  std::vector<ShaderVariant> _variants;
};

}  // namespace engine
