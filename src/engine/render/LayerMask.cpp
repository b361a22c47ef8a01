/*
 * Turns a set of layers into text and back, and registers both directions for the type
 * description. ToString takes the name of bit i from index i of the project's layers; bits without
 * a name there don't appear in the text.
 */
#include "engine/render/LayerMask.h"

#include "engine/scene/Project.h"
#include "engine/types/TypeBuilder.h"

namespace engine {

void LayerMask::Describe(TypeBuilder<LayerMask>& t) {
  t.AsText<&LayerMask::ToString, &LayerMask::Parse>();
  t.Field("bits", &LayerMask::bits);
}

std::optional<LayerMask> LayerMask::Parse(std::string_view text) {
  if (text == "Everything") return LayerMask();
  LayerMask mask = Nothing();
  if (text == "Nothing") return mask;
  while (!text.empty()) {
    const size_t comma = std::min(text.find(','), text.size());
    const int layer = FindLayer(text.substr(0, comma));
    if (layer >= 0) mask.bits |= 1u << layer;
    // Without a comma, `comma` is the length of the text, so this empties it and ends the loop.
    text.remove_prefix(std::min(comma + 1, text.size()));
    text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  }
  return mask;
}

std::string LayerMask::ToString() const {
  if (bits == UINT32_MAX) return "Everything";
  std::string text;
  const std::vector<std::string>& layers = Project::Get().layers;
  for (size_t i = 0; i < layers.size(); ++i)
    if (Has(static_cast<int>(i))) text += (text.empty() ? "" : ", ") + layers[i];
  return text.empty() ? "Nothing" : text;
}

}  // namespace engine
