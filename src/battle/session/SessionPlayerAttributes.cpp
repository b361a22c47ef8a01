#include "battle/session/SessionPlayerAttributes.h"

#include "core/data/LoadableRepositoryManager.h"
#include "meta/account/Account.h"

namespace battle {

SessionPlayerAttributes::SessionPlayerAttributes(const core::ILoadableRepositoryManager& repositories)
    : _repositories{*repositories.GetRepository<items::IAttributeModificationsDataRepository>(),
                    *repositories.GetRepository<meta::ISkillDataRepository>(),
                    *repositories.GetRepository<items::IGameplayConstantsDataRepository>()},
      _attributeHost(*repositories.GetRepository<items::IAttributeDataRepository>()) {}

void SessionPlayerAttributes::Refresh(const meta::Account& account, std::span<items::Item* const> items) {
  _load = meta::AttributeModificationsUtils::RefreshAttributes(_attributeHost, _repositories, items,
                                                               account.GetEquipment(), account.GetSkills(), nullptr);
}

}  // namespace battle
