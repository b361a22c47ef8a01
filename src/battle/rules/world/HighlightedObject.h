#pragma once

#include <cstdint>
#include <optional>

#include "engine/scene/Component.h"
#include "items/components/DescriptiveComponents.h"

namespace items {
class Item;
}

// Objects that the player can use are outlined while he is near, so that he notices them. These are their settings;
// InteractiveObjectHighlightActivationSystem draws the outlines.
namespace battle {

using EffectHighlightType = items::HighlightedObjectOverrideData::HighlightType;

// On clients, on the object.
struct HighlightedObject {
  // Target: the player looks at the object.
  enum class HighlightType : int32_t { None = -1, Default = 0, Available = 1, Target = 2 };

  HighlightType Type = HighlightType::Default;
  EffectHighlightType EffectType = EffectHighlightType::Default;
  bool SupportTargetHighlight = false;
  bool SupportEffectHighlight = false;  // besides the outline, the object has an effect
  bool SupportStroke = false;           // without it, the object is outlined only as a target
  HighlightType BeforeTargetHighlightType = HighlightType::Default;

  static HighlightedObject Create(HighlightType highlightType, EffectHighlightType effectHighlightType,
                                  bool supportTargetHighlight, bool supportEffectHighlight, bool supportStroke) {
    return {highlightType, effectHighlightType, supportTargetHighlight, supportEffectHighlight, supportStroke};
  }
};

// The object isn't outlined before `Delay` seconds after `Tick`.
struct HighlightDelay {
  uint32_t Tick = 0;
  float Delay = 0;
};
// The object isn't outlined now, because it is falling or its visual isn't complete.
struct HighlightExclude {};

namespace HighlightUtils {

// How the item, or the chip of the character who wears it, wants to be outlined. Nothing when neither says so.
std::optional<HighlightedObject> TryGetHighlightedObject(const items::Item& item);

}  // namespace HighlightUtils

class HighlightedObjectAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(HighlightedObjectAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  bool _supportStroke = true;
  bool _supportTargetHighlight = false;
  bool _supportEffectHighlight = false;
};

}  // namespace battle
