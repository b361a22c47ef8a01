#pragma once

#include <string>
#include <vector>

#include "core/values/NamedIds.h"
#include "engine/scene/TemplateReader.h"

namespace engine {
class Sprite;
}

namespace ui {

// The names and icons of slots for modules, by the category of the item that has the slots.
class SlotsInfoAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(SlotsInfoAsset)

  struct SlotInfo {
    ENGINE_RECORD(SlotInfo)
    int32_t SlotType = 0;
    std::string Name;  // only for people who edit the asset
    engine::AssetRef<engine::Sprite> ModuleIcon;
    std::vector<int32_t> OverrideNames;  // subcategories in which the slot has its own name
  };

  class CategoryInfo {
   public:
    ENGINE_RECORD(CategoryInfo)
    int32_t Id() const { return _categoryId; }
    const std::vector<SlotInfo>& SlotInfos() const { return _slotInfos; }
    // The string table with the slots' names, and the prefix of its keys.
    const std::string& LocalizationTable() const { return _moduleNameTablePrefix; }
    const std::string& ModuleLocalizationPrefix() const { return _moduleNamePrefix; }

    // Logs an error for each slot that only one of the two lists has.
    void CheckSlots() const;

   private:
    int32_t _categoryId = 0;
    engine::AssetRef<core::NamedIds> _slotsIds;  // all slots of the category; null if they aren't checked
    std::vector<SlotInfo> _slotInfos;
    std::string _moduleNameTablePrefix;
    std::string _moduleNamePrefix;
  };

  // Returns null if there is no such category.
  const CategoryInfo* GetSlotsInfoByCategoryId(int32_t categoryId) const;

 protected:
  void OnFieldsSet() override;

 private:
  std::vector<CategoryInfo> _categories;
};

}  // namespace ui
