/*
 * Loads the packaged item templates and presets, creates an item from each template and the
 * rewards of each preset, and expects no warning on the way.
 */
#include <gtest/gtest.h>

#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/files/Files.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/model/MetaItemsManager.h"
#include "items/spawn/ItemPresets.h"
#include "items/spawn/SpawnPointItemsHelper.h"
#include "meta/Register.h"

namespace items {

// Tests the items that the program ships with.
TEST(ProgramItems, CanAllBeMadeAndUsed) {
  // The types must be registered before the repositories are read, since the JSON refers to them.
  RegisterTypes(engine::TypeRegistry::Shared());
  meta::RegisterTypes(engine::TypeRegistry::Shared());
  // Captures from here on, so the check at the end covers loading as well as creating.
  engine::LogCapture log(engine::LogLevel::Warn);
  const core::TypeResolver typeResolver;
  const core::JsonAbstractionSerializer json(typeResolver, core::JsonAbstractionSerializer::Form::DesignData);
  auto load = [&](core::ILoadableRepository& repository) {
    repository.InitializeFrom(json);
    // A file that can't be read ends the test here, as value() throws.
    return repository.Load(
        engine::ReadText(engine::PackagedFolder(), "Repositories/" + std::string(repository.FilePath())).value());
  };
  ItemTemplatesRepository templates;
  ItemPresetDataRepository presets;
  ASSERT_TRUE(load(templates) && load(presets)) << log.Text();

  MetaItemsManager manager(templates);
  for (const auto& itemTemplate : templates.GetAllData()) {
    const ItemPtr item = manager.Create(itemTemplate->Id());
    SpawnPointItemsHelper::InitializeItemByDefaults(manager, *item, templates.GetAllData());
    const auto* firearm = item->GetComponent<FirearmComponent>();
    // Other items have no check of their own; trouble with them shows up in the log.
    if (!firearm) continue;
    const Item* magazine = firearm->GetItemInSlot(WeaponSlotType::Magazine);
    EXPECT_TRUE(magazine && magazine->GetComponent<MagazineComponent>()->IsFull()) << item->ToLogText();
  }
  // Presets are tried one at a time, so that one without rewards can't hide behind the others.
  for (const auto& preset : presets.GetAllData())
    EXPECT_FALSE(ItemPresetUtils::CreateRewardsDto(std::span(&preset->Id, 1), presets, templates, manager).empty());
  EXPECT_EQ(log.Text(), "");
}

}  // namespace items
