#pragma once

#include <string>
#include <unordered_map>
#include <unordered_set>

#include "engine/entity/CommandPoint.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/ItemTemplatesRepository.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace battle {

// Prepares the ragdolls of all characters before they die: loads each template once and converts it to entities, from
// which ragdolls are copied.
class CharacterRagdollInitSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint>,
                                         public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterRagdollInitSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void TemplateConvertUpdate();
  void TemplateRequestUpdate();
  void TemplateLoadUpdate();
  void TemplateAssignUpdate();
  // Returns the root entity of the converted template.
  engine::Entity Convert(engine::Entity loaded);

  engine::EntityQuery _loadedTemplates, _failedTemplates, _newCharacters, _requests, _waitingCharacters;
  const items::IItemTemplatesRepository* _itemTemplatesRepository = nullptr;
  std::unordered_set<std::string> _requestedNames;
  std::unordered_map<std::string, engine::Entity> _templates;  // by name: the converted root; null: loading failed
};

}  // namespace battle
