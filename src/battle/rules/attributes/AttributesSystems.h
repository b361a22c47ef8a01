#pragma once

#include "battle/rules/attributes/AttributesHolders.h"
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

// What has changed about characters in this tick reaches their attributes, then those of their weapons.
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

// Follows the skills, the parts of the body, the weapon in hand and the environment. Changes of the equipment are
// CharacterAttributesFromEquipmentManager's.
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

// Weighs new characters, and those whose attributes have changed.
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

// The shelter runs none of the above. Characters there are as everybody is, whatever they wear.
class ShelterAttributesUpdateSystem final : public net::SystemBaseWithCommandBuffer<engine::EndInitializationPoint> {
 public:
  ENGINE_TYPE(ShelterAttributesUpdateSystem)
  explicit ShelterAttributesUpdateSystem(const items::IAttributeDataRepository& attributeDataRepository)
      : _attributeHost(attributeDataRepository) {}

  struct CharacterInitialAttributesUpdatedTag {};  // it has them

 private:
  void OnCreate() override;
  void OnUpdate() override;

  const items::AttributeHost _attributeHost;
  engine::EntityQuery _characters;
};

}  // namespace battle
