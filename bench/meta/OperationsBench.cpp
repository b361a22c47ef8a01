#include <benchmark/benchmark.h>

#include "core/Register.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/MetaEventManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/testing/DesignText.h"
#include "items/Register.h"
#include "items/account/AccountCounters.h"
#include "items/containers/IItemsContainer.h"
#include "items/equipment/IAccountItemsProvider.h"
#include "items/model/MetaItemsManager.h"
#include "items/operations/AddItemOperation.h"
#include "meta/account/AccountContext.h"
#include "meta/operations/ItemsOperationContextFactory.h"

// What a player does to one item must not depend on how many there are.
namespace meta {

namespace {

constexpr std::string_view kTemplates = R"([
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000001", "_components": [{"$type": @BaseComponent},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 10, "Height": 501}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000002", "_components": [{"$type": @BaseComponent}]}
])";

class StashOnly final : public items::IAccount {
 public:
  items::IItemsContainer* Inventory = nullptr;

  const core::UniqueId& GetId() const override { return core::UniqueId::Empty; }
  const core::UniqueId& GetInventoryId() const override { return core::UniqueId::Empty; }
  const core::UniqueId& GetCharacterTemplateId() const override { return core::UniqueId::Empty; }
  int32_t GetLevel() const override { return 1; }
  const items::AccountCounters& GetCounters() const override { return _counters; }
  items::IAccountItemsProvider& GetItemsProvider() const override { return items::IAccountItemsProvider::Null(); }
  items::Equipment* GetEquipment() const override { return nullptr; }
  items::IItemsContainer* GetInventory() const override { return Inventory; }

 private:
  items::AccountCounters _counters;
};

class NoRepositories final : public core::ILoadableRepositoryManager {
 public:
  engine::Task<> LoadRepositories(bool) override { co_return; }
  std::optional<core::Progress> GetProgress() const override { return {}; }

 protected:
  void* Find(const std::type_info&, void* (*)(core::ILoadableRepository&)) const override { return nullptr; }
};

void MoveAndRevert(benchmark::State& state) {
  core::RegisterTypes(engine::TypeRegistry::Shared());
  items::RegisterTypes(engine::TypeRegistry::Shared());
  core::TypeResolver typeResolver;
  items::ItemTemplatesRepository templates;
  templates.InitializeFrom(
      core::JsonAbstractionSerializer(typeResolver, core::JsonAbstractionSerializer::Form::DesignData));
  templates.Load(engine::WithTypeIds(std::string(kTemplates)));
  items::MetaItemsManager itemsManager(templates);
  const items::ItemPtr stash = itemsManager.Create(templates.GetAllData()[0]->Id());
  stash->Container()->SetInspected(true);
  std::vector<core::UniqueId> ids;
  for (int64_t i = 0; i < state.range(0); ++i) {
    const items::ItemPtr item = itemsManager.Create(templates.GetAllData()[1]->Id());
    stash->Container()->AddItem(*item, {static_cast<int32_t>(i % 10), static_cast<int32_t>(i / 10)});
    ids.push_back(item->Id());
  }

  StashOnly account;
  account.Inventory = stash->Container();
  core::MetaEventManager events;
  NoRepositories repositories;
  AccountContext accountContext({account, itemsManager, events});
  const auto context = ItemsOperationContextFactory::Create(accountContext, repositories);
  size_t next = 0;
  for (auto _ : state) {
    next = (next + 37) % ids.size();
    items::AddItemOperation move(ids[next], stash->Id(), {3, 500});
    if (!move.ExecuteLocally(*context, nullptr) || !move.RevertLocally(*context, nullptr))
      state.SkipWithError("refused");
    events.ProcessEvents();
  }
}
BENCHMARK(MoveAndRevert)->Arg(50)->Arg(5000);

}  // namespace

}  // namespace meta
