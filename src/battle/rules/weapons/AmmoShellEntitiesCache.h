#pragma once

#include <map>
#include <utility>

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"

namespace engine {
class Template;
class World;
}  // namespace engine

namespace battle {

// The empty cases of a world's weapons, as templates of entities: by weapon and cartridge. The empty cartridge id
// stands for the usual case of the weapon.
class AmmoShellEntitiesCache {
 public:
  // Only the first template of a pair counts.
  void RegisterEntityTemplateFor(const core::UniqueId& weaponTemplateId, const core::UniqueId& cartridgeTemplateId,
                                 const engine::Template& shellTemplate, engine::World& world);
  bool HasEntityTemplateFor(const core::UniqueId& weaponTemplateId, const core::UniqueId& cartridgeTemplateId) const {
    return _entityTemplates.contains({weaponTemplateId, cartridgeTemplateId});
  }
  // The weapon's usual case for other cartridges; null when there is none.
  engine::Entity GetEntityTemplateFor(const core::UniqueId& weaponTemplateId,
                                      const core::UniqueId& cartridgeTemplateId) const;

 private:
  std::map<std::pair<core::UniqueId, core::UniqueId>, engine::Entity> _entityTemplates;
};

}  // namespace battle
