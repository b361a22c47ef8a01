#include <gtest/gtest.h>

#include "core/Register.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/MetaEventManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/testing/DesignText.h"
#include "engine/testing/LogCapture.h"
#include "items/Register.h"
#include "items/containers/IItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/MetaAccountItemsProvider.h"
#include "items/model/MetaItemsManager.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/operations/MoveItemsToInventoryOperation.h"

namespace meta {

namespace {

class NoRepositories final : public core::ILoadableRepositoryManager {
 public:
  engine::Task<> LoadRepositories(bool) override { co_return; }
  std::optional<core::Progress> GetProgress() const override { return {}; }

 protected:
  void* Find(const std::type_info&, void* (*)(core::ILoadableRepository&)) const override { return nullptr; }
};

// A thing, and a 2 x 2 container.
const items::ItemTemplatesRepository& Templates() {
  static const auto templates = [] {
    core::RegisterTypes(engine::TypeRegistry::Shared());
    items::RegisterTypes(engine::TypeRegistry::Shared());
    static core::TypeResolver typeResolver;
    auto repository = std::make_unique<items::ItemTemplatesRepository>();
    repository->InitializeFrom(
        core::JsonAbstractionSerializer(typeResolver, core::JsonAbstractionSerializer::Form::DesignData));
    EXPECT_TRUE(repository->Load(engine::WithTypeIds(R"([
      {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000001", "_components": [{"$type": @BaseComponent}]},
      {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000002", "_components": [{"$type": @BaseComponent},
        {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 2, "Height": 2}}}]}])")));
    return repository;
  }();
  return *templates;
}

const core::UniqueId kLoadoutId = core::UniqueId::New(), kStashId = core::UniqueId::New();

// An account with a backpack and a stash.
struct Side {
  items::EquipmentSettingsData settings;
  core::MetaEventManager events;
  items::MetaItemsManager items{Templates()};
  items::ItemPtr stash = items.Create(kStashId, Templates().GetAllData()[1]->Id());
  items::ItemPtr backpack = items.Create(Templates().GetAllData()[1]->Id());
  std::unique_ptr<items::Equipment> loadout;
  items::MetaAccountItemStatusProvider statuses{items};
  std::unique_ptr<items::MetaAccountItemsProvider> provider;
  Account account;
  NoRepositories repositories;
  AccountContext accountContext{{account, items, events}};
  std::shared_ptr<items::ItemsOperationContext> context =
      ItemsOperationContextFactory::Create(accountContext, repositories);

  Side() {
    settings.ItemSlots.emplace_back(static_cast<int32_t>(items::EquipmentSlotType::Backpack));
    loadout = std::make_unique<items::Equipment>(kLoadoutId, settings);
    provider = std::make_unique<items::MetaAccountItemsProvider>(statuses, loadout.get(), stash->Container());
    account.InitializeFrom({.Level = 1, .NextLevelExperienceGoal = 100}, {}, *provider, nullptr);
    EXPECT_TRUE(loadout->EquipItem(*backpack, 0));
  }
  void Put(const core::UniqueId& id, items::Item& container) {
    EXPECT_TRUE(container.Container()->AddItem(*items.Create(id, Templates().GetAllData()[0]->Id())));
  }
};

}  // namespace

TEST(MoveItemsToInventory, TheClientRepeatsWhatTheMetaSideFoundRoomFor) {
  engine::LogCapture log;
  const core::UniqueId first = core::UniqueId::New(), second = core::UniqueId::New();
  Side metaSide, client;
  for (Side* side : {&metaSide, &client}) {
    for (const core::UniqueId& id : {first, second}) side->Put(id, *side->backpack);
    for (int i = 0; i < 3; ++i) side->Put(core::UniqueId::New(), *side->stash);
  }
  metaSide.accountContext.SetMoveItemsToInventoryAfterSessionIds({{first, second}});

  MoveItemsToInventoryOperationRequest request({first, core::UniqueId::New(), second});
  const items::ItemOperationPtr response = request.ExecuteAuthoritative(*metaSide.context, nullptr);
  EXPECT_FALSE(metaSide.accountContext.GetMoveItemsToInventoryAfterSessionIds());
  ASSERT_TRUE(response->ExecuteLocally(*client.context, nullptr));
  for (const Side* side : {&metaSide, &client}) {
    EXPECT_EQ(side->items.Find(first)->Parent(), side->stash.get());
    EXPECT_EQ(side->items.Find(second)->Parent(), side->backpack.get());
  }
  // Now the stash is full.
  EXPECT_TRUE(items::IsRefusal(request.ExecuteAuthoritative(*metaSide.context, nullptr).get()));
}

}  // namespace meta
