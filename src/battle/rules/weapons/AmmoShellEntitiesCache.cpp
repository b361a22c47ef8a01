/*
 * Converts a shell template into an entity once for each pair of weapon and cartridge, and looks
 * it up by the exact pair before it falls back to the weapon's entry with an empty cartridge id.
 */
#include "battle/rules/weapons/AmmoShellEntitiesCache.h"

#include "engine/bridge/Conversion.h"

namespace battle {

using core::UniqueId;

void AmmoShellEntitiesCache::RegisterEntityTemplateFor(const UniqueId& weaponTemplateId,
                                                       const UniqueId& cartridgeTemplateId,
                                                       const engine::Template& shellTemplate, engine::World& world) {
  // Checked before the conversion, so a repeated registration creates no second entity and the one
  // already handed out stays valid.
  if (!HasEntityTemplateFor(weaponTemplateId, cartridgeTemplateId))
    _entityTemplates[{weaponTemplateId, cartridgeTemplateId}] = engine::ConvertTemplate(shellTemplate, world);
}

engine::Entity AmmoShellEntitiesCache::GetEntityTemplateFor(const UniqueId& weaponTemplateId,
                                                            const UniqueId& cartridgeTemplateId) const {
  auto found = _entityTemplates.find({weaponTemplateId, cartridgeTemplateId});
  if (found == _entityTemplates.end()) found = _entityTemplates.find({weaponTemplateId, UniqueId::Empty});
  return found == _entityTemplates.end() ? engine::Entity() : found->second;
}

}  // namespace battle
