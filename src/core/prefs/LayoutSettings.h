#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/UniqueId.h"

namespace core {

// Where the player has put the controls of the raid screen.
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
    float PositionZ = 0;  // written only
    float Scale = 0;      // these two in percent of the element's own
    float Opacity = 0;
  };

  UniqueId Id;
  std::string Name;
  std::vector<ElementSettings> Elements;

  const UniqueId& GetId() const { return Id; }
  // An empty one stands for the default preset.
  bool IsValid() const { return !Elements.empty(); }
  const ElementSettings* FindElement(int32_t id) const;  // null when there is none
};

using ILayoutPresetRepository = IMultiObjectDataRepository<LayoutSettings, UniqueId>;

class LayoutPresetRepository final : public MultiObjectDataRepository<LayoutSettings, UniqueId> {
 public:
  static const UniqueId DefaultPresetId;

  std::string_view FilePath() const override { return "layout_presets.json"; }
};

}  // namespace core
