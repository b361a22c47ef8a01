#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/UniqueId.h"

namespace core {

// The player's arrangement of the controls on the raid screen.
struct LayoutSettings {
  ENGINE_RECORD(LayoutSettings)

  struct ElementSettings {
    ENGINE_RECORD(ElementSettings)
    enum class PositionTypes : int32_t { Local = 1, World, Anchored, LocalToLayoutController };
    friend void Describe(engine::TypeBuilder<PositionTypes>& t);

    int32_t Id = 0;
    PositionTypes PositionType = PositionTypes::World;
    float PositionX = 0;
    float PositionY = 0;
    float PositionZ = 0;  // written, but not used
    float Scale = 0;      // Scale and Opacity are percentages of the element's own values
    float Opacity = 0;
  };

  UniqueId Id;
  std::string Name;
  std::vector<ElementSettings> Elements;

  const UniqueId& GetId() const { return Id; }
  // An invalid layout has no elements, and means the default preset.
  bool IsValid() const { return !Elements.empty(); }
  const ElementSettings* FindElement(int32_t id) const;  // null when there is no such element
};

using ILayoutPresetRepository = IMultiObjectDataRepository<LayoutSettings, UniqueId>;

class LayoutPresetRepository final : public MultiObjectDataRepository<LayoutSettings, UniqueId> {
 public:
  static const UniqueId DefaultPresetId;

  std::string_view FilePath() const override { return "layout_presets.json"; }
};

}  // namespace core
