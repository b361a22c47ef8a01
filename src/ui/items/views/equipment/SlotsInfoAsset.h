#pragma once

#include <string>
#include <vector>

#include "engine/scene/TemplateReader.h"

namespace engine {
class Sprite;
}

namespace ui {

// Names and signs of the slots for modules, by the category of the item that has them.
class SlotsInfoAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(SlotsInfoAsset)

  struct SlotInfo {
    ENGINE_RECORD(SlotInfo)
    int32_t SlotType = 0;
    std::string Name;  // for those who edit it
    engine::AssetRef<engine::Sprite> ModuleIcon;
    std::vector<int32_t> OverrideNames;  // subcategories in which the slot has a name of its own
  };

  class CategoryInfo {
   public:
    ENGINE_RECORD(CategoryInfo)
    int32_t Id() const { return _categoryId; }
    const std::vector<SlotInfo>& SlotInfos() const { return _slotInfos; }
    // Of the slots' names: the string table, and what its keys begin with.
    const std::string& LocalizationTable() const { return _moduleNameTablePrefix; }
    const std::string& ModuleLocalizationPrefix() const { return _moduleNamePrefix; }

   private:
    int32_t _categoryId = 0;
    std::vector<SlotInfo> _slotInfos;
    std::string _moduleNameTablePrefix;
    std::string _moduleNamePrefix;
  };

  // Null when there is none.
  const CategoryInfo* GetSlotsInfoByCategoryId(int32_t categoryId) const;

 private:
  std::vector<CategoryInfo> _categories;
};

}  // namespace ui
