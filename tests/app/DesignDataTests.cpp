#include <set>

#include <gtest/gtest.h>

#include "app/Register.h"
#include "app/Types.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/serial/TypeResolver.h"
#include "engine/assets/AssetService.h"
#include "engine/files/Files.h"
#include "engine/process/FrameHost.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/Await.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"
#include "items/components/BodyComponents.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/EquipmentDataRepositories.h"
#include "items/model/ItemTemplatesRepository.h"
#include "meta/quests/QuestData.h"
#include "meta/quests/daily/DynamicQuestsPoolData.h"

namespace app {

TEST(DesignData, IsAllThereAndCanBeRead) {
  const engine::FrameHost frames;
  const engine::AssetService assets(engine::Catalog::OfFolder(engine::PackagedFolder()));
  const engine::LogCapture log(engine::LogLevel::Error);
  RegisterTypes(engine::TypeRegistry::Shared());
  const core::TypeResolver types;
  engine::ScopeBuilder builder;
  RegisterRepositories(builder);
  const std::unique_ptr<engine::Scope> scope = builder.Build();
  core::LoadableRepositoryManager manager(*scope, types);
  engine::Await(manager.LoadRepositories(false));
  EXPECT_EQ(manager.GetProgress()->Current, 63);
  EXPECT_EQ(log.Text(), "");

  const auto& quests = scope->Get<meta::IQuestDataRepository>();
  for (const auto& pool : scope->Get<meta::IDynamicQuestsPoolDataRepository>().GetAllData())
    for (const meta::QuestCollection& collection : pool->QuestCollectionList)
      for (const meta::QuestDescription& description : collection.QuestList)
        EXPECT_TRUE(quests.GetData(description.DataId).DisplayInfo.IsDynamicQuest()) << description.DataId.ToString();

  // Whatever part of a body is hurt, it can be repaired.
  std::set<int32_t> body;
  const auto& templates = scope->Get<items::IItemTemplatesRepository>();
  const items::EquipmentDto start = scope->Get<items::IStartEquipmentDataRepository>().GetData().CreateDto();
  for (const items::ItemDto& item : *start.Items)
    if (const auto* part = templates.GetData(item.TemplateId).GetComponent<items::BodyPartComponent>())
      body.insert(part->BodyPartId());
  EXPECT_FALSE(body.empty());
  const items::RepairSettingsData& repairs =
      scope->Get<items::IGameplayConstantsDataRepository>().GetData().RepairSettings;
  for (const auto& [status, order] : repairs.BodyPartsRepairOrderByStatus)
    EXPECT_EQ(std::set(order.BodyPartsIdsOrder.begin(), order.BodyPartsIdsOrder.end()), body)
        << static_cast<int>(status);
}

}  // namespace app
