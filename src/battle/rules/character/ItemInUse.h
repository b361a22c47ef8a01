#pragma once

#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/entity/System.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/ItemTemplatesRepository.h"

namespace battle {

class ISoundSystem;

// On characters: the model of the item that the character uses. Not sent.
struct ItemInUseLink {
  engine::Entity Value;  // its companion is the model; null for none
  core::UniqueId TemplateId;
  bool Loaded = false;  // the model is in the character's hand
};

// Shows the items that characters use, such as medkits, in their hands.
class CharacterActiveItemUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterActiveItemUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void PutAway(engine::Entity character);
  void Take(engine::Entity character, const core::UniqueId& templateId);
  void Show(engine::Entity character);

  engine::EntityQuery _characters;
  ISoundSystem* _soundSystem = nullptr;
  const items::IItemTemplatesRepository* _itemTemplates = nullptr;
};

}  // namespace battle
