#pragma once

#include "battle/rules/state/AttributesHolders.h"
#include "engine/entity/SystemGroup.h"
#include "engine/scope/EntryPoints.h"
#include "meta/skills/SkillData.h"
#include "net/world/SystemBaseWithCommandBuffer.h"

namespace core {
class EventManager;
}
namespace items {
struct OverweightSettingsData;
}

namespace battle {

// Applies this tick's changes of characters to the characters' attributes, then to the attributes of their weapons.
class AttributesUpdateSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(AttributesUpdateSystemGroup)
  static void Place(engine::SystemPlace& p);
};
class CharacterAttributesUpdateSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(CharacterAttributesUpdateSystemGroup)
  static void Place(engine::SystemPlace& p);
};
class WeaponAttributesUpdateSystemGroup final : public engine::SystemGroup {
 public:
  ENGINE_TYPE(WeaponAttributesUpdateSystemGroup)
  static void Place(engine::SystemPlace& p);
};

// Updates attributes from the skills, the parts of the body, the weapon in hand and the environment. The equipment is
// handled by CharacterAttributesFromEquipmentManager.
class CharacterAttributesUpdateSystem final : public engine::System, public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterAttributesUpdateSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;
  bool UpdateBodyParts(engine::Entity character, CharacterAttributes& attributes,
                       CharacterAttributesHolderState& holderState);
  bool UpdateActiveWeapon(engine::Entity character, CharacterAttributes& attributes,
                          CharacterAttributesHolderState& holderState);
  void UpdateSkills(int32_t playerId, CharacterAttributes& attributes, const items::Item* activeItem);

  engine::EntityQuery _characters;
  BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
  const items::IAttributeModificationsDataRepository* _modifications = nullptr;
  const meta::ISkillDataRepository* _skills = nullptr;
};

// Calculates the carried weight of new characters, and of characters whose attributes have changed.
class CharacterOverweightInitializationSystem final
    : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint>,
      public engine::IInjectable {
 public:
  ENGINE_TYPE(CharacterOverweightInitializationSystem)
  static void Place(engine::SystemPlace& p);
  void InjectFrom(engine::Scope& scope) override;

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _new;
  engine::EntityQuery _known;
  const BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;
  const items::IAttributeModificationsDataRepository* _modifications = nullptr;
  const items::OverweightSettingsData* _overweightSettings = nullptr;
};

// The only attributes system of the shelter: gives characters the default attributes, whatever they wear.
class ShelterAttributesUpdateSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint> {
 public:
  ENGINE_TYPE(ShelterAttributesUpdateSystem)
  explicit ShelterAttributesUpdateSystem(const items::IAttributeDataRepository& attributeDataRepository)
      : _attributeHost(attributeDataRepository) {}

  struct CharacterInitialAttributesUpdatedTag {};  // the character has its attributes

 private:
  void OnCreate() override;
  void OnUpdate() override;

  const items::AttributeHost _attributeHost;
  engine::EntityQuery _characters;
};

}  // namespace battle
