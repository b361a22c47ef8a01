#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/data/LoadableRepositoryManager.h"
#include "core/events/MetaEventManager.h"
#include "items/attributes/AttributeHost.h"
#include "items/attributes/AttributeModificationsData.h"
#include "items/data/GameplayConstantsData.h"
#include "items/data/UnclassifiedGameParametersData.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/equipment/MetaAccountItemsProvider.h"
#include "items/mailbox/Mailbox.h"
#include "items/model/IItemsContainer.h"
#include "items/model/MetaItemsManager.h"
#include "items/spawn/ItemPresets.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContextFactory.h"
#include "meta/missions/MissionTemplateData.h"
#include "meta/payments/PaymentServiceConfigurationData.h"
#include "meta/quests/QuestData.h"
#include "meta/quests/daily/DynamicQuestsPoolData.h"
#include "meta/quests/daily/DynamicQuestsSettingsData.h"
#include "meta/shelter/ShelterBlockData.h"
#include "meta/shelter/ShelterModuleFoundationData.h"
#include "meta/shops/ShopTemplateData.h"
#include "meta/skills/SkillData.h"
#include "meta/state/AccountQuests.h"

// Accounts for tests and benchmarks of the meta game.
namespace meta {

// The items' templates. Add the templates that your test needs, here and in the .cpp.
enum TestTemplate : uint8_t {
  AccountItem = 1,
  Shelter,
  Generator,  // 10 points of fuel, 2 sockets
  Module,     // can be connected to the generator
  Stash,      // 10 x 10
  Page,       // 4 x 4; survives wipes; for heirlooms
  Backpack,   // 4 x 4; may have been bought; for the safe stash
  Heirloom,   // stacks of 60
  Rubbish,
  Torso,
  SafeStash,   // 2 x 2
  Warehouse,   // 10 x 501
  Character,   // every account has one, which always has a torso
  Rifle,       // has a slot of type 3 for a silencer and one of type 1 for the magazine
  Magazine,    // for 30 cartridges
  Cartridges,  // stacks of 40
  Coins,
  Ration,  // worth 10 coins; stacks of 10
  ShopCounter,
  Trader,     // a merchant in raids, with a shop's goods
  Storeroom,  // of level 2 on kTestFoundation: 2 x 2, brings a backpack as a page of the inventory
  // Products: "stash" and its offer "stash-sale" in the store, "gift-late" and "gift" for free, "supplies" for an
  // advertisement.
  StashProduct,
  StashOffer,
  LateGift,
  Gift,
  Supplies,
  Board,    // 1 x 3
  Engine,   // 2 x 2
  Chip,     // an authenticator chip
  Shells,   // cartridges that don't fit the rifle
  Toolbox,  // 2 x 2; wears out
  RepairKit,
  Charter,      // may not enter a raid
  NoticeBoard,  // the shelter module that holds event calendars
  CalendarItem,
  MarketRoot,     // contains the next category
  MarketSupplies  // a category with heirlooms and rations
};

// The part of the program's design data that these accounts need.
struct TestDesignData final : core::ILoadableRepositoryManager {
  core::TypeResolver TypeResolver;
  items::ItemTemplatesRepository Templates;
  items::GameplayConstantsDataRepository Constants;
  items::DefaultEquipmentDataRepository DefaultEquipment;
  items::AttributeDataRepository Attributes;
  items::AttributeModificationsDataRepository Modifications;
  SkillDataRepository Skills;
  CraftRecipeDataRepository Recipes;
  PaymentServiceConfigurationDataRepository Payments;
  ShelterModuleFoundationDataRepository Foundations;
  ShelterBlockDataRepository Blocks;
  items::UnclassifiedGameParametersDataRepository Parameters;
  QuestDataRepository Quests;
  DynamicQuestsSettingsDataRepository DynamicQuestsSettings;
  DynamicQuestsPoolDataRepository DynamicQuestsPool;
  ShopTemplateDataRepository Shops;
  ShopRandomByCriteriaSettingsDataRepository ShopRandomByCriteria;
  MissionTemplateDataRepository Missions;
  items::ItemPresetDataRepository ItemPresets;
  items::EquipmentSettingsRepository Equipments;

  static TestDesignData& Get();

  engine::Task<> LoadRepositories(bool) override;
  std::optional<core::Progress> GetProgress() const override { return {}; }

 protected:
  void* Find(const std::type_info&, void* (*cast)(core::ILoadableRepository&)) const override;

 private:
  TestDesignData();
  void Load(core::DataRepository& repository, std::string_view text);

  std::vector<core::ILoadableRepository*> _all;
};

core::UniqueId IdOf(TestTemplate itemTemplate);
// The first recipe crafts 25 cartridges from one heirloom, in the module on kTestFoundation, in 30 s; the second needs
// an account of level 3.
core::UniqueId TestRecipe(size_t index);
// The stash's id. All accounts have the same, so that two accounts can be the client's and the server's side of one.
inline const core::UniqueId kTestStash = *core::UniqueId::Parse("00000000-0000-0000-0004-000000000001");
inline const core::UniqueId kTestFoundation = *core::UniqueId::Parse("00000000-0000-0000-0002-000000000001");

// An account with an empty shelter, an empty stash, and a loadout without items.
struct TestAccount {
  core::MetaEventManager Events;
  items::MetaItemsManager Items{TestDesignData::Get().Templates};
  items::AttributeHost Attributes{TestDesignData::Get().Attributes};
  items::ItemPtr ShelterItem = Items.Create(IdOf(Shelter));
  items::ItemPtr StashItem = Items.Create(kTestStash, IdOf(Stash));
  items::Equipment Loadout{core::UniqueId::New(), TestDesignData::Get().Equipments.GetDefaultSettings()};
  items::MetaAccountItemStatusProvider Statuses{Items};
  items::MetaAccountItemsProvider ItemsProvider{Statuses, &Loadout, StashItem->Container()};
  meta::Account Account;
  items::Mailbox Mailbox;
  items::EquipmentAutoRepairData AutoRepairData;
  AccountNotifications Notifications;
  AccountQuests Quests;
  std::vector<AccountShop> Shops;
  std::vector<AccountPricelist> Pricelists;
  AccountContext::MissionList Missions;

  TestAccount();

  template <class Context = AccountContext>
  std::shared_ptr<Context> MakeContext(bool isAuthoritative = true) {
    return std::make_shared<Context>(GetParts(), GetRepositories(), GetExperienceCalculator(),
                                     AccountContext::Options{.IsAuthoritative = isAuthoritative});
  }
  items::Item& Equip(TestTemplate itemTemplate, items::EquipmentSlotType slotType);
  items::Item& Build(TestTemplate module, const core::UniqueId& foundationId = kTestFoundation);

 private:
  AccountContext::Parts GetParts();
  static const AccountContext::Repositories& GetRepositories();
  static const IExperienceCalculator& GetExperienceCalculator();
};

}  // namespace meta
