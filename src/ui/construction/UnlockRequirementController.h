#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "items/resources/UnlockRequirement.h"
#include "meta/shelter/ShelterModuleFoundationData.h"
#include "ui/construction/ModuleRequirementController.h"

namespace meta {
class IQuestDataRepository;
}

namespace ui {

// Lists the requirements for something, with a mark on those that are met: the account level, modules, quests, and
// finally the items to bring.
class UnlockRequirementController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(UnlockRequirementController)

  using ItemDataProvider = std::function<items::ItemPtr(const core::UniqueId& templateId)>;
  using HasItemInInventory = std::function<bool(const items::ItemAsResource& requiredItem)>;
  using GetSentItemsCount = std::function<int32_t(const core::UniqueId& itemTemplateId)>;

  struct Sending {
    UnlockRequirementController::ItemDataProvider ItemDataProvider;  // returns null to skip the item
    HasItemInInventory ItemsChecker;
    GetSentItemsCount ItemsCountChecker;
    bool CanSendResources = false;
    std::function<void()> SendResourcesCallback;
  };

  void InjectFrom(engine::Scope& scope) override;
  // The controller is told about taps on items.
  void InitializeFrom(IItemSelectionController* itemSelectionController) {
    _itemSelectionController = itemSelectionController;
  }
  // `sending` is only used if the requirement has items to bring.
  void InitializeFrom(const items::UnlockRequirement& requirement,
                      const items::UnlockRequirementChecker& unlockRequirementChecker, const Sending& sending);
  void Clear() { _requirementsList.Clear(); }

 private:
  ModuleRequirementController& AddRequirement();
  void AddAccountLevel(const items::UnlockRequirement& requirement, const items::UnlockRequirementChecker& checker);
  void AddModules(const items::UnlockRequirement& requirement, const items::UnlockRequirementChecker& checker);
  void AddQuests(const items::UnlockRequirement& requirement, const items::UnlockRequirementChecker& checker);
  void AddItems(const std::vector<items::ItemAsResource>& requiredItems, const Sending& sending);

  GenericListController _requirementsList;
  engine::LocalizedString _accountLevelLocalized;
  engine::LocalizedString _moduleNameLocalized;

  const meta::IQuestDataRepository* _questDataRepository = nullptr;
  const meta::IShelterModuleFoundationDataRepository* _shelterModuleFoundationDataRepository = nullptr;
  IItemSelectionController* _itemSelectionController = nullptr;
  std::vector<ModuleRequirementController::ItemRequirement> _itemRequirementsCache;
};

}  // namespace ui
