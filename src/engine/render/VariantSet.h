#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/render/IRenderer.h"

namespace engine {

// Whether a shader draws the visible picture or shadows.
enum class ShaderPass : uint8_t { Normal = 0, ShadowCaster = 8 };

// A combination of shader, pass and keywords, which the graphics card has to compile.
struct ShaderVariant {
  std::string shader;
  ShaderPass pass = ShaderPass::Normal;
  std::vector<std::string> keywords;  // the keywords of materials; "FOG_LINEAR" with fog

  friend bool operator==(const ShaderVariant&, const ShaderVariant&) = default;
};

// A set of shader variants to compile before their first use, because compiling interrupts the drawing.
class VariantSet {
 public:
  // False when the set already has the variant.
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
